#pragma once

#include "services/identity/UserAccount.h"
#include "simulation/PlayerSaves.h"

namespace client {

/// The device's note that its account was lost; it goes when the player has been told of his new one.
constexpr const char* lostAccountKey = "LostAccount";

/// Where the players of this device are saved.
std::filesystem::path SaveFolder();

/// What the service has still to hear of him.
std::filesystem::path LettersOf(std::int64_t player);
/// What he has said in chats and nobody has heard yet.
std::filesystem::path LinesOf(std::int64_t player);

SaveSettings GetSaveSettings();

/// The player of the device's account, else the one that the device has given itself, else who played last; 0 where
/// there is none.
std::int64_t FindLocalPlayer();
bool HasSave(std::int64_t player);
/// Who plays without a service: that one, or a new one.
std::int64_t IdentifyLocally();
/// The player is about to get another account, and his game goes there with him.
void KeepFormerPlayer();
/// Whether he has a new account since his own is lost. He is told at home.
void NoteLostAccount(bool isLost);
/// Nobody can read any more who he was at the service.
void ForgetDamagedAccount();
/// Whoever played here before he had an account goes on with it. Repeats itself until it has succeeded.
std::expected<void, std::string> BringAlongFormerPlayer(std::int64_t account, const std::string& applicationVersion);
/// The service has deleted the account: nothing of its game stays here either.
void DeleteGameOfAccount();
/// The next start begins with a new player.
void ForgetLocalIdentity();
/// The same, unless somebody has signed in on a guest's device: then it is his again.
void LeaveAccount();

} // namespace client
