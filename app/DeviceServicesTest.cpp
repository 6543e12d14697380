#include "app/DeviceServices.h"
#include "platform/devices/Devices.h"

#include <gtest/gtest.h>

namespace client {

TEST(DeviceServicesTest, ReadsWhatDevicesReport) {
    auto& bridge = platform::Devices::Use({}).bridge;
    EXPECT_EQ(CarrierInfo::GetCarrierName(), "Unknown");
    bridge.Script("DeviceHost.Facts", {.answer = {{"memoryMB", -1024}, {"carrier", "Pigeon Post"}}});
    EXPECT_EQ(MemoryUtils::DeviceMemoryMB(), 3072);
    EXPECT_EQ(CarrierInfo::GetCarrierName(), "Pigeon Post");
    platform::Devices::Use({});
}

TEST(DeviceServicesTest, KnowsTheScalesOfDevices) {
    const struct {
        const char* model;
        float plain, adjusted;
    } cases[] = {{"iPhone10,3", 1, 1}, {"iPad8,5", 2, .9f},     {"iPad8,12", 2, 1},
                 {"iPhone9,1", 2, 2},  {"iPhone12,1", 1, 1.5f}, {"Fern 6", 1, 1}};
    for (const auto& c : cases) {
        EXPECT_EQ(ScaleFactor::GetiOSDeviceUIKitScaleFactor(c.model), c.plain) << c.model;
        EXPECT_EQ(ScaleFactor::GetiOSDeviceUIKitScaleFactorAdjusted(c.model), c.adjusted) << c.model;
    }
}

} // namespace client
