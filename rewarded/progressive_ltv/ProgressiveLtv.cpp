#include "rewarded/progressive_ltv/ProgressiveLtv.h"

namespace game {

PlayerCommand CreateRewardedInitProgressiveLtvCommand() { return Command(RewardedInitProgressiveLtvCommand()); }

PlayerCommandResult ExecuteCommand(const RewardedInitProgressiveLtvCommand&, CommandScope& scope) {
    Player& player = scope.player.record;
    if (player.rewarded_progressive_total_ltv_init()) return OkResult();
    const float cents = float(player.lifetime_ads_rev_dollars()) * 100;
    player.set_rewarded_progressive_total_tracked_ltv(int(std::nearbyint(cents))); // halves to the even one
    player.set_rewarded_progressive_total_ltv_init(true);
    return OkResult();
}

void AddProgressiveLtvCommands(CommandTable& commands) { commands.Add<RewardedInitProgressiveLtvCommand>(); }

} // namespace game
