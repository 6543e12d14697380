#pragma once

#include "levels/BoardGrid.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "ui/clues/ClueCell.h"

namespace client {

class QuibbletsPlaceableLetter;

/// One cell of the board: one or two clues, or a letter to be found. It only draws the cell, and has no access to the
/// match.
class QuibbletsGameTile : public platform::Component {
public:
    /// How a letter cell is drawn.
    enum class Look { Unsolved, Solved, Incorrect, Highlighted };

    void Init(game::Cell cell) { this->cell = cell; }
    game::Cell Cell() const { return cell; }
    /// Tile styles for the solved letters of each player; null for the default.
    void SetStyles(const game::AssetRef* mine, const game::AssetRef* opponents) {
        myStyle = mine;
        opponentStyle = opponents;
    }

    // --- These set the kind of the cell. By default the cell is blank.
    void SetAsOrigin();
    void SetAsSimpleHint(const game::QuibbletHint& hint, const std::string& locale);
    /// A cell with two clues: the upper one for the word on the right, the lower one for the word below.
    void SetAsSplitHint(const game::QuibbletHint& right, const game::QuibbletHint& down);
    void SetAnswerLetter(std::string letter);
    void SetTheme(const platform::Colour* colour);
    /// Shows this icon on the cell. Used for the cell in the corner of the board, to show the game mode or the theme.
    void SetThemeIcon(const std::string& path);

    const std::string& Letter() const { return letter; }
    bool IsLetterCell() const { return !letter.empty(); }
    /// Whether `other` is the correct letter for this cell. Ignores case.
    bool IsAnswer(std::string_view other) const { return game::IsSameLetter(letter, other); }

    // --- The letter
    void SetAsUnsolved() { Show(Look::Unsolved); }
    enum class Owner { Me, Opponent, Nobody };
    void SetAsSolved(Owner owner);
    void SetAsIncorrect(std::string_view incorrectLetter);
    void SetAsHighlighted(std::string_view suggestion);
    bool IsSolved() const { return look == Look::Solved; }
    /// Marks the cell as revealed by a power-up. `fullReveal` shows the letter as well.
    void Reveal(bool fullReveal);
    void HideReveal();
    bool IsRevealed() const { return isRevealed; }
    /// For developers: shows or hides the answer.
    void ToggleCheat(bool on);

    // --- Items on the cell, which are visible until the cell is solved.
    void AttachMultiplier(int amount);
    void AttachBonus(int amount);
    void AttachSeasonal(const game::AssetRef& icon);

    // --- The letter that the player has put on the cell in this turn.
    /// Only TurnLetters may call this.
    void SetAttachedLetter(QuibbletsPlaceableLetter* letter);
    QuibbletsPlaceableLetter* AttachedLetter() const { return attachedLetter.Get(); }
    /// Marks the cell as the drop target of the dragged letter, with a frame around the letter. `letterScale` is the
    /// scale of the letter.
    void ShowAsTarget(float letterScale);
    void EndAsTarget();
    /// Shows the clues in the cell. Null for a cell without clues.
    platform::Ref<ClueCell> Clues;
    /// Parent node of a letter that lies on the cell.
    platform::Ref<platform::Node> AttachmentContainer;

    /// Raises the cell above its neighbours during an animation. At rest, letter cells lie below clue cells, whose
    /// arrows extend into them.
    void Raise();
    void Lower();

    // --- Animations. `speed` is a factor; 1 is the normal speed.
    /// Plays the cell's part in a finished word: the letter hops, with a white flash.
    platform::Task<void> PlayWordComplete(float speed);
    /// Drops the opponent's letter onto the cell, which then stays highlighted.
    platform::Task<void> PlayAsOpponentMove(float speed);
    void ClearRecentHighlight();
    /// Makes the seasonal decoration hop and disappear, after the player has found the letter. Does nothing if the cell
    /// has no decoration.
    platform::Task<void> PlaySeasonalFound();

    /// Shows or hides a pulsing frame, for tutorials and hints.
    void ToggleFTUEHighlight(bool on);

    static void Describe(platform::Description& d);

private:
    void Show(Look newLook);
    void Refresh();

    game::Cell cell;
    std::string letter;
    Look look = Look::Unsolved;
    bool isRevealed = false, isFullyRevealed = false, isCheating = false, hasSeasonal = false,
         isSeasonalHopping = false;
    int multiplier = 0, bonus = 0;
    int raiseCount = 0; // number of running animations that have raised the cell
    platform::Ref<QuibbletsPlaceableLetter> attachedLetter;
    platform::Tween highlightPulse;

    platform::Ref<platform::Node> OriginState, UnsolvedState, SolvedState, MultiplierState, BonusState, RevealedState,
        FTUETileHighlight, TargetEdge;
    platform::Ref<platform::Text> LetterLabel, IncorrectLabel, HighlightedLabel, CheatLabel, MultiplierLabel,
        BonusLabel;
    platform::Ref<platform::Image> SolvedBackgroundImage, WordCompleteHighlight, ThemeBackground, OriginIcon, RecentBg,
        MultiplierGlow, BonusGlow, ItemHighlight, SeasonalState;
    platform::Sprite mySolved, opponentSolved, nobodysSolved;
    platform::Colour myLetter, opponentLetter; // must also differ in brightness, for colour-blind players
    platform::Colour myStyledLetter, myStyledEdge, opponentStyledLetter;
    const game::AssetRef *myStyle = nullptr, *opponentStyle = nullptr;
};

} // namespace client
