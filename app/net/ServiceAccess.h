#pragma once

#include <string>

namespace client {

/// Returns the address of the service's own site, which has its terms and privacy policy. Empty without a service: then
/// no data leaves the device.
std::string SiteOfService();

} // namespace client
