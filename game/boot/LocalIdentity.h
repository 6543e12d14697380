#pragma once

#include "simulation/PlayerSaves.h"

namespace client {

/// Where the players of this device are saved.
std::filesystem::path SaveFolder();

SaveSettings GetSaveSettings();

/// Who plays without a service: the player of the device's account, or else one that the device gives itself.
std::int64_t IdentifyLocally();
/// Whoever played here before he had an account goes on with it. Repeats itself until it has succeeded.
std::expected<void, std::string> BringAlongFormerPlayer(std::int64_t account, const std::string& applicationVersion);
/// The next start begins with a new player.
void ForgetLocalIdentity();

} // namespace client
