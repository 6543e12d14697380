#pragma once

#include "modes/wordly/WordlyGameBoardTile.h"
#include "platform/widgets/ScrollView.h"

namespace client {

/// Displays the rows of guesses and handles typed letters. WordlyManager evaluates the guesses.
class WordlyGameBoard : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Creates empty rows. They are invisible until DoIntroAnimation() is called.
    void Setup(int wordLen, int guesses);
    platform::Task<void> DoIntroAnimation();
    platform::Task<void> DoOutroAnimation();
    /// Adds a row for an extra guess. The tiles keep their size. With `animateIn`, the row fades in and the board
    /// scrolls to it.
    void AddExtraGuess(bool animateIn);

    // --- The row in which the player types
    /// Enters a letter into the next empty tile. Does nothing during an animation.
    void SetLetter(const std::string& letter);
    void RemoveLetter();
    bool CanSubmitWord() const;
    /// Whether all letters of the current row are fixed, so that the player has nothing to type.
    bool AreAllLettersLockedIn() const;
    std::string GetWord() const;
    /// Sets a letter of the current row and locks it, so that the player cannot change it.
    void SetLetterLocked(int index, const std::string& letter, bool animate = false);

    /// Shows an earlier guess in the current row, without animation. Then makes the next row the current one, unless
    /// the guess was correct.
    void SetWord(const std::string& word, const game::WordlyLetterStates& states);
    /// Turns over the tiles of the typed guess, one after another, to show the result of each letter. If the guess is
    /// correct, also plays a celebration.
    platform::Task<void> RevealWord(game::WordlyLetterStates states);
    void PlayInvalidWordAnimation();

private:
    using Row = std::vector<platform::Ref<WordlyGameBoardTile>>;

    void AddRow();
    void LayOutTiles();
    void OnResized() override { LayOutTiles(); }
    void ScrollToBottom(platform::Seconds duration);
    platform::Task<void> Fade(bool fadeIn);
    Row* CurrentRow() { return currentRowIndex < int(rows.size()) ? &rows[currentRowIndex] : nullptr; }
    const Row* CurrentRow() const { return currentRowIndex < int(rows.size()) ? &rows[currentRowIndex] : nullptr; }
    /// Returns the row in which the player types; null during an animation, or if no row is left.
    Row* EditableRow() { return isAnimating ? nullptr : CurrentRow(); }
    void FinishRow(const game::WordlyLetterStates& states);
    void ShowCursor();

    platform::Ref<platform::ScrollView> gameBoardScrollRect;
    platform::Ref<platform::Node> tileContainer;
    platform::Ref<WordlyGameBoardTile> tileTemplate;
    platform::Ref<platform::Node> cursor; // a frame around the tile that gets the next letter
    int wordLength = 0, defaultGuesses = 0;
    std::vector<Row> rows;
    int currentRowIndex = 0;
    bool isAnimating = false;
};

} // namespace client
