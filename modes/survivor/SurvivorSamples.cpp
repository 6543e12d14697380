#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "modes/survivor/SurvivorModeLeaderboardHelpDialog.h"
#include "modes/survivor/SurvivorModeManager.h"
#include "modes/survivor/SurvivorModeView.h"
#include "modes/survivor/SurvivorRewardDialog.h"
#include "modes/survivor/SurvivorRoundEndDialog.h"
#include "modes/survivor/SurvivorRoundStartDialog.h"
#include "social/ranking/SampleRanking.h"
#include "state/Flags.h"
#include "state/PlayerNames.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

/// Sets up a tournament after two rounds, the last of which eliminated three opponents.
void SetUpTournament(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 200);
    (*player.record.mutable_flags())[game::Flag_FTUEComplete] = 1;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::Feature))
        (*player.record.mutable_ftue_unlocking_features_state()
              ->mutable_new_dialog_seen_count_by_feature_etid())[record->entity_template_id()] = 1;
    auto& state = *player.record.mutable_survivor_mode_state();
    const char* pictures[] = {"Owl", "Bear", "Cat", "Frog", "Panda", "Rabbit", "Fox", "Robot"};
    for (int id = 1; id <= 24; ++id) {
        (*state.mutable_bot_players())[id] = id % 4 != 0;
        (*state.mutable_bot_profiles())[id] = fmt::format("Avatar:{}", pictures[id % 8]);
        state.add_bot_players_order(id);
        if (id % 8 == 0) state.add_players_eliminated_last_round(id);
    }
    state.set_players_remaining(19);
    state.set_round_index(2);
    state.set_letters_goal(3);
    state.mutable_board_state()->set_difficulty("Easy");
}

Task<void> OpenView(bool hasRanking) {
    const auto scene = co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    if (hasRanking) StartSampleEvent("survivor", 5, 369);
    co_await scene->BeginShowScreenAsync(SurvivorModeView::ScreenId);
}

SurvivorResult MakeResult(int place) {
    return {.DidWin = place == 1,
            .Place = place,
            .LetterPoints = 14,
            .TaskPoints = 30,
            .PlacePoints = 50 / place,
            .Given = game::SurvivorPrize(*GameState::Player, place)};
}

const Samples survivorSamples(
    "survivor",
    {
        {"HowToPlay", [] { return HowToPlayDialog::Display("UI/SurvivorMode/SurvivorModeHowToPlayDialog"); }},
        {"LeaderboardHelp", &SurvivorModeLeaderboardHelpDialog::Display, &SetUpTournament},
        {"Reward-first", [] { return SurvivorRewardDialog::Display(MakeResult(1)); }, &SetUpTournament},
        {"Reward-none", [] { return SurvivorRewardDialog::Display(MakeResult(20)); }, &SetUpTournament},
        {"Reward-out", [] { return SurvivorRewardDialog::Display(MakeResult(9)); }, &SetUpTournament},
        {"RoundEnd-lost", [] { return SurvivorRoundEndDialog::Display({false, 2, 0}); }, &SetUpTournament},
        {"RoundEnd-won", [] { return SurvivorRoundEndDialog::Display({true, 3, 10}); }, &SetUpTournament},
        {"RoundStart", &SurvivorRoundStartDialog::Display, &SetUpTournament},
        {"Survivor", [] { return OpenView(false); }, &SetUpTournament},
        {"Survivor-ranking", [] { return OpenView(true); }, &SetUpTournament},
    });

} // namespace
} // namespace client
