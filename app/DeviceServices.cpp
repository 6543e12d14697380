#include "app/DeviceServices.h"

#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"

namespace client {

namespace {

platform::DeviceFacts Facts() { return platform::Devices::Get().host.Facts(); }

constexpr std::string_view doubleScaleModels[] = {
    "iPad3,1",   "iPad3,2",    "iPad3,3",    "iPad3,4",    "iPad3,5",   "iPad3,6",   "iPad4,1",   "iPad4,2",
    "iPad4,4",   "iPad4,5",    "iPad4,6",    "iPad4,7",    "iPad4,8",   "iPad4,9",   "iPad5,1",   "iPad5,2",
    "iPad5,3",   "iPad5,4",    "iPad6,3",    "iPad6,4",    "iPad6,7",   "iPad6,8",   "iPad6,11",  "iPad6,12",
    "iPad7,3",   "iPad7,4",    "iPad7,5",    "iPad7,6",    "iPad7,11",  "iPad7,12",  "iPad8,1",   "iPad8,2",
    "iPad8,3",   "iPad8,4",    "iPad8,5",    "iPad8,6",    "iPad8,7",   "iPad8,8",   "iPad8,9",   "iPad8,10",
    "iPad8,11",  "iPad8,12",   "iPad11,1",   "iPad11,2",   "iPad11,3",  "iPad11,4",  "iPad11,6",  "iPad11,7",
    "iPad12,1",  "iPad12,2",   "iPad13,1",   "iPad13,2",   "iPad13,4",  "iPad13,5",  "iPad13,6",  "iPad13,7",
    "iPad14,1",  "iPad14,2",   "iPhone3,1",  "iPhone3,2",  "iPhone3,3", "iPhone4,1", "iPhone5,1", "iPhone5,2",
    "iPhone5,3", "iPhone5,4",  "iPhone6,1",  "iPhone6,2",  "iPhone7,2", "iPhone8,1", "iPhone8,4", "iPhone9,1",
    "iPhone9,3", "iPhone10,1", "iPhone10,4", "iPhone12,8", "iPod4,1",   "iPod5,1",   "iPod7,1",   "iPod9,1"};

constexpr std::pair<std::string_view, float> adjustedScales[] = {
    {"iPad8,5", .9f},    {"iPad8,6", .9f},     {"iPad8,7", .9f},     {"iPad8,8", .9f},     {"iPhone9,2", 1.2f},
    {"iPhone9,4", 1.2f}, {"iPhone10,2", 1.2f}, {"iPhone10,5", 1.2f}, {"iPhone11,8", 1.5f}, {"iPhone12,1", 1.5f}};

} // namespace

std::string CarrierInfo::GetCarrierName() {
    const std::string name = Facts().carrier;
    return name.empty() ? "Unknown" : name;
}

int MemoryUtils::DeviceMemoryMB() {
    const int reported = Facts().memoryMB;
    return reported < 0 ? 2048 - reported : reported; // on some devices the value overflows and becomes negative
}

float ScaleFactor::GetiOSDeviceUIKitScaleFactor(std::string_view model) {
    return std::ranges::count(doubleScaleModels, model) ? 2 : 1;
}

float ScaleFactor::GetiOSDeviceUIKitScaleFactorAdjusted(std::string_view model) {
    const auto* known = std::ranges::find(adjustedScales, model, &std::pair<std::string_view, float>::first);
    if (known != std::end(adjustedScales)) return known->second;
    return model.contains("iPad") ? 1 : GetiOSDeviceUIKitScaleFactor(model);
}

} // namespace client
