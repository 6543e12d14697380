#pragma once

#include <string>
#include <string_view>

namespace client {

namespace CarrierInfo {
/// Returns the mobile carrier; "Unknown" if there is none.
std::string GetCarrierName();
} // namespace CarrierInfo

namespace MemoryUtils {
int DeviceMemoryMB();
}

/// Pixels per point of iOS devices, by model.
namespace ScaleFactor {
float GetiOSDeviceUIKitScaleFactor(std::string_view model);
/// Returns the factor for the size of ad banners. It differs from the function above on iPads and some iPhones.
float GetiOSDeviceUIKitScaleFactorAdjusted(std::string_view model);
} // namespace ScaleFactor

} // namespace client
