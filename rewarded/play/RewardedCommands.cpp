#include "rewarded/play/RewardedCommands.h"

namespace game {

PlayerCommand CreateRewardedAppDetailsCommand(std::string email, std::string name) {
    RewardedAppDetailsCommand payload;
    payload.set_email(std::move(email));
    payload.set_name(std::move(name));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const RewardedAppDetailsCommand& command, CommandScope& scope) {
    scope.player.record.set_rewarded_app_email(command.email());
    scope.player.record.set_rewarded_app_name(command.name());
    return OkResult();
}

PlayerCommand CreateRewardedAppOfferCelebratedCommand(std::int32_t offerId) {
    RewardedAppOfferCelebratedCommand payload;
    payload.set_offer_id(offerId);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const RewardedAppOfferCelebratedCommand& command, CommandScope& scope) {
    (*scope.player.record.mutable_rewarded_offers_celebrated())[command.offer_id()] = true;
    return OkResult();
}

PlayerCommand CreateRewardedAppInitCommand() { return Command(RewardedAppInitCommand()); }

PlayerCommandResult ExecuteCommand(const RewardedAppInitCommand&, CommandScope& scope) {
    scope.player.record.set_rewarded_user_ever_init(true);
    return OkResult();
}

void AddRewardedPlayCommands(CommandTable& commands) {
    commands.Add<RewardedAppDetailsCommand>();
    commands.Add<RewardedAppOfferCelebratedCommand>(SavePolicy::Deferred);
    commands.Add<RewardedAppInitCommand>();
}

} // namespace game
