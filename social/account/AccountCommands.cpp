#include "social/account/AccountCommands.h"

#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/Flags.h"
#include "state/PlayerStats.h"
#include "state/Resources.h"
#include "state/Tuning.h"

namespace game {

PlayerCommand CreateFinalizeAccountSetupCommand() { return Command(FinalizeAccountSetupCommand()); }
PlayerCommand CreateClaimIncentivizedFacebookConnectReward() {
    return Command(ClaimIncentivizedFacebookConnectReward());
}

bool HasProgressToKeep(const Player& player) {
    return HasSetupAccount(player) || player.recent_matches_completed_size() > 1;
}

PlayerCommandResult ExecuteCommand(const FinalizeAccountSetupCommand&, CommandScope& scope) {
    MarkAccountSetUp(scope.player);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ClaimIncentivizedFacebookConnectReward&, CommandScope& scope) {
    Player& record = scope.player.record;
    if (record.has_claimed_incentivized_fb_connect()) {
        logger.Error("Player tried to claim incentivized facebook connect reward twice");
        return OkResult();
    }
    record.set_has_claimed_incentivized_fb_connect(true);
    GrantResource(scope.player, KnownETs::Coins, Tuning(scope.player).fb_connect_coins_rewarded(), scope.now,
                  scope.CreateContext(GrantContextType::FacebookConnectReward));
    return OkResult();
}

void AddAccountCommands(CommandTable& commands) {
    commands.Add<ClaimIncentivizedFacebookConnectReward>();
    // Uploads the save at once, because the player may sign in on another device next.
    commands.Add<FinalizeAccountSetupCommand>(SavePolicy::Urgent);
}

} // namespace game
