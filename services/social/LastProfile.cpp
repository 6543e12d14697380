#include "services/social/LastProfile.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"

namespace client {

namespace {

constexpr const char *playerKey = "LastPlayer", *nameKey = "LastName", *pictureKey = "LastPicture";
constexpr const char *refusedNameKey = "RefusedName", *refusalReasonKey = "RefusedNameReason",
                     *refusedPlayerKey = "RefusedNameTo";
constexpr const char *defaultPicture = "Avatar:Anon", *uploadedPicture = "profile_picture";

platform::Preferences& DevicePreferences() { return platform::Devices::Get().store.preferences; }
/// Whether the preference `key` contains the current player's id. Other players may have used this device before.
bool BelongsToPlayer(const char* key) {
    return DevicePreferences().GetString(key) == std::to_string(GameState::GameAccountId);
}

/// Cancels all scheduled notifications. Also ends the push notifications for the player who used this device before.
void CancelNotifications(const std::string& formerPlayer) {
    platform::MessageHub& hub = platform::Devices::Get().messages;
    hub.CancelAll();
    WrapErrors(hub.Unsubscribe(formerPlayer));
}

} // namespace

void SaveLastProfile(const PlayerProfile& me) {
    if (me.AvatarUrl.empty() || me.AvatarUrl == defaultPicture) return;
    const std::string formerPlayer = DevicePreferences().GetString(playerKey);
    if (!formerPlayer.empty() && formerPlayer != std::to_string(me.PlayerId)) CancelNotifications(formerPlayer);
    const std::pair<const char*, std::string> preferences[] = {
        {playerKey, std::to_string(me.PlayerId)},
        {nameKey, me.HasCustomScreenName ? me.ScreenNameWithoutSuffix() : ""},
        {pictureKey, me.AvatarUrl}};
    bool hasChanged = false;
    for (const auto& [key, value] : preferences) {
        hasChanged |= DevicePreferences().GetString(key) != value;
        DevicePreferences().SetString(key, value);
    }
    if (hasChanged) DevicePreferences().Save();
}

static std::string GetForPlayer(const char* key) {
    return BelongsToPlayer(playerKey) ? DevicePreferences().GetString(key) : "";
}
std::string GetLastPicture() { return GetForPlayer(pictureKey); }
std::string GetLastName() { return GetForPlayer(nameKey); }

void SaveRefusedName(const RefusedName& refused) {
    DevicePreferences().SetString(refusedNameKey, refused.Name);
    DevicePreferences().SetInt(refusalReasonKey, refused.ErrorCode);
    DevicePreferences().SetString(refusedPlayerKey, std::to_string(GameState::GameAccountId));
    DevicePreferences().Save();
}

bool IsNameRefused() { return DevicePreferences().HasKey(refusedNameKey) && BelongsToPlayer(refusedPlayerKey); }

std::optional<RefusedName> TakeRefusedName() {
    if (!IsNameRefused()) return {};
    RefusedName refused{DevicePreferences().GetString(refusedNameKey), DevicePreferences().GetInt(refusalReasonKey)};
    for (const char* key : {refusedNameKey, refusalReasonKey, refusedPlayerKey}) DevicePreferences().DeleteKey(key);
    DevicePreferences().Save();
    return refused;
}

platform::Task<void> CopyLastProfile(std::shared_ptr<ProfileImageCache> pictures) {
    const auto social = ServiceLocator::Social;
    const std::string name = DevicePreferences().GetString(nameKey);
    std::string picture = DevicePreferences().GetString(pictureKey);
    if (name.empty() || social->Me().HasCustomScreenName) co_return;
    if (picture == uploadedPicture) {
        const auto player = ParseNumber<std::int64_t>(DevicePreferences().GetString(playerKey));
        auto photo = ProfileImageCache::ReadStored(player.value_or(0));
        if (!photo || !co_await pictures->UploadCustomProfilePicture(std::move(*photo))) picture.clear();
    }
    if (const int error = co_await social->UpdateScreenName(name, picture))
        logger.Error("Failed to set the player's name for the new account: {}", error);
}

} // namespace client
