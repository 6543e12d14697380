#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "services/social/PlayerProfile.h"
#include "ui/Reminders.h"

namespace client {

/// Adds, removes and suggests friends: the players, bots among them, whom the player follows at the service.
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

    /// Returns the friends, those met most recently first.
    platform::Task<std::vector<PlayerProfile>> LoadAllFriendsProfiles();
    /// Adds a friend and tells the player. Returns whether the player has started a match with the friend.
    platform::DetachedTask<bool> TryAddNewFriend(std::int64_t playerId, std::string source, bool canPlayNow);
    platform::DetachedTask<bool> TryRemoveFriend(std::int64_t playerId);
    /// Returns whether a match was started. Shows it if the player is on the home screen.
    platform::DetachedTask<bool> StartMatchWithFriend(PlayerProfile profile, std::string source);

    /// Suggests a player who has added this one, or a bot met before. Each is suggested once, and there is a pause
    /// between suggestions. Returns whether a match was started.
    platform::Task<bool> SuggestFriend();
    /// Returns how many players have added this one and were not suggested yet.
    int CountSuggestions() const;
    /// Called after a match: makes the bot ask to be a friend some hours later.
    void TrySetBotAdds(std::int64_t botId);
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    platform::Task<std::optional<PlayerProfile>> GetAddFriendAutoPrompt();
    bool isSuggesting = false;
};

} // namespace client
