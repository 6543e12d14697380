#pragma once

#include "services/identity/UserAccount.h"
#include "simulation/PlayerSaves.h"

namespace client {

/// Preference that notes a lost account. It is deleted once the player was told of the new one.
constexpr const char* lostAccountKey = "LostAccount";

/// Returns the folder with the saved games of this device.
std::filesystem::path SaveFolder();

/// Returns the file with requests that the service has not received yet.
std::filesystem::path PendingRequestsFile(std::int64_t player);
/// Returns the file with chat messages that were not sent yet.
std::filesystem::path UnsentChatFile(std::int64_t player);

SaveSettings GetSaveSettings();

/// Returns the player of the device's account, else the one who was created offline, else the one who played last; 0 if
/// there is none.
std::int64_t FindLocalPlayer();
bool HasSave(std::int64_t player);
/// Returns the player for offline play: FindLocalPlayer(), or a new one.
std::int64_t GetOrCreateLocalPlayer();
/// Remembers the player before a change of account, so that MoveGameToAccount can move the game there.
void SaveFormerPlayerId();
/// Records whether the account was lost and replaced by a new one. The player is told at home.
void RecordLostAccount(bool isLost);
/// Deletes an unreadable identity file. The game moves to a new account.
void ForgetDamagedAccount();
/// Moves the game that was played here before to this account. Each start retries it until it has succeeded.
std::expected<void, std::string> MoveGameToAccount(std::int64_t account, const std::string& applicationVersion);
/// Deletes the game of the account from this device, after the service has deleted the account.
void DeleteGameOfAccount();
/// Forgets who plays here: the next start creates a new player.
void ForgetLocalIdentity();
/// Signs out. A guest who played here before gets the device back; otherwise the next start creates a new player.
void SignOut();

} // namespace client
