#include "modes/wordly/WordlyGameBoard.h"

#include "platform/motion/Move.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using game::WordlyLetterState;
using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

namespace {
constexpr float maxTileSize = 206, tileGap = 14;
constexpr auto betweenFlips = 200ms, betweenJumps = 80ms, fadeDuration = 200ms, betweenRows = 50ms,
               betweenColumns = 20ms;

bool IsWordFound(const game::WordlyLetterStates& states) {
    return std::ranges::all_of(states, [](auto state) { return state == WordlyLetterState::Correct; });
}
} // namespace

void WordlyGameBoard::Describe(platform::Description& d) {
    d.Bind<&WordlyGameBoard::gameBoardScrollRect, &WordlyGameBoard::tileContainer, &WordlyGameBoard::tileTemplate,
           &WordlyGameBoard::cursor>();
}

void WordlyGameBoard::Setup(int wordLen, int guesses) {
    for (const auto& row : rows)
        for (const auto& tile : row) platform::Destroy(tile->node);
    rows.clear();
    currentRowIndex = 0;
    isAnimating = false;
    wordLength = wordLen;
    defaultGuesses = guesses;
    for (int i = 0; i < guesses; ++i) AddRow();
    LayOutTiles();
}

void WordlyGameBoard::AddRow() {
    auto& row = rows.emplace_back();
    for (int i = 0; i < wordLength; ++i) {
        auto& copy = platform::Copy(*tileTemplate->node, tileContainer.Get());
        copy.SetActive(true);
        row.push_back(*copy.Get<WordlyGameBoardTile>());
        row.back()->SetHidden();
    }
}

void WordlyGameBoard::AddExtraGuess(bool animateIn) {
    AddRow();
    LayOutTiles();
    if (!animateIn) return;
    for (int i = 0; i < wordLength; ++i) rows.back()[i]->Fade(true, fadeDuration, i * betweenColumns);
    ScrollToBottom(Seconds(.35));
}

/// Chooses the size of the tiles so that the default number of rows fits. If there are more rows, the board scrolls.
void WordlyGameBoard::LayOutTiles() {
    if (rows.empty() || wordLength == 0) return;
    const auto space = node->Size();
    const float tileSize = std::min({(space.x + tileGap) / float(wordLength) - tileGap,
                                     (space.y + tileGap) / float(defaultGuesses) - tileGap, maxTileSize});
    const float tileSizeWithGap = tileSize + tileGap;
    const auto height = [&](int count) { return float(count) * tileSizeWithGap - tileGap; };
    gameBoardScrollRect->node->SetSize({space.x, height(defaultGuesses)});
    tileContainer->SetSize({space.x, height(int(rows.size()))});
    const bool isScrolled = int(rows.size()) > defaultGuesses;
    gameBoardScrollRect->vertical = isScrolled;
    // Clipping is needed only if the board scrolls.
    gameBoardScrollRect->node->GetOrAdd<platform::ClipArea>().SetEnabled(isScrolled);
    for (int row = 0; row < int(rows.size()); ++row)
        for (int col = 0; col < wordLength; ++col) {
            auto& tile = *rows[row][col]->node;
            // The layout of a tile has a fixed size, so this scales the whole tile, including its letter.
            tile.SetScale(tileSize / tile.Size().x);
            tile.SetAnchoredPosition({(float(col) - float(wordLength - 1) / 2) * tileSizeWithGap,
                                      (float(rows.size() - 1) / 2 - float(row)) * tileSizeWithGap});
        }
    ScrollToBottom(Seconds(0));
    ShowCursor();
}

void WordlyGameBoard::ScrollToBottom(Seconds duration) {
    const float bottom = tileContainer->Size().y - gameBoardScrollRect->node->Size().y;
    gameBoardScrollRect->StopMovement();
    platform::StopTweens(*tileContainer);
    platform::MoveYTo(*tileContainer, std::max(bottom, 0.f), {duration, platform::Ease::OutCubic});
}

Task<void> WordlyGameBoard::DoIntroAnimation() { return Fade(true); }
Task<void> WordlyGameBoard::DoOutroAnimation() { return Fade(false); }

Task<void> WordlyGameBoard::Fade(bool fadeIn) {
    isAnimating = true;
    ShowCursor();
    // Fades the rows one after the other, beginning with the first visible row. Rows above it are scrolled out of
    // sight, and fade together with it.
    const int firstVisibleRow = int(rows.size()) - defaultGuesses;
    for (int row = 0; row < int(rows.size()); ++row)
        for (int col = 0; col < wordLength; ++col)
            rows[row][col]->Fade(fadeIn, fadeDuration,
                                 std::max(row - firstVisibleRow, 0) * betweenRows + col * betweenColumns);
    co_await platform::Wait(fadeDuration + (defaultGuesses - 1) * betweenRows + (wordLength - 1) * betweenColumns);
    isAnimating = !fadeIn;
    ShowCursor();
}

void WordlyGameBoard::ShowCursor() {
    const Row* row = EditableRow();
    const auto next = row ? std::ranges::find_if(*row, &WordlyGameBoardTile::IsFree) : Row::const_iterator();
    SafeSetActive(cursor, row && next != row->end());
    if (!row || next == row->end()) return;
    cursor->SetScale((*next)->node->Scale());
    cursor->SetAnchoredPosition((*next)->node->AnchoredPosition());
    cursor->SetAsLastSibling();
}

void WordlyGameBoard::SetLetter(const std::string& letter) {
    Row* row = EditableRow();
    if (!row) return;
    const auto tile = std::ranges::find_if(*row, &WordlyGameBoardTile::IsFree);
    if (tile == row->end()) return;
    ScrollToBottom(Seconds(.2));
    (*tile)->SetLetter(letter);
    (*tile)->PlayLetterSetAnim();
    ShowCursor();
}

void WordlyGameBoard::RemoveLetter() {
    Row* row = EditableRow();
    if (!row) return;
    ScrollToBottom(Seconds(.2));
    for (auto& tile : std::views::reverse(*row))
        if (!tile->isLockedIn && !tile->Letter().empty()) {
            tile->SetLetter("");
            break;
        }
    ShowCursor();
}

bool WordlyGameBoard::CanSubmitWord() const {
    const Row* row = isAnimating ? nullptr : CurrentRow();
    return row && std::ranges::none_of(*row, [](const auto& tile) { return tile->Letter().empty(); });
}

bool WordlyGameBoard::AreAllLettersLockedIn() const {
    const Row* row = CurrentRow();
    return row && std::ranges::all_of(*row, [](const auto& tile) { return tile->isLockedIn; });
}

std::string WordlyGameBoard::GetWord() const {
    std::string word;
    if (const Row* row = CurrentRow())
        for (const auto& tile : *row) word += tile->Letter();
    return word;
}

void WordlyGameBoard::SetLetterLocked(int index, const std::string& letter, bool animate) {
    Row* row = CurrentRow();
    if (!row || index < 0 || index >= int(row->size())) return;
    auto& tile = *(*row)[index];
    if (std::exchange(tile.isLockedIn, true)) return;
    tile.SetLetter(letter);
    if (animate)
        WrapErrors(tile.PlayLetterRevealAnim(0ms, WordlyLetterState::Correct));
    else
        tile.SetLetterState(WordlyLetterState::Correct);
    ShowCursor();
}

void WordlyGameBoard::SetWord(const std::string& word, const game::WordlyLetterStates& states) {
    Row* row = CurrentRow();
    if (!row) return;
    for (size_t i = 0; i < std::min({row->size(), word.size(), states.size()}); ++i) {
        (*row)[i]->SetLetter(word.substr(i, 1));
        (*row)[i]->SetLetterState(states[i]);
    }
    FinishRow(states);
}

void WordlyGameBoard::FinishRow(const game::WordlyLetterStates& states) {
    currentRowIndex = IsWordFound(states) ? int(rows.size()) : currentRowIndex + 1;
    ShowCursor();
}

Task<void> WordlyGameBoard::RevealWord(game::WordlyLetterStates states) {
    const Row row = rows.at(currentRowIndex);
    isAnimating = true;
    ShowCursor();
    std::vector<Task<void>> animations;
    for (size_t i = 0; i < row.size(); ++i)
        if (!row[i]->isLockedIn)
            animations.push_back(row[i]->PlayLetterRevealAnim(int(animations.size()) * betweenFlips, states.at(i)));
    for (const auto& move : animations) co_await move;
    animations.clear();
    if (IsWordFound(states))
        for (size_t i = 0; i < row.size(); ++i)
            animations.push_back(row[i]->PlayWordCorrectAnim(int(i) * betweenJumps));
    for (const auto& move : animations) co_await move;
    isAnimating = false;
    FinishRow(states);
}

void WordlyGameBoard::PlayInvalidWordAnimation() {
    if (const Row* row = CurrentRow())
        for (const auto& tile : *row) tile->PlayInvalidAnim();
}

} // namespace client
