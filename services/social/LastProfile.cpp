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
constexpr const char *refusedKey = "RefusedName", *refusalKey = "RefusedNameReason", *refusedToKey = "RefusedNameTo";
constexpr const char *nobodys = "Avatar:Anon", *uploaded = "profile_picture";

platform::Preferences& Stored() { return platform::Devices::Get().store.preferences; }
/// Whether the key names this player, as others may have played on this device.
bool BelongsToPlayer(const char* key) { return Stored().GetString(key) == std::to_string(GameState::GameAccountId); }

/// Stops notifications for the device's former player.
void StopReaching(const std::string& former) {
    platform::MessageHub& hub = platform::Devices::Get().messages;
    hub.CancelAll();
    WrapErrors(hub.Unsubscribe(former));
}

} // namespace

void KeepProfile(const PlayerProfile& me) {
    if (me.AvatarUrl.empty() || me.AvatarUrl == nobodys) return;
    const std::string former = Stored().GetString(playerKey);
    if (!former.empty() && former != std::to_string(me.PlayerId)) StopReaching(former);
    const std::pair<const char*, std::string> facts[] = {
        {playerKey, std::to_string(me.PlayerId)},
        {nameKey, me.HasCustomScreenName ? me.ScreenNameWithoutSuffix() : ""},
        {pictureKey, me.AvatarUrl}};
    bool isNew = false;
    for (const auto& [key, value] : facts) {
        isNew |= Stored().GetString(key) != value;
        Stored().SetString(key, value);
    }
    if (isNew) Stored().Save();
}

static std::string GetForPlayer(const char* key) { return BelongsToPlayer(playerKey) ? Stored().GetString(key) : ""; }
std::string GetLastPicture() { return GetForPlayer(pictureKey); }
std::string GetLastName() { return GetForPlayer(nameKey); }

void KeepRefusedName(const RefusedName& refused) {
    Stored().SetString(refusedKey, refused.Name);
    Stored().SetInt(refusalKey, refused.ErrorCode);
    Stored().SetString(refusedToKey, std::to_string(GameState::GameAccountId));
    Stored().Save();
}

bool IsNameRefused() { return Stored().HasKey(refusedKey) && BelongsToPlayer(refusedToKey); }

std::optional<RefusedName> TakeRefusedName() {
    if (!IsNameRefused()) return {};
    RefusedName refused{Stored().GetString(refusedKey), Stored().GetInt(refusalKey)};
    for (const char* key : {refusedKey, refusalKey, refusedToKey}) Stored().DeleteKey(key);
    Stored().Save();
    return refused;
}

platform::Task<void> BringProfileAlong(std::shared_ptr<ProfileImageCache> pictures) {
    const auto social = ServiceLocator::Social;
    const std::string name = Stored().GetString(nameKey);
    std::string picture = Stored().GetString(pictureKey);
    if (name.empty() || social->Me().HasCustomScreenName) co_return;
    if (picture == uploaded) {
        const auto player = ParseNumber<std::int64_t>(Stored().GetString(playerKey));
        auto photo = ProfileImageCache::ReadKept(player.value_or(0));
        if (!photo || !co_await pictures->UploadCustomProfilePicture(std::move(*photo))) picture.clear();
    }
    if (const int error = co_await social->UpdateScreenName(name, picture))
        logger.Error("The new account did not get the player's name: {}", error);
}

} // namespace client
