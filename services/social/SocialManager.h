#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Object.h"
#include "platform/scene/Signal.h"
#include "services/social/PlayerProfile.h"

#include <filesystem>

namespace platform {
struct ExternalIdentity;
}

namespace client {

namespace SocialErrorCodes {
constexpr int FailedToRetrievePlayerProfile = int(game::Refusal::NoProfile);
}

class ChatManager;
class EventManager;
class LeagueManager;
class MatchManager;
class Outbox;
class PushNotificationManager;
class TeamManager;
struct OutboxRequest;

/// The part of the profile that the client uploads itself: at start-up and regularly during play.
struct ClientMeta {
    std::string text;
    int level = 1;
};

/// Checks a search term, which needs at least three letters. Returns the text key of the error, or null if the term is
/// valid.
const char* FindSearchError(std::string_view term);

/// The client of the social service. Sends requests, caches profiles, and owns the clients for the parts of the
/// service, such as matches and chats.
class SocialManager : public platform::Object {
public:
    /// Opens the queue of requests that must reach the service. They are stored in `file` until the service has
    /// responded.
    void OpenOutbox(std::filesystem::path file);
    /// Signs in to the social service. Returns 0, or the error code.
    platform::Task<int> Init(ServiceCaller caller, ClientMeta meta);
    void InitOffline();
    bool IsOffline() const { return isOffline; }

    /// Sends a request to the social service and returns the response. To pass a turn, for example, `action` is
    /// "Match", `subParameter` is "MatchAction" and `subAction` is "PassTurn".
    platform::Task<ServiceResponse> PostCommand(std::string action, json::object members, std::string subParameter = {},
                                                std::string subAction = {});
    /// The service's response to signing in. Each feature reads its own part of it.
    const json::object& InitResponse() const { return initResponse; }

    // --- Profiles. They are cached. Those of friends, opponents and team members are loaded again after a change.
    const PlayerProfile& Me() const { return me; }
    platform::Signal<const PlayerProfile&> OnMyProfileUpdated;
    /// Emitted when something visible in another player's profile has changed, such as the name or the picture. Only
    /// cached profiles are observed.
    platform::Signal<const PlayerProfile&> OnOtherProfileUpdated;
    void AddMyToken(PushNotificationToken token) { me.PushNotificationTokens.push_back(std::move(token)); }
    const PlayerProfile* GetCachedProfile(std::int64_t playerId) const;
    /// Caches a profile that was part of another response.
    void CacheProfile(const json::value& profile);
    /// Returns the profiles of these players, from the cache if possible. Profiles that cannot be loaded are missing.
    platform::Task<std::map<std::int64_t, PlayerProfile>> LoadPlayerProfiles(std::vector<std::int64_t> playerIds);
    /// Like LoadPlayerProfiles, but does not use the cache. For statistics that change often, such as winning streaks.
    platform::Task<std::map<std::int64_t, PlayerProfile>> RefreshPlayerProfiles(std::vector<std::int64_t> playerIds);
    /// Finds players with the same language whose names begin with the search term. Returns none if the request fails.
    platform::Task<std::optional<std::vector<PlayerProfile>>> SearchForPlayers(std::string searchTerm);
    void UpdatePlayerProfilesFromTeam(std::int64_t teamId, const std::string& emblem,
                                      const std::vector<std::int64_t>& members);
    /// Both functions change the player's own profile. SetMyTeam sets the team. SetMyTeamState sets the times at which
    /// the player asked the team for help or helped others.
    void SetMyTeam(std::int64_t teamId, const std::string& emblem);
    void SetMyTeamState(TeamMemberState state) { me.TeamState = std::move(state); }
    const std::vector<std::string>& AvailableProfileImages() const { return availableProfileImages; }
    /// Adds friends from a list of profiles in a response.
    void AddFriends(const json::array* profiles);
    bool IsFriend(std::int64_t playerId) const { return Contains(Friends(), playerId); }
    const std::vector<std::int64_t>& Friends() const { return me.FollowingPlayerIds; }
    const std::vector<std::int64_t>& Bots() const { return bots; }

    // --- Changes of the player's own profile. The functions return 0, or the error code.
    platform::Task<int> UpdateScreenName(std::string newScreenName, std::string profileIcon);
    /// Changes the name while the game is offline, and the picture unless `profileIcon` is empty. The service receives
    /// the change as soon as possible.
    void ChangeNameOffline(std::string newScreenName, const std::string& profileIcon);
    /// Sends the names that the player chose offline. Call this before another change of the name, which they would
    /// otherwise replace later. Returns false if the service is unreachable.
    platform::Task<bool> SendNamesChosenOffline();
    platform::Task<int> UpdatePrivateProfile(std::string fullName, std::string profileIcon);
    platform::Task<int> UpdateFollowingStatus(bool isFollowing, std::int64_t playerId, bool sendPushNotif);
    /// Links the player's account at the social network. If another player has already linked that account, changes
    /// nothing unless `isConfirmed` is true.
    platform::Task<int> ConnectNetwork(std::string authToken, std::int64_t networkId, bool isConfirmed);
    /// Links the player's account after a limited log-in, which does not give access to the list of friends.
    platform::Task<int> ConnectNetworkLimited(json::object user);
    /// The player's account at the social network. Set after the player has logged in there.
    std::shared_ptr<const platform::ExternalIdentity> NetworkIdentity;
    /// Tells the service that the player has uploaded a new picture. `timestamp` is the time of the upload, as a Unix
    /// time in seconds.
    platform::Task<int> UpdateProfilePicture(std::int64_t timestamp);
    /// Tells the service that the player has received the rewards for invited friends.
    platform::Task<int> ClaimInstallAttributions();
    platform::Task<bool> UpdatePlayerMeta(ClientMeta meta, int progressionScore);
    /// Copies only the members about the league and the followers from a loaded profile. The other members may be older
    /// than the player's own latest changes.
    void UpdateMyLeague(const PlayerProfile& loaded);

    // --- Clients for the parts of the social service. Screens use the game's managers of the same names in the
    // ServiceLocator instead.
    std::shared_ptr<Outbox> RequestQueue;   ///< requests that must reach the service, even if that takes days
    std::shared_ptr<EventManager> Events;   ///< while offline, there are no events
    std::shared_ptr<LeagueManager> Leagues; ///< while offline, uses the last known rules
    std::shared_ptr<PushNotificationManager> PushNotifs;
    std::shared_ptr<ChatManager> Chat;     ///< while offline, receives nothing
    std::shared_ptr<MatchManager> Matches; ///< while offline, has no matches
    std::shared_ptr<TeamManager> Teams;    ///< while offline, is disabled

private:
    void CreateManagers();
    const PlayerProfile& StoreProfile(PlayerProfile profile);
    void ReloadProfileSoon(std::int64_t playerId);
    platform::Task<void> LoadChangedProfiles();
    /// Loads the parts of the player's own profile that other players change: the followers, the ids of the friends,
    /// and the invited friends who have joined.
    platform::Task<void> ReloadOwnProfile();
    platform::Task<int> LinkNetwork(std::string kind, json::object user);
    /// Sends a change of the player's profile to the service, and takes over the new profile from the response.
    platform::Task<int> ChangeMyProfile(std::string action, json::object members);
    /// Updates the player's profile from a response. Ignores a response that is older than the last one.
    void UpdateMyProfile(const json::object& response, PlayerProfile profile);
    void OnRequestAnswered(const OutboxRequest& request, const ServiceResponse& response);

    ServiceCaller caller;
    bool isOffline = true;
    json::object initResponse;
    PlayerProfile me;
    std::optional<std::string> confirmedName; // name to restore if the service refuses the new one
    LatestResponse latestProfileResponse;
    std::map<std::int64_t, PlayerProfile> cachedProfiles;
    std::set<std::int64_t> changedPlayers; // players whose profiles have changed and will be loaded again soon
    platform::Seconds lastProfileReload{-10};
    bool isReloadingOwnProfile = false, isOwnProfileOutdated = false;
    std::vector<std::string> availableProfileImages;
    std::vector<std::int64_t> bots;
};

} // namespace client
