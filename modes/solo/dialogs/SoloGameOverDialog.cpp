#include "modes/solo/dialogs/SoloGameOverDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "modes/solo/rules/SoloMonth.h"
#include "modes/solo/SoloModeManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

platform::Task<bool> SoloGameOverDialog::Display(game::SoloBoardId board) {
    auto parameters = std::make_shared<Parameters>();
    parameters->AssetName = "UI/Solo/SoloGameOverDialog";
    parameters->Board = board;
    return ShowForAnswer(std::move(parameters));
}

void SoloGameOverDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SoloGameOverDialog::DialogState, &SoloGameOverDialog::StarsFilled, &SoloGameOverDialog::TimeLabel,
           &SoloGameOverDialog::RewardItems, &SoloGameOverDialog::StreakContainer,
           &SoloGameOverDialog::StreakAmountLabel, &SoloGameOverDialog::OnTapToContinue,
           &SoloGameOverDialog::OnViewBoard>();
}

void SoloGameOverDialog::Show() {
    answer = true;
    const auto* board = game::FindSoloBoardToShow(*GameState::Player, ParametersAs<Parameters>().Board);
    if (!board) return Close();
    const auto difficulty = board->difficulty();
    const int stars = board->stars_earned();
    DialogState->SetState("normal");
    SafeSetText(TimeLabel, FormatTimeDigitalTwoParts(std::chrono::milliseconds(board->time_played_ms())));
    for (size_t i = 0; i < StarsFilled.size(); ++i) SafeSetActive(StarsFilled[i], int(i) < stars);
    const int cups = SoloModeManager::GetLeagueCupsForSolo(difficulty, stars);
    SafeSetText(RewardItems, fmt::format("+{}", cups));
    ShowStreak();
    PlayClip("MatchOver");
}

void SoloGameOverDialog::ShowStreak() {
    const auto& player = *GameState::Player;
    const auto& meta = player.record.solo_game_state().meta_state();
    const auto now = GameTime::Now();
    const bool runs = game::IsSoloStreakShown(player, now) && meta.has_streak_expires_after() &&
                      !game::HasSoloStreakLapsed(meta, now) && meta.current_streak() > 0;
    SafeSetActive(StreakContainer, runs);
    SafeSetText(StreakAmountLabel, game::General, "solo_streak", {{"streak", std::to_string(meta.current_streak())}});
}

} // namespace client
