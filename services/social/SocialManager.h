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

/// The player's metadata, which the client reports at the start and after each change.
struct ClientMeta {
    std::string text;
    int level = 1;
};

/// Returns the localisation key of the error in a search term; null for a valid term, which has at least three letters.
const char* FindSearchError(std::string_view term);

/// Access to all social features: profiles, friends, and requests to the social service.
class SocialManager : public platform::Object {
public:
    /// Opens the queue of requests that must reach the service. The file keeps them until they are answered.
    void OpenOutbox(std::filesystem::path file);
    /// Begins the session. Returns 0 or the error.
    platform::Task<int> Init(ServiceCaller caller, ClientMeta meta);
    /// Starts without a service: there are no other players, and no requests are sent.
    void InitOffline();
    bool IsOffline() const { return isOffline; }

    /// Sends any action, such as "Match" with "MatchAction" and "PassTurn", or one without a second name.
    platform::Task<ServiceResponse> PostCommand(std::string action, json::object members, std::string subParameter = {},
                                                std::string subAction = {});
    /// The service's answer at the beginning of the session. Each feature reads its own part.
    const json::object& InitResponse() const { return initResponse; }

    // --- Profiles. They are cached; those of friends, opponents and team mates are loaded again after a change.
    const PlayerProfile& Me() const { return me; }
    platform::Signal<const PlayerProfile&> OnMyProfileUpdated;
    /// The name, picture or look of a cached player has changed.
    platform::Signal<const PlayerProfile&> OnOtherProfileUpdated;
    void AddMyToken(PushNotificationToken token) { me.PushNotificationTokens.push_back(std::move(token)); }
    const PlayerProfile* GetCachedProfile(std::int64_t playerId) const;
    /// Caches a profile that came with another answer.
    void CacheProfile(const json::value& profile);
    /// Returns the available profiles, from the cache if possible.
    platform::Task<std::map<std::int64_t, PlayerProfile>> LoadPlayerProfiles(std::vector<std::int64_t> playerIds);
    /// Loads the profiles again, as statistics such as winning streaks change.
    platform::Task<std::map<std::int64_t, PlayerProfile>> RefreshPlayerProfiles(std::vector<std::int64_t> playerIds);
    /// Finds players with the same language whose names begin with the term. None without an answer.
    platform::Task<std::optional<std::vector<PlayerProfile>>> SearchForPlayers(std::string searchTerm);
    /// Updates the team in all cached profiles.
    void UpdatePlayerProfilesFromTeam(std::int64_t teamId, const std::string& emblem,
                                      const std::vector<std::int64_t>& members);
    /// Update the player's own profile after a change of the team, or of the help requests in it.
    void SetMyTeam(std::int64_t teamId, const std::string& emblem);
    void SetMyTeamState(TeamMemberState state) { me.TeamState = std::move(state); }
    const std::vector<std::string>& AvailableProfileImages() const { return availableProfileImages; }
    /// Adds friends from a list of the service.
    void AddFriends(const json::array* profiles);
    bool IsFriend(std::int64_t playerId) const { return Contains(Friends(), playerId); }
    const std::vector<std::int64_t>& Friends() const { return me.FollowingPlayerIds; }
    const std::vector<std::int64_t>& Bots() const { return bots; }

    // --- The player's own profile. Each returns 0 or the error.
    platform::Task<int> UpdateScreenName(std::string newScreenName, std::string profileIcon);
    /// Changes the name while offline. The service gets it as soon as possible.
    void ChangeNameOffline(std::string newScreenName, const std::string& profileIcon);
    platform::Task<int> UpdatePrivateProfile(std::string fullName, std::string profileIcon);
    platform::Task<int> UpdateFollowingStatus(bool isFollowing, std::int64_t playerId, bool sendPushNotif);
    /// Links the player's account at the social network, and adds the friends from there.
    platform::Task<int> ConnectNetwork(std::string authToken, std::int64_t networkId, bool isConfirmed);
    /// Links the player after a limited log-in, which brings no friends.
    platform::Task<int> ConnectNetworkLimited(json::object user);
    /// The player's account at the social network, after a log-in there.
    std::shared_ptr<const platform::ExternalIdentity> NetworkIdentity;
    /// Reports a picture that was uploaded at this time, in Unix seconds.
    platform::Task<int> UpdateProfilePicture(std::int64_t timestamp);
    /// Reports that the player has got the rewards for invited friends.
    platform::Task<int> ClaimInstallAttributions();
    platform::Task<bool> UpdatePlayerMeta(ClientMeta meta, int progressionScore);
    /// Takes only the league's members and the followers from a profile: the others may be older than the player's own
    /// changes.
    void UpdateMyLeague(const PlayerProfile& loaded);

    // --- Managers of the service's data. Screens use the game's own managers, which have the same names in the
    // ServiceLocator.
    std::shared_ptr<Outbox> RequestQueue;   ///< requests that must reach the service, even if that takes days
    std::shared_ptr<EventManager> Events;   ///< no events while offline
    std::shared_ptr<LeagueManager> Leagues; ///< uses the last known rules while offline
    std::shared_ptr<PushNotificationManager> PushNotifs;
    std::shared_ptr<ChatManager> Chat;     ///< silent while offline
    std::shared_ptr<MatchManager> Matches; ///< empty while offline
    std::shared_ptr<TeamManager> Teams;    ///< disabled while offline

private:
    void CreateManagers();
    const PlayerProfile& StoreProfile(PlayerProfile profile);
    /// Loads the changed profile again soon, together with others.
    void ReloadProfileSoon(std::int64_t playerId);
    platform::Task<void> LoadChangedProfiles();
    /// Reloads what other players change in the player's own profile: followers, and friends who accepted an
    /// invitation.
    platform::Task<void> ReloadOwnProfile();
    platform::Task<int> LinkNetwork(std::string kind, json::object user);
    /// Sends a change whose answer is the new profile.
    platform::Task<int> ChangeMyProfile(std::string action, json::object members);
    /// Ignores an answer that is older than the last one.
    void UpdateMyProfile(const json::object& answer, PlayerProfile profile);
    void OnRequestAnswered(const OutboxRequest& request, const ServiceResponse& answer);

    ServiceCaller caller;
    bool isOffline = true;
    json::object initResponse;
    PlayerProfile me;
    std::optional<std::string> confirmedName; // the old name, until the service knows the new one
    LatestResponse latestProfileResponse;
    std::map<std::int64_t, PlayerProfile> cachedProfiles;
    std::set<std::int64_t> changedPlayers; // whose profiles are loaded again soon
    platform::Seconds lastProfileReload{-10};
    bool isReloadingOwnProfile = false, isOwnProfileOutdated = false;
    std::vector<std::string> availableProfileImages;
    std::vector<std::int64_t> bots;
};

} // namespace client
