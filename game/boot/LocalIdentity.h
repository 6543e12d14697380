#pragma once

#include <cstdint>

namespace client {

/// The account that this device plays with. Until there is an account service, the device gives itself one.
std::int64_t IdentifyLocally();
/// The next start begins with a new player.
void ForgetLocalIdentity();

} // namespace client
