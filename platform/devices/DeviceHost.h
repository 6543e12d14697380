#pragma once

#include "platform/devices/DeviceStore.h"

#include <boost/describe.hpp>

#include <string>

namespace platform {

struct DeviceFacts {
    std::string model = "Fern 6";
    std::string system = "Android OS 13 / API-33";
    int systemLevel = 33; ///< API level of the system
    int memoryMB = 5632;
    int graphicsMemoryMB = 2048;
    int processorCount = 8;
    int processorMHz = 2800;
    float dpi = 458;
    bool isTablet = false;
    int screenWidth = 1242, screenHeight = 2688; ///< in pixels, portrait
    std::string locale = "en_US";                ///< language and region that the device is set to
    std::string carrier;                         ///< name of the mobile operator

    /// Returns the facts for "phone", "short" or "tablet"; none for another name.
    static std::optional<DeviceFacts> ForPreset(std::string_view preset);

    std::string Language() const;
    std::string Region() const;
    std::string CurrencyCode() const;
    std::string CurrencySymbol() const;
};
BOOST_DESCRIBE_STRUCT(DeviceFacts, (),
                      (model, system, systemLevel, memoryMB, graphicsMemoryMB, processorCount, processorMHz, dpi,
                       isTablet, screenWidth, screenHeight, locale, carrier))

/// The device's properties and settings, such as its model, its ids and the frame rate. Events of the device, such as a
/// pause or a lack of memory, come from Engine.
class DeviceHost {
public:
    DeviceHost(DeviceBridge& bridge, DeviceStore& store) : bridge(bridge), store(store) {}

    DeviceFacts Facts() const;
    bool IsOnline() const;

    /// Returns a random id for this device, which is stored in the game's folder.
    std::string DeviceId();
    /// Requests the device's advertising id. Call this only after the player has given consent.
    Task<DeviceResult<std::string>> AdvertisingId();
    /// Requests the id that all games of one publisher share on this device.
    Task<DeviceResult<std::string>> AppSetId();

    void SetTargetFrameRate(int framesPerSecond);
    int TargetFrameRate() const { return targetFrameRate; }
    void KeepScreenOn();

private:
    DeviceBridge& bridge;
    DeviceStore& store;
    std::string deviceId;
    int targetFrameRate = 60;
};

} // namespace platform
