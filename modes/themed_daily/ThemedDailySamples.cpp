#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/practice/PracticeCommands.h"
#include "match/rules/PracticeMatches.h"
#include "modes/themed_daily/ThemedDailyPuzzleManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

Task<void> OpenThemedMatch() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await ServiceLocator::ThemedDailyPuzzleManager->Play();
}

/// As soon as it is looked at, it pays.
Task<void> OpenWonMatch() {
    co_await OpenThemedMatch();
    ServiceLocator::UI->OnEscapePressed();
    const std::string id(game::ThemedDailyMatchId);
    auto state = GameState::Player->record.practice_matches().at(id).save_state();
    for (auto& player : *state.mutable_players())
        player.set_score(player.player_id() == GameState::Player->record.id() ? 120 : 87);
    co_await Enqueue(game::CreateCompletePracticeMatchCommand(state, id, false, "You won"));
    ServiceLocator::Matches->OnMatchWanted(id);
}

void HasPlayedLong(game::LivePlayer& player) { game::IncTurnsCompletedForFeatures(player, 85); }

const Samples samples("modes/themed_daily", {{"ThemedMatch", &OpenThemedMatch, &HasPlayedLong},
                                             {"ThemedMatch-won", &OpenWonMatch, &HasPlayedLong}});

} // namespace
} // namespace client
