#pragma once

#include "modes/wordly/WordlyGameBoardTile.h"
#include "platform/widgets/ScrollView.h"

namespace client {

/// The rows of guesses. It knows no rules: it is told what to show, and tells what was typed.
class WordlyGameBoard : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Empty rows, not to be seen before the intro.
    void Setup(int wordLen, int guesses);
    platform::Task<void> DoIntroAnimation();
    platform::Task<void> DoOutroAnimation();
    /// A bought row. The others keep their size; the newest stays in sight.
    void AddExtraGuess(bool animateIn);

    // --- The row in which the player types
    /// Typing does nothing while the board moves.
    void SetLetter(const std::string& letter);
    void RemoveLetter();
    bool CanSubmitWord() const;
    /// Every letter was shown to the player: there is nothing left to type.
    bool AreAllLettersLockedIn() const;
    std::string GetWord() const;
    /// Shows a letter in its place, where nobody can type over it.
    void SetLetterLocked(int index, const std::string& letter, bool animate = false);

    /// Shows a guess in that row. Play goes on in the next one, unless the word was found.
    void SetWord(const std::string& word, const game::WordlyLetterStates& states);
    /// Shows the typed guess, one tile after the other; a found word jumps for joy.
    platform::Task<void> RevealWord(game::WordlyLetterStates states);
    void PlayInvalidWordAnimation();

private:
    using Row = std::vector<platform::Ref<WordlyGameBoardTile>>;

    void AddRow();
    void PlaceTiles();
    void OnResized() override { PlaceTiles(); }
    void ScrollToBottom(platform::Seconds duration);
    platform::Task<void> Fade(bool fadeIn);
    Row* CurrentRow() { return current < int(rows.size()) ? &rows[current] : nullptr; }
    const Row* CurrentRow() const { return current < int(rows.size()) ? &rows[current] : nullptr; }
    /// Where the player may type now; none while the board moves.
    Row* OpenRow() { return isMoving ? nullptr : CurrentRow(); }
    void LeaveRow(const game::WordlyLetterStates& states);
    void ShowCursor();

    platform::Ref<platform::ScrollView> gameBoardScrollRect;
    platform::Ref<platform::Node> tileContainer;
    platform::Ref<WordlyGameBoardTile> tileTemplate;
    platform::Ref<platform::Node> cursor; // frames the tile that the next letter goes to
    int wordLength = 0, usualGuesses = 0;
    std::vector<Row> rows;
    int current = 0;
    bool isMoving = false;
};

} // namespace client
