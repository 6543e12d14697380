#pragma once

#include <string>
#include <string_view>

/// Short questions about the device.
namespace client {

namespace CarrierInfo {
/// The phone company; "Unknown" without one.
std::string GetCarrierName();
} // namespace CarrierInfo

namespace MemoryUtils {
int DeviceMemoryMB();
}

/// How many pixels the system of some devices draws for a point of its own.
namespace ScaleFactor {
float GetiOSDeviceUIKitScaleFactor(std::string_view model);
/// Corrected for what the banners of these devices really measure.
float GetiOSDeviceUIKitScaleFactorAdjusted(std::string_view model);
} // namespace ScaleFactor

} // namespace client
