#pragma once

#include <string>

namespace client {

/// Records the HTTP status of the service's last response; 0 forgets it.
void RecordServiceStatus(int status);
/// Whether the service rejects this copy of the game, because it contains an old key.
bool IsCopyReplaced();
/// Returns the address of the service's own site; empty if no data leaves the device.
std::string SiteOfService();

} // namespace client
