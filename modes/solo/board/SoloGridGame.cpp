#include "modes/solo/board/SoloGridGame.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "modes/solo/board/SoloGridGameCell.h"
#include "modes/solo/rules/SoloLetters.h"
#include "platform/motion/Move.h"
#include "platform/scene/Assets.h"
#include "state/ISimulationManager.h"
#include "ui/UIManager.h"
#include "ui/UIUtils.h"

namespace client {

using platform::Ref;
using platform::Seconds;
using platform::Task;
using platform::Vec2;
using std::chrono::milliseconds;
using namespace std::chrono_literals;

namespace {

constexpr float cellSize = 138; // size of a cell in its layout file, before scaling
constexpr float maxCellSpacing = 190, cellGap = 6;

} // namespace

void SoloGridGame::Describe(platform::Description& d) {
    d.Bind<&SoloGridGame::GridParent, &SoloGridGame::CellAnimationParent>();
}

const game::SoloBoard& SoloGridGame::Board() const {
    const auto* found = GameState::Player ? game::FindSoloBoardToShow(*GameState::Player, boardId) : nullptr;
    return found ? *found : game::SoloBoard::default_instance();
}

SoloGridGameCell* SoloGridGame::CellWidget(int index) const {
    return index >= 0 && index < int(gridCells.size()) ? gridCells[index].Get() : nullptr;
}
const platform::Node* SoloGridGame::CursorNode() const {
    const auto* cell = hasSelection ? CellWidget(cursor.Cell()) : nullptr;
    return cell ? cell->node.Get() : nullptr;
}

// --- The cells

void SoloGridGame::Init(game::SoloBoardId id, Callbacks newCallbacks) {
    platform::Object* const taskOwners[] = {this};
    CancelTasks(taskOwners); // cancels animations of the previous board
    DestroyImmediateAllChildren(CellAnimationParent);
    boardId = id;
    callbacks = std::move(newCallbacks);
    hasSelection = false;
    MakeCells();
}

void SoloGridGame::MakeCells() {
    const auto& board = Board();
    const int count = board.cell_states_size();
    while (int(gridCells.size()) < count)
        gridCells.emplace_back(
            platform::Assets::Get().Create("UI/Solo/GridCell", GridParent.Get())->Get<SoloGridGameCell>());
    for (int i = 0; i < int(gridCells.size()); ++i) {
        const bool isUsed =
            i < count && (game::CellAt(board, i).is_hint_cell() || game::IsLetterCell(game::CellAt(board, i)));
        gridCells[i]->node->SetActive(isUsed);
        if (!isUsed) continue;
        gridCells[i]->node->SetName(fmt::format("Cell_{}", i));
        gridCells[i]->Init(board, i, [this](int index) { OnCellTapped(index); });
        // Draws clue cells above letter cells, since a clue's arrow extends into the next cell.
        game::CellAt(board, i).is_hint_cell() ? gridCells[i]->node->SetAsLastSibling()
                                              : gridCells[i]->node->SetAsFirstSibling();
    }
    FitBoard();
}

void SoloGridGame::OnFrame() {
    if (cellSpacing > 0 && node->Size() != availableSize) FitBoard(); // adapts the board when the window is resized
}

void SoloGridGame::FitBoard() {
    const auto& board = Board();
    if (board.cols() == 0) return;
    availableSize = node->Size();
    cellSpacing =
        std::min({availableSize.x / float(board.cols()), availableSize.y / float(board.rows()), maxCellSpacing});
    const Vec2 size{cellSpacing * float(board.cols()), cellSpacing * float(board.rows())};
    GridParent->SetSize(size);
    for (int i = 0; i < board.cell_states_size(); ++i) {
        const float row = float(i / board.cols()), col = float(i % board.cols());
        gridCells[i]->node->SetScale((cellSpacing - cellGap) / cellSize);
        gridCells[i]->node->SetAnchoredPosition(
            {(col + .5f) * cellSpacing - size.x / 2, size.y / 2 - (row + .5f) * cellSpacing});
    }
}

void SoloGridGame::RenderAll() {
    for (int i = 0; i < Board().cell_states_size(); ++i) gridCells[i]->Render(Board());
}

// --- The selection

void SoloGridGame::SelectInitialClue() {
    MoveCursor([](auto& c, auto& b) { c.SelectInitialClue(b); });
}

void SoloGridGame::MoveCursor(const std::function<void(SoloCursor&, const game::SoloBoard&)>& move) {
    const auto& board = Board();
    if (board.hints().empty()) return;
    ShowSelection(false);
    move(cursor, board);
    hasSelection = true;
    ShowSelection(true);
    if (callbacks.onClueSelected) callbacks.onClueSelected(board.hints(cursor.Hint()));
}

void SoloGridGame::ShowSelection(bool on) {
    using enum SoloGridGameCell::Selection;
    if (!hasSelection) return;
    for (const int cell : CellsOf(Board(), Board().hints(cursor.Hint())))
        if (auto* widget = CellWidget(cell))
            widget->SetSelection(!on ? None : cell == cursor.Cell() ? Select : Highlight);
}

void SoloGridGame::OnCellTapped(int index) {
    if (ServiceLocator::UI->IsDialogOpen() || !hasSelection) return;
    MoveCursor([index](auto& c, auto& b) { c.TapCell(b, index); });
}

// --- Letters

void SoloGridGame::OnLetterPressed(const std::string& letter) {
    if (!hasSelection || Board().is_complete() || ServiceLocator::UI->IsDialogOpen()) return;
    PlayClip("KeyPress");
    WrapErrors(ProcessInput(letter, cursor.Cell()));
    MoveCursor([](auto& c, auto& b) { c.MoveToNextCell(b); });
}

void SoloGridGame::OnDeletePressed() {
    if (!hasSelection || Board().is_complete()) return;
    PlayClip("KeyPress");
    std::optional<int> clearedCell;
    MoveCursor([&](auto& c, auto& b) { clearedCell = c.MoveBackToClear(b); });
    if (clearedCell) WrapErrors(ProcessInput("", *clearedCell));
}

Task<void> SoloGridGame::ProcessInput(std::string input, int cell) {
    const auto pendingResult = Enqueue(game::CreateSoloGameEnterLetterCommand(boardId, cell, input, false));
    // Enqueue() has already changed the board, so the cell can be redrawn at once.
    if (auto* widget = CellWidget(cell)) {
        widget->Render(Board());
        if (!input.empty()) widget->PlayEnterLetterTween();
    }
    const auto result = (co_await pendingResult).solo_game_enter_letter_result();
    if (result.game_complete()) {
        WrapErrors(WhenSaved()); // saves at once, since letters are otherwise saved with a delay
        ReportSolved();
    }
    if (callbacks.onEdited) callbacks.onEdited();
    const auto& bonusCells = result.hint_solved_feedback_revealed_cell_ids();
    CelebrateWords(result.hint_solved_ids());
    if (!bonusCells.empty()) {
        PlayClip("LetterReveal");
        // Each bonus letter flies from a cell of the solved word, beginning with the last cell. If there are more
        // letters than cells, the starting point moves back and forth along the word.
        const auto word = CellsOf(Board(), Board().hints(result.hint_solved_feedback_hint_id()));
        std::vector<Ref<platform::Node>> from;
        const int cycleLength = std::max(1, 2 * (int(word.size()) - 1));
        for (int i = 0; i < bonusCells.size(); ++i)
            from.emplace_back(CellWidget(word[std::abs(int(word.size()) - 1 - i % cycleLength)])->node);
        co_await FlyLetters({bonusCells.begin(), bonusCells.end()}, std::move(from), 500ms);
    }
    if (result.game_complete() && callbacks.onGameOver) callbacks.onGameOver();
}

void SoloGridGame::CelebrateWords(const google::protobuf::RepeatedField<int>& hints) {
    for (const int hint : hints) {
        const auto cells = CellsOf(Board(), Board().hints(hint));
        for (size_t i = 0; i < cells.size(); ++i)
            if (auto* widget = CellWidget(cells[i]))
                WrapErrors(widget->PlayHintSolvedFeedback(int(i), int(cells.size())));
    }
}

Task<void> SoloGridGame::FlyLetters(std::vector<int> cells, std::vector<Ref<platform::Node>> from,
                                    milliseconds firstDelay) {
    std::vector<Task<void>> flights;
    for (size_t i = 0; i < cells.size() && i < from.size(); ++i)
        flights.push_back(FlyLetter(cells[i], from[i], firstDelay + 200ms * int(i)));
    co_await platform::AllOf(std::move(flights));
}

Task<void> SoloGridGame::FlyLetter(int cell, Ref<platform::Node> from, milliseconds delay) {
    constexpr float unitsPerSecond = 7.5; // speed of the letter, in world units
    auto* target = CellWidget(cell);
    if (!target || !from) co_return;
    const Ref<platform::Node> letter =
        platform::Assets::Get().Create("UI/Solo/FlyingLetter", CellAnimationParent.Get());
    letter->Find("caption")->Get<platform::Text>()->SetText(game::CellAt(Board(), cell).correct_letter());
    letter->SetWorldPosition(from->WorldPosition());
    letter->SetScale(.0001f);
    co_await platform::Wait(delay);
    const auto destination = target->node->WorldPosition();
    const Seconds duration(std::max(.25f, (destination - letter->WorldPosition()).Length() / unitsPerSecond));
    platform::ScaleTo(*letter, (cellSpacing - cellGap) / cellSize, {duration / 2, platform::Ease::InOutQuad});
    co_await platform::MoveInWorldTo(*letter, destination, {duration, platform::Ease::InOutQuad});
    target->Render(Board());
    target->PlayEnterLetterTween();
    platform::Destroy(letter);
}

Task<void> SoloGridGame::ShowRevealedLetters(std::vector<int> cells) {
    const milliseconds lastDelay = 200ms * std::max(0, int(cells.size()) - 1);
    std::vector<Task<void>> animations;
    for (size_t i = 0; i < cells.size(); ++i)
        if (auto* widget = CellWidget(cells[i])) {
            widget->Render(Board());
            animations.push_back(widget->PlayCellRevealedFeedback(200ms * int(i), lastDelay));
        }
    co_await platform::AllOf(std::move(animations));
}

} // namespace client
