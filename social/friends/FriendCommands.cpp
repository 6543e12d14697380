#include "social/friends/FriendCommands.h"

#include "state/PlayerStats.h"
#include "state/Tuning.h"

namespace game {

namespace {

template <class Payload, class Setter> PlayerCommand CreateFriendCommand(std::int64_t playerId, Setter setter) {
    Payload payload;
    (payload.*setter)(playerId);
    return Command(std::move(payload));
}
FriendsListState& Friends(CommandScope& scope) { return *scope.player.record.mutable_friends_list_state(); }

} // namespace

PlayerCommand CreateFriendsListPromptCommand(std::int64_t playerId) {
    return CreateFriendCommand<FriendsListPromptCommand>(playerId, &FriendsListPromptCommand::set_player_id);
}
PlayerCommand CreateFriendsListInteractionCommand(std::int64_t friendId) {
    return CreateFriendCommand<FriendsListInteractionCommand>(friendId, &FriendsListInteractionCommand::set_friend_id);
}
PlayerCommand CreateFriendsListBotAddCommand(std::int64_t botId) {
    return CreateFriendCommand<FriendsListBotAddCommand>(botId, &FriendsListBotAddCommand::add_bot_ids);
}

PlayerCommandResult ExecuteCommand(const FriendsListPromptCommand& command, CommandScope& scope) {
    (*Friends(scope).mutable_follower_prompted())[command.player_id()] = true;
    return OkResult();
}
PlayerCommandResult ExecuteCommand(const FriendsListFbStatCommand& command, CommandScope& scope) {
    (*Friends(scope).mutable_fb_friends_stat_fired())[command.player_id()] = true;
    return OkResult();
}
PlayerCommandResult ExecuteCommand(const FriendsListInteractionCommand& command, CommandScope& scope) {
    (*Friends(scope).mutable_friend_interactions())[command.friend_id()] = ToTimestamp(scope.now);
    PlayedMatchFriend(scope.player.record, command.friend_id(), scope.now);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const FriendsListBotAddCommand& command, CommandScope& scope) {
    const auto& hours = Tuning(scope.player).bot_add_friend_time_hours();
    auto& timers = *Friends(scope).mutable_bot_add_timers();
    if (hours.empty()) return OkResult();
    for (int i = 0; i < command.bot_ids_size(); ++i) {
        const int hoursUntilRequest = hours[int((std::size_t(i) + timers.size()) % std::size_t(hours.size()))];
        timers[command.bot_ids(i)] = ToTimestamp(scope.now + std::chrono::hours(hoursUntilRequest));
    }
    return OkResult();
}

void AddFriendCommands(CommandTable& commands) {
    commands.Add<FriendsListBotAddCommand>();
    commands.Add<FriendsListFbStatCommand>();
    commands.Add<FriendsListInteractionCommand>();
    commands.Add<FriendsListPromptCommand>();
}

bool WasMetMoreRecently(const Player& player, std::int64_t one, std::int64_t other) {
    const auto& interactions = player.friends_list_state().friend_interactions();
    const auto first = interactions.find(one), second = interactions.find(other);
    if (first == interactions.end() || second == interactions.end())
        return first != interactions.end() && second == interactions.end();
    return ToTime(first->second) > ToTime(second->second);
}

int MaxBotFriendRequests(const LivePlayer& player) { return Tuning(player).bot_add_friend_time_hours_size(); }

} // namespace game
