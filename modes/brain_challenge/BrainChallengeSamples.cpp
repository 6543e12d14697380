#include "app/GameState.h"
#include "modes/brain_challenge/BrainRules.h"
#include "modes/brain_challenge/DailyBrainChallengeDialogs.h"
#include "ui/Sample.h"

namespace client {
namespace {

/// Sets up a player in the middle of the second challenge.
void CompleteFourDays(game::LivePlayer& player) {
    auto& state = *player.record.mutable_daily_brain_challenge_state();
    state.set_selected_goal_minutes(10);
    state.set_days_completed(4);
    state.set_challenges_completed(1);
}

platform::Task<bool> ShowCompletedDay() {
    GameState::Player->record.mutable_daily_brain_challenge_state()->set_today_completed(true);
    return DailyBrainChallengeCompletedDialog::Display("sample");
}

const Samples brainChallengeSamples("modes/brain_challenge",
                                    {
                                        {"DailyBrainChallengeCompletedDialog", &ShowCompletedDay, &CompleteFourDays},
                                        {"DailyBrainChallengeStartDialog",
                                         [] { return DailyBrainChallengeStartDialog::Display("sample"); }},
                                        {"DailyBrainChallengeStartedDialog",
                                         [] { return DailyBrainChallengeStartedDialog::Display(); }, &CompleteFourDays},
                                    });

} // namespace
} // namespace client
