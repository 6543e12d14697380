#include "lobby/promotions/XPromoCommands.h"

#include "platform/core/Dates.h"
#include "state/Commands.h"

namespace game {

PlayerCommand CreateRecordXPromoImpressionCommand(std::int64_t promotion) {
    RecordXPromoImpressionCommand payload;
    payload.set_xpromo_id(promotion);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const RecordXPromoImpressionCommand& command, CommandScope& scope) {
    (*scope.player.record.mutable_xpromo_cooldown())[command.xpromo_id()] =
        std::int64_t(platform::ToUnixTime(scope.now));
    return OkResult();
}

PlayerCommand CreateClaimXPromoRewardCommand(std::int64_t promotion, const GrantList& rewards) {
    ClaimXPromoRewardCommand payload;
    payload.set_xpromo_id(promotion);
    *payload.mutable_grants() = rewards;
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ClaimXPromoRewardCommand& command, CommandScope& scope) {
    auto& claimed = *scope.player.record.mutable_claimed_xpromos();
    if (std::ranges::count(claimed, command.xpromo_id())) return OkResult();
    ProcessGrants(scope.player, command.grants(), scope.now, {GrantContextType::Xpromo});
    claimed.Add(command.xpromo_id());
    return OkResult();
}

void AddXPromoCommands(CommandTable& commands) {
    commands.Add<RecordXPromoImpressionCommand>(SavePolicy::Deferred);
    commands.Add<ClaimXPromoRewardCommand>();
}

} // namespace game
