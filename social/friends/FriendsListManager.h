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
    /// Returns whether the player has started a match, which the confirmation offers if `canPlayNow` is set.
    platform::DetachedTask<bool> TryAddNewFriend(std::int64_t playerId, std::string source, bool canPlayNow);
    platform::DetachedTask<bool> TryRemoveFriend(std::int64_t playerId);
    /// Starts a match with a friend. Opens it if the player is on the home screen. Returns whether a match was started.
    platform::DetachedTask<bool> StartMatchWithFriend(PlayerProfile profile, std::string source);

    /// Returns whether the player has started a match with the suggested friend.
    platform::Task<bool> SuggestFriend();
    /// Returns how many players who have added this player can be suggested as friends now.
    int CountSuggestions() const;
    /// Call this after a match against a bot, which may then send a friend request some hours later.
    void TrySetBotAdds(std::int64_t botId);
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    platform::Task<std::optional<PlayerProfile>> GetAddFriendAutoPrompt();
    bool isSuggesting = false;
};

} // namespace client
