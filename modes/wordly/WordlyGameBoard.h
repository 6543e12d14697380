#pragma once

#include "platform/core/Task.h"
#include "ui/keyboard/LetterLook.h"

namespace client {

/// The rows of guesses. It knows no rules: it is told what to show, and tells what was typed.
class WordlyGameBoard : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Setup(int wordLen, int guesses);
    void AddExtraGuess();

    // --- The row in which the player types
    /// Both do nothing while the board moves.
    void SetLetter(const std::string& letter);
    void RemoveLetter();
    bool CanSubmitWord() const;
    /// Every letter was shown to the player: there is nothing left to type.
    bool IsRowGiven() const;
    std::string GetWord() const;
    /// Shows a letter in its place, where nobody can type over it.
    void SetLetterLocked(int index, const std::string& letter);

    /// Shows a guess in that row. Play goes on in the next one.
    void SetWord(const std::string& word, const game::WordlyLetterStates& states);
    /// The same, one tile after the other; a found word jumps for joy.
    platform::Task<void> RevealWord(std::string word, game::WordlyLetterStates states, bool isCorrect);
    void PlayInvalidWordAnimation();

private:
    struct Tile {
        platform::Ref<LetterLook> look;
        bool lockedIn = false;
        bool IsFree() const { return !lockedIn && look->Letter().empty(); }
    };
    using Row = std::vector<Tile>;

    void PlaceTiles();
    void OnResized() override { PlaceTiles(); }
    Row* CurrentRow() { return current < int(rows.size()) ? &rows[current] : nullptr; }
    const Row* CurrentRow() const { return current < int(rows.size()) ? &rows[current] : nullptr; }
    void ShowCursor();

    platform::Ref<LetterLook> tileTemplate;
    platform::Ref<platform::Node> cursor; // frames the tile that the next letter goes to
    int wordLength = 0;
    std::vector<Row> rows;
    int current = 0;
    bool isMoving = false;
};

} // namespace client
