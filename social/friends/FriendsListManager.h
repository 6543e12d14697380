#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "services/social/PlayerProfile.h"
#include "ui/Reminders.h"

namespace client {

/// Adds, removes and suggests friends. Friends are the players and bots whom the player follows at the service.
class FriendsListManager : public platform::Object {
public:
    void Init();
    int FriendListLimit() const;
    bool IsFeatureUnlocked() const;
    bool IsPlayerFriend(std::int64_t playerId) const;
    bool ShouldShowAddFriendButton(std::int64_t playerId) const { return !IsPlayerFriend(playerId); }
    struct FriendCount {
        int Human = 0, Bots = 0;
    };
    FriendCount GetFriendStatsCount() const;

    /// Returns the profiles of all friends, the most recently met first.
    platform::Task<std::vector<PlayerProfile>> LoadAllFriendsProfiles();
    /// Adds a friend and shows a confirmation. If `canPlayNow` is set, the confirmation offers a match. Returns whether
    /// the player has started this match.
    platform::DetachedTask<bool> TryAddNewFriend(std::int64_t playerId, std::string source, bool canPlayNow);
    platform::DetachedTask<bool> TryRemoveFriend(std::int64_t playerId);
    /// Starts a match with a friend and opens it. Returns whether a match was started.
    platform::DetachedTask<bool> StartMatchWithFriend(PlayerProfile profile, std::string source);

    /// Offers to add a suggested player or bot as a friend. Returns whether the player has then started a match with
    /// the new friend.
    platform::Task<bool> SuggestFriend();
    /// Returns the number of players to suggest as friends: those who have added this player. Does not count friends,
    /// blocked players, and players who were suggested before. Returns 0 for some time after a suggestion.
    int CountSuggestions() const;
    /// Schedules a friend request from a bot for some hours later. The number of bots that send such a request is
    /// limited. Call this after a match against the bot.
    void TrySetBotAdds(std::int64_t botId);
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    platform::Task<std::optional<PlayerProfile>> GetAddFriendAutoPrompt();
    bool isSuggesting = false;
};

} // namespace client
