#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Object.h"
#include "platform/scene/Signal.h"
#include "services/social/PlayerProfile.h"

#include <filesystem>

namespace platform {
struct OutsideIdentity;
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
struct Letter;

/// What the game tells of its player when it begins, and whenever that has changed.
struct ClientMeta {
    std::string text;
    int level = 1;
};

/// Names are looked for by three letters and more. The text that says what is wrong with a term; null for a good one.
const char* FindSearchFault(std::string_view term);

/// The door to everything that players do together: who they are to each other, and how one talks to that service.
class SocialManager : public platform::Object {
public:
    /// Keeps there what the service must still hear of.
    void KeepLetters(std::filesystem::path file);
    /// Begins the session. 0, or why that failed.
    platform::Task<int> Init(ServiceCaller caller, ClientMeta meta);
    /// Nobody else is there, and nothing is asked.
    void InitOffline();
    bool IsOffline() const { return isOffline; }

    /// Any action: "Match" with "MatchAction", "PassTurn" for example, or one without a second name.
    platform::Task<ServiceAnswer> PostCommand(std::string action, json::object members, std::string subParameter = {},
                                              std::string subAction = {});
    /// What the service told when the session began; each feature reads its own part.
    const json::object& InitAnswer() const { return initAnswer; }

    // --- Profiles. Those seen once are kept; a friend, opponent or team mate who has changed is asked for anew.
    const PlayerProfile& Me() const { return me; }
    platform::Signal<const PlayerProfile&> OnMyProfileUpdated;
    /// Somebody who was seen before has another name, picture or look now.
    platform::Signal<const PlayerProfile&> OnOtherProfileUpdated;
    void AddMyToken(PushNotificationToken token) { me.PushNotificationTokens.push_back(std::move(token)); }
    const PlayerProfile* GetCachedProfile(std::int64_t playerId) const;
    /// One that came along with something else.
    void CacheProfile(const json::value& profile);
    /// The profiles that could be had.
    platform::Task<std::map<std::int64_t, PlayerProfile>> LoadPlayerProfiles(std::vector<std::int64_t> playerIds);
    /// Asks for the profiles anew: how often somebody has won in a row may have changed since he was last seen.
    platform::Task<std::map<std::int64_t, PlayerProfile>> RefreshPlayerProfiles(std::vector<std::int64_t> playerIds);
    /// None when no answer came: then nobody knows whether there is such a player.
    platform::Task<std::optional<std::vector<PlayerProfile>>> SearchForPlayers(std::string searchTerm);
    /// Brings the profiles seen in line with who is in a team now.
    void UpdatePlayerProfilesFromTeam(std::int64_t teamId, const std::string& emblem,
                                      const std::vector<std::int64_t>& members);
    /// Where he belongs now, and when he asked there for help and gave it.
    void SetMyTeam(std::int64_t teamId, const std::string& emblem);
    void SetMyTeamState(TeamMemberState state) { me.TeamState = std::move(state); }
    const std::vector<std::string>& AvailableProfileImages() const { return availableProfileImages; }
    /// As the service lists them.
    void AddFriends(const json::array* profiles);
    bool IsFriend(std::int64_t playerId) const { return Contains(Friends(), playerId); }
    const std::vector<std::int64_t>& Friends() const { return me.FollowingPlayerIds; }
    const std::vector<std::int64_t>& Bots() const { return bots; }

    // --- One's own. Each answers 0, or why it was refused.
    platform::Task<int> UpdateScreenName(std::string newScreenName, std::string profileIcon);
    /// The service cannot be asked: he is called so from now on, and it hears of that as soon as it can.
    void KeepScreenName(std::string newScreenName, const std::string& profileIcon);
    platform::Task<int> UpdatePrivateProfile(std::string fullName, std::string profileIcon);
    platform::Task<int> UpdateFollowingStatus(bool isFollowing, std::int64_t playerId, bool sendPushNotif);
    /// Links the player with his account at the social network, which brings his friends of there.
    platform::Task<int> ConnectNetwork(std::string authToken, std::int64_t networkId, bool isConfirmed);
    /// Links the player after a limited log-in, which tells no friends.
    platform::Task<int> ConnectNetworkLimited(json::object user);
    /// Who the player is at the social network, once he has logged in there.
    std::shared_ptr<const platform::OutsideIdentity> NetworkIdentity;
    /// After a new picture was uploaded, at this time in Unix seconds.
    platform::Task<int> UpdateProfilePicture(std::int64_t timestamp);
    /// Tells that the player has had his rewards for friends who came through him.
    platform::Task<int> ClaimInstallAttributions();
    platform::Task<bool> UpdatePlayerMeta(ClientMeta meta, int progressionScore);
    /// Only what a profile says of his league: the rest of it may be older than what he has changed since.
    void UpdateMyLeague(const PlayerProfile& told);

    // --- The service's side: what it knows and answers. The slots of the same names in the ServiceLocator are the
    // game's side, which stands before them and is what screens ask.
    std::shared_ptr<Outbox> Letters;        ///< what must reach the service, though it may take days
    std::shared_ptr<EventManager> Events;   ///< without any while offline
    std::shared_ptr<LeagueManager> Leagues; ///< while offline with the rules that it told last
    std::shared_ptr<PushNotificationManager> PushNotifs;
    std::shared_ptr<ChatManager> Chat;     ///< silent while offline
    std::shared_ptr<MatchManager> Matches; ///< empty while offline
    std::shared_ptr<TeamManager> Teams;    ///< disabled while offline

private:
    void MakeManagers();
    const PlayerProfile& Remember(PlayerProfile profile);
    /// What others have changed, once for all who do so at the same time.
    void HearOfChange(std::int64_t playerId);
    platform::Task<void> AskForChanged();
    /// Somebody has made him a friend, or has come through him: what others change of his own profile.
    platform::Task<void> AskForOwn();
    platform::Task<int> LinkNetwork(std::string kind, json::object user);
    /// Sends a change whose answer is the new profile.
    platform::Task<int> ChangeMyProfile(std::string action, json::object members);
    /// Where nothing newer is known.
    void UpdateMyProfile(const json::object& answer, PlayerProfile profile);
    void OnLetterAnswered(const Letter& letter, const ServiceAnswer& answer);

    ServiceCaller caller;
    bool isOffline = true;
    json::object initAnswer;
    PlayerProfile me;
    std::optional<std::string> nameAtService; // while he is called otherwise here
    LatestAnswer ofMe;
    std::map<std::int64_t, PlayerProfile> cachedProfiles;
    std::set<std::int64_t> changedPlayers; // who are asked for soon
    platform::Seconds lastAskedForChanged{-10};
    bool isAskingForOwn = false, isOwnOutdated = false;
    std::vector<std::string> availableProfileImages;
    std::vector<std::int64_t> bots;
};

} // namespace client
