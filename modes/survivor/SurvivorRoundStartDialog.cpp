#include "modes/survivor/SurvivorRoundStartDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/util/Culture.h"
#include "modes/survivor/SurvivorRules.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/FeatureHooks.h"
#include "ui/Loc.h"

namespace client {

platform::Task<int> SurvivorRoundStartDialog::Display() {
    return ShowForAnswer<int>("UI/SurvivorMode/SurvivorModeRoundStartDialog");
}

void SurvivorRoundStartDialog::Describe(platform::Description& d) {
    using Dialog = SurvivorRoundStartDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::HeaderLabel, &Dialog::GoalLabel, &Dialog::PlayersRemainingLabel, &Dialog::SecondsAddLabel,
           &Dialog::RvContainer, &Dialog::OnStartClicked, &Dialog::OnStartRvClicked>();
}

void SurvivorRoundStartDialog::Show() {
    const auto& state = GameState::Player->record.survivor_mode_state();
    const auto* tuning = game::SurvivorTuning(*GameState::Player);
    if (tuning)
        if (const auto timer = tuning->board_size_timers().find(state.board_state().difficulty());
            timer != tuning->board_size_timers().end())
            answer = timer->second;
    HeaderLabel->SetText(Loc::alize("survivor_round", {{"num", std::to_string(state.round_index() + 1)}}));
    GoalLabel->SetText(Loc::alize("survivor_round_goal",
                                  {{"letters", FormatNumber(state.letters_goal())}, {"time", FormatNumber(answer)}}));
    PlayersRemainingLabel->SetText(
        Loc::alize("survivor_players_left", {{"num", FormatNumber(state.players_remaining())}}));
    const int extraSeconds = tuning ? tuning->round_timer_rv_add() : 0;
    SecondsAddLabel->SetText(Loc::alize("survivor_more_time", {{"time", std::to_string(extraSeconds)}}));
    RvContainer->SetActive(extraSeconds > 0 && game::FeatureHooks::IsRewardedVideoAvailable());
    Stats::Count(StatsAction::survivor_start_round, {{StatsProp::round, state.round_index() + 1},
                                                     {StatsProp::opponents_left, state.players_remaining() - 1},
                                                     {StatsProp::goal_quantity, state.letters_goal()}});
}

platform::Task<void> SurvivorRoundStartDialog::StartWithVideo() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    if (co_await game::FeatureHooks::WatchRewardedVideo({"survivor_start_add_time", "survivor_start_add_time"}))
        answer += game::SurvivorTuning(*GameState::Player)->round_timer_rv_add();
    Close();
}

} // namespace client
