#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "progression/reward_pass/RewardPass.h"
#include "progression/reward_pass/RewardPassDialogs.h"
#include "state/Resources.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

void HaveKeys(game::LivePlayer& player) {
    game::GrantResource(player, KnownETs::RewardPassResource, 170, GameTime::Now(), game::GrantContextType::Admin);
    player.record.mutable_flags()->insert({"has_seen_reward_pass_help", 1});
}

const Samples samples(
    "progression/reward_pass",
    {
        {"RewardPassView", [] { ServiceLocator::UI->AddRawToDialogCanvas("UI/RewardPass/RewardPassView"); }, &HaveKeys},
        {"RewardPassHelpDialog", [] { return HowToPlayDialog::Display("UI/RewardPass/RewardPassHelpDialog"); }},
        {"RewardPassPurchaseDialog", [] { return ShowForAnswer<bool>("UI/RewardPass/RewardPassPurchaseDialog"); },
         &HaveKeys},
    });

} // namespace
} // namespace client
