#include "social/friends/FriendsCommands.h"

#include "state/Tuning.h"

namespace game {

PlayerCommand CreateFriendsListPromptCommand(std::int64_t playerId) {
    FriendsListPromptCommand payload;
    payload.set_player_id(playerId);
    return Command(std::move(payload));
}

PlayerCommand CreateFriendsListInteractionCommand(std::int64_t friendId) {
    FriendsListInteractionCommand payload;
    payload.set_friend_id(friendId);
    return Command(std::move(payload));
}

PlayerCommand CreateFriendsListBotAddCommand(std::int64_t botId) {
    FriendsListBotAddCommand payload;
    payload.add_bot_ids(botId);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const FriendsListPromptCommand& command, CommandScope& scope) {
    (*scope.player.record.mutable_friends_list_state()->mutable_follower_prompted())[command.player_id()] = true;
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const FriendsListFbStatCommand& command, CommandScope& scope) {
    (*scope.player.record.mutable_friends_list_state()->mutable_fb_friends_stat_fired())[command.player_id()] = true;
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const FriendsListInteractionCommand& command, CommandScope& scope) {
    auto& interactions = *scope.player.record.mutable_friends_list_state()->mutable_friend_interactions();
    interactions[command.friend_id()] = ToTimestamp(scope.now);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const FriendsListBotAddCommand& command, CommandScope& scope) {
    const auto& hours = Tuning(scope.player).bot_add_friend_time_hours();
    auto& offers = *scope.player.record.mutable_friends_list_state()->mutable_bot_add_timers();
    for (int i = 0; i < command.bot_ids_size() && !hours.empty(); ++i) {
        const int wait = hours[(i + int(offers.size())) % hours.size()];
        offers[command.bot_ids(i)] = ToTimestamp(scope.now + std::chrono::hours(wait));
    }
    return OkResult();
}

void AddFriendsCommands(CommandTable& commands) {
    commands.Add<FriendsListBotAddCommand>();
    commands.Add<FriendsListFbStatCommand>();
    commands.Add<FriendsListInteractionCommand>();
    commands.Add<FriendsListPromptCommand>();
}

} // namespace game
