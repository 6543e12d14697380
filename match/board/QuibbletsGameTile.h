#pragma once

#include "levels/BoardGrid.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "ui/clues/ClueCell.h"

namespace client {

class QuibbletsPlaceableLetter;

/// One cell of the board: a clue, two of them, or a letter that waits to be found. It shows what it is told, and knows
/// nothing of the match.
class QuibbletsGameTile : public platform::Component {
public:
    /// What a cell with a letter shows of it.
    enum class Look { Unsolved, Solved, Incorrect, Highlighted };

    void Init(game::Cell cell) { this->cell = cell; }
    game::Cell Cell() const { return cell; }
    /// What solved letters of each side look like; null for the game's own.
    void SetStyles(const game::AssetRef* mine, const game::AssetRef* opponents) {
        myStyle = mine;
        opponentStyle = opponents;
    }

    // --- What kind of cell it is: blank until told.
    void SetAsOrigin();
    void SetAsSimpleHint(const game::QuibbletHint& hint, const std::string& locale);
    /// The upper clue is that of the word to the right, the lower one's word runs down.
    void SetAsSplitHint(const game::QuibbletHint& right, const game::QuibbletHint& down);
    void SetAnswerLetter(std::string letter);
    void SetTheme(const platform::Colour* colour);
    /// The corner of a board with a theme shows it.
    void SetThemeIcon(const std::string& path);

    const std::string& Letter() const { return letter; }
    bool IsLetterCell() const { return !letter.empty(); }
    /// Whether a letter belongs here, whatever its case.
    bool IsAnswer(std::string_view other) const { return game::IsSameLetter(letter, other); }

    // --- The letter
    void SetAsUnsolved() { Show(Look::Unsolved); }
    enum class Owner { Me, Opponent, Nobody };
    void SetAsSolved(Owner owner);
    void SetAsIncorrect(std::string_view incorrectLetter);
    void SetAsHighlighted(std::string_view suggestion);
    bool IsSolved() const { return look == Look::Solved; }
    /// A power-up marks the cell as worth a letter, or tells the letter itself.
    void Reveal(bool fullReveal);
    void HideReveal();
    bool IsRevealed() const { return isRevealed; }
    /// For developers: shows the answer.
    void ToggleCheat(bool on);

    // --- Its items, which show until the cell is solved.
    void AttachMultiplier(int amount);
    void AttachBonus(int amount);
    void AttachSeasonal(const game::AssetRef& icon);

    // --- The player's letter that lies on it
    /// Called by TurnLetters alone.
    void SetAttachedLetter(QuibbletsPlaceableLetter* letter);
    QuibbletsPlaceableLetter* AttachedLetter() const { return attachedLetter.Get(); }
    /// A letter in the hand would fall onto it; the edge shows around a letter of that scale.
    void ShowAsTarget(float letterScale);
    void EndAsTarget();
    /// None in most cells.
    platform::Ref<ClueCell> Clues;
    /// Where letters lie that are put on the cell.
    platform::Ref<platform::Node> AttachmentContainer;

    /// Above its neighbours while something of it moves; at rest letters lie below them, as the arrows of clues reach
    /// into them.
    void Raise();
    void Lower();

    // --- Moments. Each ends with its movement; the speed multiplies.
    /// For a word that was found: its letters hop under a white gleam, and keep their colour.
    platform::Task<void> PlayWordComplete(float speed);
    /// The opponent's letter drops onto the cell, and stays lit.
    platform::Task<void> PlayAsOpponentMove(float speed);
    void ClearRecentHighlight();
    /// The season's decoration hops when the player has found its letter, and is gone. Nothing on other cells.
    platform::Task<void> PlaySeasonalFound();

    /// A frame that pulses, for lessons and hints.
    void ToggleFTUEHighlight(bool on);

    static void Describe(platform::Description& d);

private:
    void Show(Look next);
    void Refresh();

    game::Cell cell;
    std::string letter;
    Look look = Look::Unsolved;
    bool isRevealed = false, isFullyRevealed = false, isCheating = false, hasSeasonal = false,
         isSeasonalHopping = false;
    int multiplier = 0, bonus = 0;
    int movements = 0; // that have raised it
    platform::Ref<QuibbletsPlaceableLetter> attachedLetter;
    platform::Tween highlightPulse;

    platform::Ref<platform::Node> OriginState, UnsolvedState, SolvedState, MultiplierState, BonusState, RevealedState,
        FTUETileHighlight, TargetEdge;
    platform::Ref<platform::Text> LetterLabel, IncorrectLabel, HighlightedLabel, CheatLabel, MultiplierLabel,
        BonusLabel;
    platform::Ref<platform::Image> SolvedBackgroundImage, WordCompleteHighlight, ThemeBackground, OriginIcon, RecentBg,
        MultiplierGlow, BonusGlow, ItemHighlight, SeasonalState;
    platform::Sprite mySolved, opponentSolved, nobodysSolved;
    platform::Colour myLetter, opponentLetter; // they differ in grey too
    platform::Colour myStyledLetter, myStyledEdge, opponentStyledLetter;
    const game::AssetRef *myStyle = nullptr, *opponentStyle = nullptr;
};

} // namespace client
