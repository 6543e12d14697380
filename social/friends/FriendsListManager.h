#pragma once

#include "services/social/PlayerProfile.h"
#include "ui/Reminders.h"

namespace client {

struct MatchResult;
struct TurnNews;

/// The players whom the player follows are his friends; computers can be among them.
class FriendsListManager : public platform::Object {
public:
    /// Follows the player's matches from then on.
    void Init();
    static bool IsFeatureUnlocked();
    static bool IsPlayerFriend(std::int64_t playerId);
    static int FriendListLimit();
    /// All of them, those first whom he did something with last.
    platform::Task<std::vector<PlayerProfile>> LoadAllFriends();

    /// Tells how it went. Whether he began a match with the new friend at once.
    platform::Errand<bool> TryAddNewFriend(std::int64_t playerId, std::string source, bool canPlayNow);
    platform::Errand<bool> TryRemoveFriend(std::int64_t playerId);
    platform::Errand<bool> StartMatchWithFriend(PlayerProfile profile, std::string source);

    // --- Who may become one: somebody who follows the player, or a computer that he has played with.
    platform::Task<std::optional<PlayerProfile>> GetAddFriendAutoPrompt();
    platform::Errand<void> SetFriendAutoPrompted(std::int64_t playerId);
    static void ScheduleLocalNotifications(const ScheduleReminder& schedule);

private:
    void OnTurnTaken(const TurnNews& turn);
    void OnMatchOver(const MatchResult& result);
    /// A computer that he has played with will want to be his friend.
    static void TrySetBotAdds(std::int64_t botId);
};

} // namespace client
