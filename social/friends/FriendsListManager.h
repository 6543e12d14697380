#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "services/social/PlayerProfile.h"
#include "ui/Reminders.h"

namespace client {

/// Friends are those whom the player follows at the service, computers among them. This adds and removes them, and
/// finds somebody to suggest.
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

    /// In the order in which the player has met them.
    platform::Task<std::vector<PlayerProfile>> LoadAllFriendsProfiles();
    /// Tells him of his new friend. True when the player has begun a match with him at once.
    platform::Errand<bool> TryAddNewFriend(std::int64_t playerId, std::string source, bool canPlayNow);
    platform::Errand<bool> TryRemoveFriend(std::int64_t playerId);
    /// Whether a match has begun; it is shown if the player is at home.
    platform::Errand<bool> StartMatchWithFriend(PlayerProfile profile, std::string source);

    /// Suggests somebody who has added the player, or a computer that he has met: at most one now and then, and each of
    /// them once. True when the player has begun a match with him at once.
    platform::Task<bool> SuggestFriend();
    /// People who have added the player, and whom he was not told of.
    int CountNews() const;
    /// After a match: that computer asks to be a friend some hours later.
    void TrySetBotAdds(std::int64_t botId);
    void ScheduleLocalNotifications(const ScheduleReminder& schedule) const;

private:
    platform::Task<std::optional<PlayerProfile>> GetAddFriendAutoPrompt();
    bool isSuggesting = false;
};

} // namespace client
