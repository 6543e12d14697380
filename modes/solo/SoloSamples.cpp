#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "modes/solo/rules/SoloLetters.h"
#include "modes/solo/SoloModeManager.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

platform::Task<void> OpenBoard(std::string difficulty, int lettersInHundred) {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    const int day = game::LocalDayNumber(GameTime::Now());
    auto& solo = *GameState::Player->record.mutable_solo_game_state();
    auto& board = (*solo.mutable_day_states())[day] = *CreateSoloLevel(difficulty);
    board.set_day_index(day);
    board.set_num_fillable_cells(CountFillableCells(board));
    const game::SoloBoardId id{game::SoloBoard::Normal, day};
    for (int i = 0; i < board.cell_states_size() * lettersInHundred / 100; ++i)
        if (const auto& cell = game::CellAt(board, i); game::IsLetterCell(cell))
            co_await Enqueue(game::CreateSoloGameEnterLetterCommand(id, i, cell.correct_letter(), false));
    co_await BeginSoloGame(id, false);
}

const Samples samples("solo", {
                                  {"Board-easy", [] { return OpenBoard("Easy", 30); }},
                                  {"Board-hard", [] { return OpenBoard("Hard", 60); }},
                              });

} // namespace
} // namespace client
