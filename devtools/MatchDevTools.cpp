// Developer tools that end the current match, or start one that is almost over.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "devtools/DeveloperTools.h"
#include "levels/BoardGrid.h"
#include "levels/LetterBag.h"
#include "match/bots/BotCommands.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lobby/NewMatches.h"
#include "match/QuibbletsGameboard.h"
#include "match/turn/MatchStore.h"
#include "state/ET.h"
#include "ui/BaseScene.h"
#include "ui/UIManager.h"

namespace client {
namespace {

platform::Task<void> EndMatch(bool isWon) {
    const auto board = GameState::Gameboard.lock();
    if (!board || board->Model().Phase() != MatchPhase::Playing) co_return;
    const Match match = board->Model().Match();
    if (match.IsMiniMatch()) co_return;
    ServiceLocator::UI->OnEscapePressed(); // closes the developer dialog above the match
    auto state = board->Model().State();
    for (auto& player : *state.mutable_players())
        player.set_score((player.player_id() == match.MyPlayerId) == isWon ? 20 : 10);
    if (match.IsPractice) {
        co_await board->node->Get<MatchStore>()->Complete(std::move(state));
    } else {
        // Adds a turn, since the service accepts the end of a match only together with a turn.
        auto& addedTurn = *state.add_history();
        addedTurn.set_player_id(match.MyPlayerId);
        *addedTurn.mutable_turn_finished_on() = game::ToTimestamp(GameTime::Now());
        const auto response = co_await ServiceLocator::Matches->Turns().CompleteMatch(
            match, state, isWon ? match.MyPlayerId : match.OpponentId(), "test win", {});
        if (!response.WasSuccessful || board->Model().Match().UniqueId != match.UniqueId) co_return;
        board->Model().SetMatch(*response.MatchState, std::move(state));
    }
    board->StartGameLoop();
}

void StartAlmostFinishedMatch(bool isWon) {
    BaseScene* scene = ServiceLocator::UI->ActiveScene();
    if (!scene) return;
    ServiceLocator::UI->OnEscapePressed();
    WrapErrors(BeginAndOpen(*scene, {.Source = "developer", .Options = {.forceBotMatch = true, .isAlmostWon = isWon}}));
}

/// Returns rows that tell whether letters of the board were lost or duplicated.
std::vector<DeveloperRow> DescribeLetters() {
    const auto board = GameState::Gameboard.lock();
    if (!board || board->IsDestroyed() || board->Model().State().players_size() < 2) return {};
    const MatchModel& model = board->Model();
    const auto countHeldLetters = [&](std::int64_t player) {
        const auto* found = game::FindPlayer(model.State(), player);
        return found ? game::CountHeldLetters(*found) : 0;
    };
    const int mine = countHeldLetters(model.MyPlayerId()), theirs = countHeldLetters(model.OpponentId());
    const int bag = model.State().remaining_letters_size(), unsolved = game::BoardGrid(model.State()).CountOpen();
    const Match& match = model.Match();
    const int bot = game::FindBotDifficulty(*GameState::Player, match);
    return {{fmt::format("{} My Tray: {}, Their Tray: {}, Bag: {}, Unsolved: {}{}, {}", match.TurnCount, mine, theirs,
                         bag, unsolved, bot > 0 ? ", Bot: " + ET::GetName(bot) : "",
                         unsolved == mine + theirs + bag ? "in sync" : "OUT OF SYNC!")}};
}

const DeveloperTools matchTools([](DeveloperTools& tools) {
    tools.Button("Win Match", [] { WrapErrors(EndMatch(true)); });
    tools.Button("Lose Match", [] { WrapErrors(EndMatch(false)); });
    tools.Button("New match, almost won", [] { StartAlmostFinishedMatch(true); });
    tools.Button("New match, almost lost", [] { StartAlmostFinishedMatch(false); });
    tools.Facts(&DescribeLetters);
});

} // namespace
} // namespace client
