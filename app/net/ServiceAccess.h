#pragma once

#include <string>

namespace client {

/// Records the HTTP status of the service's last response, for IsCopyOutdated(). 0 clears it.
void RecordServiceStatus(int status);
/// Whether the service rejects this copy of the game, because the copy contains an outdated key.
bool IsCopyOutdated();
/// Returns the address of the service's website. Empty if the game is offline, or if the service has no https address.
std::string SiteOfService();

} // namespace client
