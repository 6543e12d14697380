#include "services/social/SocialManager.h"

#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/LastProfile.h"
#include "services/social/matches/MatchManager.h"
#include "services/social/Outbox.h"
#include "services/social/teams/TeamManager.h"
#include "state/LivePlayer.h"

namespace client {

using platform::Task;

namespace {

constexpr const char* nameChangeAction = "UpdateScreenName";
bool IsNameChange(const OutboxRequest& request) { return request.Action == nameChangeAction; }

std::string ToLower(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return text;
}

/// Whether the other player uses the same language. All variants of English count as the same. An unknown language
/// counts as English.
bool SpeaksSameLanguage(const PlayerProfile& profile) {
    const std::string otherLanguage = ToLower(profile.Language), ownLanguage = ToLower(ChosenLocale());
    return otherLanguage == ownLanguage ||
           (ownLanguage.starts_with("en") && (otherLanguage.empty() || otherLanguage.starts_with("en")));
}

} // namespace

const char* FindSearchError(std::string_view term) {
    const auto letters = std::ranges::count_if(term, [](char c) { return (c & 0xC0) != 0x80; });
    return letters == 0 ? "player_search_error_empty" : letters < 3 ? "player_search_error_too_short" : nullptr;
}

Task<ServiceResponse> SocialManager::PostCommand(std::string action, json::object members, std::string subParameter,
                                                 std::string subAction) {
    ServiceFormat form = GameConstants::CompressSocialCalls ? Services::SocialCompressed : Services::Social;
    form.subAction = subParameter; // refers to a parameter of this coroutine, which stays valid while the request runs
    co_return co_await CallService(form, caller, std::move(action), std::move(subAction), std::move(members));
}

void SocialManager::OpenOutbox(std::filesystem::path file) {
    RequestQueue =
        std::make_shared<Outbox>(std::move(file), [self = platform::Ref(*this)](const OutboxRequest& request) {
            json::object members = request.Members;
            members["AdToken"] = request.Name;
            if (request.Amount > 0) members["Amount"] = request.Amount;
            return self->PostCommand(request.Action, std::move(members), request.Action + "Action", request.SubAction);
        });
    RequestQueue->answered.Add(*this, &SocialManager::OnRequestAnswered);
}

Task<int> SocialManager::Init(ServiceCaller newCaller, ClientMeta meta) {
    caller = std::move(newCaller);
    // Sends pending requests first, so that the response already includes their results.
    if (RequestQueue) co_await RequestQueue->SendPending();
    // The service updates the player's language and country only with this request, so the game sends it at every
    // sign-in.
    json::object members{{"ClientMeta", meta.text},
                         {"Level", meta.level},
                         {"DefaultMatchmakingScores", {{"DefaultMatchmaking", 1200}}},
                         {"AllowBotsInLeagues", false},
                         {"Language", ChosenLocale()},
                         {"Country", platform::Devices::Get().host.Facts().Region()}};
    if (!GameConstants::IsReleaseBuild) members["AllowMatchPruning"] = true;
    ServiceResponse response = co_await PostCommand("Init", std::move(members));
    if (response.Members.empty()) co_return response.ErrorCode;
    const json::value* ownProfile = response.Members.if_contains("CurrentPlayer");
    if (!ownProfile)
        co_return response.Successful || !response.ErrorCode ? SocialErrorCodes::FailedToRetrievePlayerProfile
                                                             : response.ErrorCode;
    auto profile = PlayerProfile::ParseValid(ownProfile);
    if (!profile) {
        logger.Error("Server returned an invalid profile");
        co_return ServiceError::ResponseParseError;
    }
    isOffline = false;
    me = std::move(*profile);
    initResponse = std::move(response.Members);
    bots = SafeGetPidList(initResponse, "Bots");
    for (std::string& name :
         SafeGetStringList(initResponse, "AvatarOptions", {}, false).value_or(std::vector<std::string>()))
        if (!name.empty()) availableProfileImages.push_back(std::move(name));
    AddFriends(SafeGetList(initResponse, "Friends"));
    CreateManagers();
    Chat->Init(initResponse, caller.GameSessionToken, ChosenLocale());
    Matches->Init(initResponse);
    Teams->Init(initResponse);
    co_return ServiceError::OK;
}

void SocialManager::CreateManagers() {
    Chat = std::make_shared<ChatManager>();
    Matches = std::make_shared<MatchManager>(*this);
    Teams = std::make_shared<TeamManager>(*this);
    Chat->dataUpdated.Add(*Matches, [&matches = *Matches](const ChatMessage& update) {
        if (update.Subject == "Match" || update.Subject == "Missed") matches.ProcessMatchUpdated(update.GameMetaData);
    });
    Chat->dataUpdated.Add(*this, [this](const ChatMessage& update) {
        if (update.Subject == "Player") ReloadProfileSoon(update.SentBy);
        if (update.Subject == "Profile") WrapErrors(ReloadOwnProfile());
        if (update.Subject != "Missed") return;
        WrapErrors(ReloadOwnProfile());
        for (const std::int64_t friendId : Friends()) ReloadProfileSoon(friendId);
    });
}

void SocialManager::AddFriends(const json::array* profiles) {
    for (const json::value& entry : profiles ? *profiles : json::array())
        if (auto found = PlayerProfile::ParseValid(&entry)) {
            if (!IsFriend(found->PlayerId)) me.FollowingPlayerIds.push_back(found->PlayerId);
            StoreProfile(std::move(*found));
        }
}

void SocialManager::InitOffline() {
    me = PlayerProfile::CreateOfflinePlayer();
    std::string name = GetLastName();
    for (const OutboxRequest& request : RequestQueue ? RequestQueue->PendingRequests() : std::deque<OutboxRequest>())
        if (request.Action == nameChangeAction) name = SafeGetString(request.Members, "NewScreenName");
    if (!name.empty()) {
        me.ScreenName = std::move(name);
        me.HasCustomScreenName = true;
    }
    CreateManagers();
}

// --- Profiles

const PlayerProfile* SocialManager::GetCachedProfile(std::int64_t playerId) const {
    const auto found = cachedProfiles.find(playerId);
    return found == cachedProfiles.end() ? nullptr : &found->second;
}

const PlayerProfile& SocialManager::StoreProfile(PlayerProfile profile) {
    profile.ParseIfNecessary(); // parses the cosmetics, which LooksLike compares
    const auto [cached, isNew] = cachedProfiles.try_emplace(profile.PlayerId);
    const bool hasChanged = !isNew && !cached->second.LooksLike(profile);
    cached->second = std::move(profile);
    if (hasChanged) OnOtherProfileUpdated(cached->second);
    return cached->second;
}

void SocialManager::ReloadProfileSoon(std::int64_t playerId) {
    if (!GetCachedProfile(playerId)) return;
    const bool isFirst = changedPlayers.empty();
    changedPlayers.insert(playerId);
    if (isFirst) WrapErrors(LoadChangedProfiles());
}

Task<void> SocialManager::LoadChangedProfiles() {
    // Waits at least a second, since players often change name and picture together. Waits longer if the last reload
    // was less than ten seconds ago. This limits the number of requests.
    constexpr platform::Seconds minDelay(1), reloadInterval(10);
    const platform::Seconds remaining = lastProfileReload + reloadInterval - platform::MainLoop::Get().RealTime();
    co_await platform::Wait(std::chrono::duration_cast<std::chrono::milliseconds>(std::max(minDelay, remaining)));
    lastProfileReload = platform::MainLoop::Get().RealTime();
    const auto changed = std::exchange(changedPlayers, {});
    co_await RefreshPlayerProfiles({changed.begin(), changed.end()});
}

void SocialManager::CacheProfile(const json::value& profile) {
    if (auto parsed = PlayerProfile::ParseValid(&profile)) StoreProfile(std::move(*parsed));
}

Task<void> SocialManager::ReloadOwnProfile() {
    isOwnProfileOutdated = true;
    // Only one reload runs at a time. If the profile changes meanwhile, the running reload repeats the request.
    const ReentrancyGuard guard(isReloadingOwnProfile);
    while (guard && std::exchange(isOwnProfileOutdated, false)) {
        const std::vector<std::int64_t> previousFriends = Friends();
        const auto profiles = co_await RefreshPlayerProfiles({me.PlayerId});
        if (const auto loaded = profiles.find(me.PlayerId); loaded != profiles.end()) {
            // A friend who was a guest has another id after signing in to an account. If the player has changed the
            // list meanwhile, the response may be older than that change.
            if (Friends() == previousFriends) me.FollowingPlayerIds = loaded->second.FollowingPlayerIds;
            me.FollowerPlayerIds = loaded->second.FollowerPlayerIds;
            me.ClaimableInstallAttributions = loaded->second.ClaimableInstallAttributions;
        }
        // Loads the profile at most once per second. Otherwise each player who follows or unfollows this player would
        // cause a request.
        co_await platform::Wait(std::chrono::seconds(1));
    }
}

Task<std::map<std::int64_t, PlayerProfile>> SocialManager::LoadPlayerProfiles(std::vector<std::int64_t> playerIds) {
    std::map<std::int64_t, PlayerProfile> profiles;
    std::vector<std::int64_t> missingIds;
    for (const std::int64_t id : playerIds)
        if (const PlayerProfile* cached = GetCachedProfile(id))
            profiles[id] = *cached;
        else if (!Contains(missingIds, id))
            missingIds.push_back(id);
    profiles.merge(co_await RefreshPlayerProfiles(std::move(missingIds)));
    co_return profiles;
}

Task<std::map<std::int64_t, PlayerProfile>> SocialManager::RefreshPlayerProfiles(std::vector<std::int64_t> playerIds) {
    std::map<std::int64_t, PlayerProfile> profiles;
    if (playerIds.empty() || isOffline) co_return profiles;
    const ServiceResponse response =
        co_await PostCommand("ResolveProfiles", {{"PlayerIds", json::array(playerIds.begin(), playerIds.end())}});
    const json::object* results = response.Successful ? SafeGetDict(response.Members, "Results") : nullptr;
    for (const auto& [key, entry] : results ? *results : json::object()) {
        const auto id = ParseNumber<std::int64_t>(key);
        auto profile = PlayerProfile::ParseValid(&entry);
        if (id && profile) profiles[*id] = StoreProfile(std::move(*profile));
    }
    co_return profiles;
}

void SocialManager::UpdatePlayerProfilesFromTeam(std::int64_t teamId, const std::string& emblem,
                                                 const std::vector<std::int64_t>& members) {
    for (auto& [id, profile] : cachedProfiles) {
        const bool isMember = Contains(members, id);
        if (!isMember && profile.GuildId != teamId) continue;
        profile.GuildId = isMember ? teamId : 0;
        if (std::exchange(profile.GuildEmblem, isMember ? emblem : "") != profile.GuildEmblem)
            OnOtherProfileUpdated(profile);
    }
}

void SocialManager::SetMyTeam(std::int64_t teamId, const std::string& emblem) {
    if (me.GuildId == teamId && me.GuildEmblem == emblem) return;
    me.GuildId = teamId;
    me.GuildEmblem = emblem;
    OnMyProfileUpdated(me);
}

Task<std::optional<std::vector<PlayerProfile>>> SocialManager::SearchForPlayers(std::string searchTerm) {
    if (isOffline) co_return std::nullopt;
    const ServiceResponse response = co_await PostCommand(
        "Search",
        {{"SearchType", "ByScreenName"}, {"QueryArgs", {{"SearchTerm", searchTerm}}}, {"Count", 100}, {"Offset", 0}},
        "SearchAction", "FindPlayer");
    if (!response.Successful) {
        logger.Error("Search failed - {}", response.ErrorCode);
        co_return std::nullopt;
    }
    std::vector<PlayerProfile> profiles;
    const json::object* results = SafeGetDict(response.Members, "SearchResults");
    for (const auto& [key, entry] : results ? *results : json::object()) {
        auto profile = PlayerProfile::ParseValid(&entry);
        if (!profile || profile->IsMe() || profile->IsDeleted || !SpeaksSameLanguage(*profile)) continue;
        profiles.push_back(StoreProfile(std::move(*profile)));
    }
    co_return profiles;
}

// --- The player's own profile

void SocialManager::UpdateMyProfile(const json::object& response, PlayerProfile profile) {
    if (!latestProfileResponse.AcceptIfLatest(response)) return;
    if (!profile.TeamState) profile.TeamState = std::move(me.TeamState); // only responses about the team contain it
    me = std::move(profile);
    if (const auto cached = cachedProfiles.find(me.PlayerId); cached != cachedProfiles.end()) cached->second = me;
    OnMyProfileUpdated(me);
}

void SocialManager::UpdateMyLeague(const PlayerProfile& loaded) {
    const bool hasChangedLeague = me.CurrentLeague != loaded.CurrentLeague;
    me.CurrentLeague = loaded.CurrentLeague;
    me.LeaguePoints = loaded.LeaguePoints;
    me.LeagueSeason = loaded.LeagueSeason;
    me.LeagueRewards = loaded.LeagueRewards;
    me.FollowerPlayerIds = loaded.FollowerPlayerIds; // other players change this list, so the loaded one is newer
    if (hasChangedLeague) OnMyProfileUpdated(me);    // updates the player's picture, whose frame shows the league
}

Task<int> SocialManager::ChangeMyProfile(std::string action, json::object members) {
    if (isOffline) co_return ServiceError::RequestTimedOutErrorCode;
    const ServiceResponse response = co_await PostCommand(std::move(action), std::move(members));
    if (!response.Successful) co_return response.ErrorCode;
    const json::value* ownProfile = response.Members.if_contains("CurrentPlayer");
    if (!ownProfile) co_return SocialErrorCodes::FailedToRetrievePlayerProfile;
    auto profile = PlayerProfile::ParseValid(ownProfile);
    if (!profile) co_return ServiceError::ResponseParseError;
    UpdateMyProfile(response.Members, std::move(*profile));
    co_return ServiceError::OK;
}

Task<int> SocialManager::UpdateScreenName(std::string newScreenName, std::string profileIcon) {
    const std::string& icon = profileIcon.empty() ? me.AvatarUrl : profileIcon;
    Stats::Count(StatsAction::profile_updated,
                 {{StatsProp::name, newScreenName}, {StatsProp::photo, icon.starts_with("Avatar:") ? icon : "custom"}});
    json::object members{{"NewScreenName", newScreenName}};
    if (!profileIcon.empty()) members["AvatarUrl"] = profileIcon;
    return ChangeMyProfile("UpdateScreenName", std::move(members));
}

void SocialManager::ChangeNameOffline(std::string newScreenName, const std::string& profileIcon) {
    json::object members{{"NewScreenName", newScreenName}};
    if (!profileIcon.empty() && profileIcon != me.AvatarUrl) {
        members["AvatarUrl"] = profileIcon;
        me.AvatarUrl = profileIcon;
    }
    if (!confirmedName) confirmedName = me.ScreenName;
    me.ScreenName = std::move(newScreenName);
    me.HasCustomScreenName = true;
    RequestQueue->Add({nameChangeAction, "", std::move(members)});
    OnMyProfileUpdated(me);
}

Task<bool> SocialManager::SendNamesChosenOffline() {
    const auto isPending = [this] {
        return RequestQueue && std::ranges::any_of(RequestQueue->PendingRequests(), IsNameChange);
    };
    if (isPending()) co_await RequestQueue->SendPending();
    co_return !isPending();
}

void SocialManager::OnRequestAnswered(const OutboxRequest& request, const ServiceResponse& response) {
    if (!IsNameChange(request) || std::ranges::any_of(RequestQueue->PendingRequests(), IsNameChange))
        return; // not a name change, or the player has changed the name again meanwhile
    const auto previousName = std::exchange(confirmedName, std::nullopt);
    if (response.Successful) {
        if (auto profile = PlayerProfile::ParseValid(response.Members.if_contains("CurrentPlayer")))
            UpdateMyProfile(response.Members, std::move(*profile));
        return;
    }
    SaveRefusedName({SafeGetString(request.Members, "NewScreenName"), response.ErrorCode});
    // The previous name is unknown if the game has restarted since the change. Init() then loads it from the service.
    if (!previousName) return;
    me.ScreenName = *previousName;
    OnMyProfileUpdated(me);
}

Task<int> SocialManager::UpdatePrivateProfile(std::string fullName, std::string profileIcon) {
    json::object members{{"PrivateName", fullName}};
    if (!profileIcon.empty()) members["PrivateAvatarUrl"] = profileIcon;
    return ChangeMyProfile("UpdatePrivateProfile", std::move(members));
}

Task<int> SocialManager::UpdateFollowingStatus(bool isFollowing, std::int64_t playerId, bool sendPushNotif) {
    return ChangeMyProfile(
        "UpdateFollowing",
        {{"FollowingPid", playerId}, {"IsFollowing", isFollowing}, {"SendPushNotif", sendPushNotif}});
}

Task<int> SocialManager::ConnectNetwork(std::string authToken, std::int64_t networkId, bool isConfirmed) {
    return LinkNetwork(
        "Facebook",
        {{"AuthToken", authToken}, {"FacebookUserId", networkId}, {"Confirm", isConfirmed}, {"IsSimulator", false}});
}

Task<int> SocialManager::ConnectNetworkLimited(json::object user) {
    return LinkNetwork("FacebookLimited", std::move(user));
}

Task<int> SocialManager::LinkNetwork(std::string kind, json::object user) {
    if (isOffline) co_return ServiceError::RequestTimedOutErrorCode;
    const ServiceResponse response = co_await PostCommand("SocialNetwork", {{kind, std::move(user)}});
    if (!response.Successful) co_return response.ErrorCode;
    // The service may ask for a confirmation before it links the account. It has changed nothing yet in that case, so
    // there is no new profile to read.
    if (SafeGetBool(response.Members, "RequiresConfirm")) co_return ServiceError::OK;
    if (auto profile = PlayerProfile::ParseValid(response.Members.if_contains("NewProfile")))
        UpdateMyProfile(response.Members, std::move(*profile));
    if (const json::object* user = SafeGetDict(response.Members, "FBMe")) me.FacebookUser = FacebookUser::Parse(*user);
    AddFriends(SafeGetList(response.Members, "NewFriends"));
    co_return ServiceError::OK;
}

Task<int> SocialManager::UpdateProfilePicture(std::int64_t timestamp) {
    return ChangeMyProfile("UpdateProfilePicture", {{"ProfilePictureTimestamp", timestamp}});
}

Task<int> SocialManager::ClaimInstallAttributions() {
    std::string claimed;
    for (const std::int64_t id : GameState::Player->record.install_attribution().rewarded_installs())
        if (Contains(me.ClaimableInstallAttributions, id)) claimed += (claimed.empty() ? "" : ",") + std::to_string(id);
    return ChangeMyProfile("ClaimInstallAttribution", {{"ClaimedPids", claimed}});
}

Task<bool> SocialManager::UpdatePlayerMeta(ClientMeta meta, int progressionScore) {
    if (isOffline) co_return false;
    // Applies the new values before the service has answered, so that screens that open meanwhile already show them.
    me.ParseIfNecessary(meta.text);
    const ServiceResponse response = co_await PostCommand(
        "UpdateMeta", {{"ClientMeta", meta.text}, {"Level", meta.level}, {"ProgressionScore", progressionScore}});
    OnMyProfileUpdated(me);
    co_return response.Successful;
}

} // namespace client
