#include "modes/wordly/WordlyGameBoard.h"

#include "app/SoundManager.h"
#include "platform/motion/Move.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using game::WordlyLetterState;
using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

namespace {
constexpr float largestTile = 190, spacing = 14;
constexpr auto halfFlip = Seconds(.12), betweenFlips = Seconds(.2);

const char* SoundOf(WordlyLetterState state) {
    switch (state) {
    case WordlyLetterState::Correct: return "LetterScoreCorrect";
    case WordlyLetterState::InWord: return "WordOfTheDayLetterCorrect";
    default: return "LetterSnap";
    }
}
} // namespace

void WordlyGameBoard::Describe(platform::Description& d) {
    d.Bind<&WordlyGameBoard::tileTemplate, &WordlyGameBoard::cursor>();
}

void WordlyGameBoard::Setup(int wordLen, int guesses) {
    for (const auto& row : rows)
        for (const auto& tile : row) platform::Destroy(tile.look->node);
    rows.clear();
    current = 0;
    isMoving = false;
    wordLength = wordLen;
    for (int i = 0; i < guesses; ++i) AddExtraGuess();
}

void WordlyGameBoard::AddExtraGuess() {
    auto& row = rows.emplace_back();
    for (int i = 0; i < wordLength; ++i) {
        auto& tile = platform::Copy(*tileTemplate->node, node.Get());
        tile.SetActive(true);
        row.push_back({*tile.Get<LetterLook>()});
    }
    PlaceTiles();
}

void WordlyGameBoard::PlaceTiles() {
    if (rows.empty() || wordLength == 0) return;
    const auto space = node->Size();
    const float side = std::min({(space.x + spacing) / float(wordLength) - spacing,
                                 (space.y + spacing) / float(rows.size()) - spacing, largestTile});
    const float step = side + spacing;
    for (int row = 0; row < int(rows.size()); ++row)
        for (int col = 0; col < wordLength; ++col) {
            auto& tile = *rows[row][col].look->node;
            // Tiles are drawn for one size and scaled as a whole, letters included.
            tile.SetScale(side / tile.Size().x);
            tile.SetAnchoredPosition(
                {(float(col) - float(wordLength - 1) / 2) * step, (float(rows.size() - 1) / 2 - float(row)) * step});
        }
    ShowCursor();
}

void WordlyGameBoard::ShowCursor() {
    const Row* row = isMoving ? nullptr : CurrentRow();
    const auto next = row ? std::ranges::find_if(*row, &Tile::IsFree) : Row::const_iterator();
    SafeSetActive(cursor, row && next != row->end());
    if (!row || next == row->end()) return;
    cursor->SetScale(next->look->node->Scale());
    cursor->SetAnchoredPosition(next->look->node->AnchoredPosition());
    cursor->SetAsLastSibling();
}

void WordlyGameBoard::SetLetter(const std::string& letter) {
    Row* row = isMoving ? nullptr : CurrentRow();
    if (!row) return;
    const auto tile = std::ranges::find_if(*row, &Tile::IsFree);
    if (tile == row->end()) return;
    tile->look->SetLetter(letter);
    ShowCursor();
}

void WordlyGameBoard::RemoveLetter() {
    Row* row = isMoving ? nullptr : CurrentRow();
    if (!row) return;
    for (auto& tile : std::views::reverse(*row))
        if (!tile.lockedIn && !tile.look->Letter().empty()) {
            tile.look->SetLetter("");
            break;
        }
    ShowCursor();
}

bool WordlyGameBoard::CanSubmitWord() const {
    const Row* row = isMoving ? nullptr : CurrentRow();
    return row && std::ranges::none_of(*row, [](const Tile& tile) { return tile.look->Letter().empty(); });
}

bool WordlyGameBoard::IsRowGiven() const {
    const Row* row = CurrentRow();
    return row && std::ranges::all_of(*row, &Tile::lockedIn);
}

std::string WordlyGameBoard::GetWord() const {
    std::string word;
    if (const Row* row = CurrentRow())
        for (const auto& tile : *row) word += tile.look->Letter();
    return word;
}

void WordlyGameBoard::SetLetterLocked(int index, const std::string& letter) {
    Row* row = CurrentRow();
    if (!row || index < 0 || index >= int(row->size())) return;
    Tile& tile = (*row)[index];
    tile.lockedIn = true;
    tile.look->SetLetter(letter);
    tile.look->SetLetterState(WordlyLetterState::Correct);
    ShowCursor();
}

void WordlyGameBoard::SetWord(const std::string& word, const game::WordlyLetterStates& states) {
    Row* row = CurrentRow();
    if (!row) return;
    for (size_t i = 0; i < std::min({row->size(), word.size(), states.size()}); ++i) {
        (*row)[i].look->SetLetter(word.substr(i, 1));
        (*row)[i].look->SetLetterState(states[i]);
    }
    ++current;
    ShowCursor();
}

Task<void> WordlyGameBoard::RevealWord(std::string word, game::WordlyLetterStates states, bool isCorrect) {
    const int shown = current;
    isMoving = true;
    ShowCursor();
    for (size_t i = 0; i < rows.at(shown).size(); ++i) {
        auto& tile = *rows[shown][i].look;
        const auto scale = tile.node->Scale();
        const auto state = states.at(i);
        platform::ScaleTo(*tile.node, {0, scale.y, scale.z}, {halfFlip}).OnComplete([&tile, scale, state] {
            tile.SetLetterState(state);
            PlayClip(SoundOf(state));
            platform::ScaleTo(*tile.node, scale, {halfFlip});
        });
        co_await platform::Wait(200ms);
    }
    co_await platform::Wait(150ms);
    if (isCorrect)
        for (const auto& tile : rows[shown]) {
            platform::PunchPosition(*tile.look->node, {0, 40}, Seconds(.5), {2, .4f});
            co_await platform::Wait(80ms);
        }
    ++current;
    isMoving = false;
    ShowCursor();
}

void WordlyGameBoard::PlayInvalidWordAnimation() {
    if (const Row* row = CurrentRow())
        for (const auto& tile : *row) platform::PunchPosition(*tile.look->node, {24, 0}, Seconds(.4), {6, 1});
}

} // namespace client
