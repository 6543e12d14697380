#pragma once

#include <string>

namespace client {

/// Records the HTTP status of the service's last response; 0 forgets it.
void RecordServiceStatus(int status);
/// Whether the service rejects this copy of the game (status 403). It does so once its operator has handed out new
/// copies with another key.
bool IsCopyReplaced();
/// Returns the address of the service's own site, which has its terms and privacy policy. Empty without a service, or
/// with one on this machine: then no data leaves the device.
std::string SiteOfService();

} // namespace client
