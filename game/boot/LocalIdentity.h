#pragma once

#include <cstdint>
#include <filesystem>

namespace client {

/// Where the players of this device are saved.
std::filesystem::path SaveFolder();

/// The account that this device plays with. Until there is an account service, the device gives itself one.
std::int64_t IdentifyLocally();
/// The next start begins with a new player.
void ForgetLocalIdentity();

} // namespace client
