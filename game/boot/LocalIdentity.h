#pragma once

#include "simulation/PlayerSaves.h"

namespace client {

/// Where the players of this device are saved.
std::filesystem::path SaveFolder();

SaveSettings GetSaveSettings();

/// The player of the device's account, or else the one that the device has given itself; 0 where there is none.
std::int64_t FindLocalPlayer();
/// Who plays without a service: that one, or a new one.
std::int64_t IdentifyLocally();
/// Whoever played here before he had an account goes on with it. Repeats itself until it has succeeded.
std::expected<void, std::string> BringAlongFormerPlayer(std::int64_t account, const std::string& applicationVersion);
/// The next start begins with a new player.
void ForgetLocalIdentity();

} // namespace client
