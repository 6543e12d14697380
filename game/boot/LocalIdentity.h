#pragma once

#include "services/identity/UserAccount.h"
#include "simulation/PlayerSaves.h"

namespace client {

/// Preference that is set while the player must still be told that the account was lost and replaced by a new one.
constexpr const char* lostAccountKey = "LostAccount";

/// Returns the folder that contains all saves on this device.
std::filesystem::path SaveFolder();

/// Returns the file that stores the player's requests until the service has received them.
std::filesystem::path PendingRequestsFile(std::int64_t player);
/// Returns the file that stores the player's chat messages until the service has acknowledged them.
std::filesystem::path UnsentChatFile(std::int64_t player);

SaveSettings GetSaveSettings();

/// Returns the id of this device's current player; 0 if there is none.
std::int64_t FindLocalPlayer();
bool HasSave(std::int64_t player);
/// Returns the player for offline play: the result of FindLocalPlayer, or a new player if that is 0.
std::int64_t GetOrCreateLocalPlayer();
/// Stores the id of this device's player. Call this before the account changes, so that MoveGameToAccount can find the
/// player's save.
void SaveFormerPlayerId();
/// Records whether the account was lost and replaced with a new one. The home screen then tells the player.
void RecordLostAccount(bool isLost);
/// Deletes the unreadable identity file, so that the next sign-in creates a new account. Also calls RecordLostAccount.
void ForgetDamagedAccount();
std::expected<void, std::string> MoveGameToAccount(std::int64_t account, const std::string& applicationVersion);
/// Deletes the account's data from this device: the save, the picture, and requests and chat messages that were not
/// sent yet. Called after the service has deleted the account.
void DeleteGameOfAccount();
/// Deletes the identity on this device, so that the next start creates a new player.
void ForgetLocalIdentity();
/// Signs out of the account. The next start continues the game of the guest who played on this device before. If there
/// was none, it creates a new player.
void SignOut();

} // namespace client
