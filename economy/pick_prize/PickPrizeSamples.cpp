#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/pick_prize/PickPrizeDialogs.h"
#include "economy/pick_prize/PickPrizeManager.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using game::KnownETs::FeaturePickPrize;

game::Grant CreateReward(int resource, int amount) { return game::MakeGrant(game::ResourceGrant, resource, amount); }

/// Returns a function that prepares a game at this stage. If `stage` is -1, it prepares the cooldown between two games.
auto PrepareStage(int stage) {
    return [stage](game::LivePlayer& player) {
        game::IncTurnsCompletedForFeatures(player, 44);
        (*player.record.mutable_flags())["has_seen_pick_prize_tutorial"] = 1;
        const platform::Time now = GameTime::Now();
        game::PickPrizeState state = game::GetPickPrizeState(player, FeaturePickPrize, now);
        state.set_stage(std::max(0, stage));
        if (stage > 0) *state.add_rewards() = CreateReward(game::KnownETs::ResourceXp, 10 * stage);
        if (stage > 2) *state.add_rewards() = CreateReward(game::KnownETs::Coins, 2);
        state.set_cooldown(stage < 0);
        state.set_completed_count(stage < 0);
        *state.mutable_cooldown_timestamp() = game::ToTimestamp(now + std::chrono::hours(21));
        (*player.record.mutable_pick_prize_states())[FeaturePickPrize] = state;
    };
}

platform::Task<void> OpenView() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await PickPrizeManager::BeginPlay("sample");
}

const Samples pickPrizeSamples(
    "economy/pick_prize",
    {
        {"PickPrizeExitDialog", [] { return PickPrizeExitDialog::Display(2); }, PrepareStage(3)},
        {"PickPrizeLandingDialog", [] { return PickPrizeLandingDialog::Display(); }, PrepareStage(0)},
        {"PickPrizeLandingDialog-resting", [] { return PickPrizeLandingDialog::Display(); }, PrepareStage(-1)},
        {"PickPrizeLoseDialog",
         [] {
             return PickPrizeLoseDialog::Display(
                 {CreateReward(game::KnownETs::ResourceXp, 40), CreateReward(game::KnownETs::Coins, 6)});
         },
         PrepareStage(5)},
        {"PickPrizeReminderDialog", [] { return HowToPlayDialog::Display(PickPrizeReminder); }},
        {"PickPrizeTutorialDialog", [] { return HowToPlayDialog::Display(PickPrizeTutorial); }},
        {"PickPrizeView", &OpenView, PrepareStage(4)},
        {"PickPrizeView-jackpot", &OpenView, PrepareStage(8)},
    });

} // namespace
} // namespace client
