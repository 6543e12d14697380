#pragma once

#include <string>
#include <string_view>

/// Information about the device.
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
/// Returns the same factor, corrected for models that show ad banners in another size.
float GetiOSDeviceUIKitScaleFactorAdjusted(std::string_view model);
} // namespace ScaleFactor

} // namespace client
