#include "modes/brain_challenge/BrainRules.h"
#include "modes/brain_challenge/DailyBrainChallengeDialogs.h"
#include "ui/Sample.h"

namespace client {
namespace {

/// In the middle of his second challenge.
void HasFourDays(game::LivePlayer& player) {
    auto& state = *player.record.mutable_daily_brain_challenge_state();
    state.set_selected_goal_minutes(10);
    state.set_days_completed(4);
    state.set_challenges_completed(1);
}

const Samples samples(
    "modes/brain_challenge",
    {
        {"DailyBrainChallengeCompletedDialog", [] { return DailyBrainChallengeCompletedDialog::Display("sample"); },
         &HasFourDays},
        {"DailyBrainChallengeStartDialog", [] { return DailyBrainChallengeStartDialog::Display("sample"); }},
        {"DailyBrainChallengeStartedDialog", [] { return DailyBrainChallengeStartedDialog::Display(); }, &HasFourDays},
    });

} // namespace
} // namespace client
