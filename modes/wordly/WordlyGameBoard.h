#pragma once

#include "modes/wordly/WordlyGameBoardTile.h"
#include "platform/widgets/ScrollView.h"

namespace client {

/// Displays the rows of guesses and accepts typed letters. Does not evaluate guesses.
class WordlyGameBoard : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Creates empty rows, hidden until the intro animation.
    void Setup(int wordLen, int guesses);
    platform::Task<void> DoIntroAnimation();
    platform::Task<void> DoOutroAnimation();
    /// Adds a bought row. The other rows keep their size, and the board scrolls to the new one.
    void AddExtraGuess(bool animateIn);

    // --- The row in which the player types
    /// Does nothing while the board is animated.
    void SetLetter(const std::string& letter);
    void RemoveLetter();
    bool CanSubmitWord() const;
    /// Whether all letters of the row are locked, so that nothing is left to type.
    bool AreAllLettersLockedIn() const;
    std::string GetWord() const;
    /// Shows a letter that the player cannot change.
    void SetLetterLocked(int index, const std::string& letter, bool animate = false);

    /// Shows a guess in the current row. The next row becomes current unless the word was found.
    void SetWord(const std::string& word, const game::WordlyLetterStates& states);
    /// Reveals the typed guess tile by tile, and celebrates a found word.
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
    /// Returns the row to type in; null while the board is animated.
    Row* OpenRow() { return isMoving ? nullptr : CurrentRow(); }
    void LeaveRow(const game::WordlyLetterStates& states);
    void ShowCursor();

    platform::Ref<platform::ScrollView> gameBoardScrollRect;
    platform::Ref<platform::Node> tileContainer;
    platform::Ref<WordlyGameBoardTile> tileTemplate;
    platform::Ref<platform::Node> cursor; // frames the tile that the next letter goes to
    int wordLength = 0, defaultGuesses = 0;
    std::vector<Row> rows;
    int current = 0;
    bool isMoving = false;
};

} // namespace client
