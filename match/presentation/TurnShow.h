#pragma once

#include "match/rules/TurnScoring.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

class QuibbletsGameTile;
class QuibbletsPlaceableLetter;

/// Shows what a finished turn has brought. Changes nothing of the match; a tap hurries it on.
class TurnShow : public BoardPart {
public:
    struct Returned {
        platform::Ref<QuibbletsPlaceableLetter> letter;
        int slot;
    };
    /// The player's own turn: wrong letters go home, right ones, words and bonuses count up.
    platform::Task<void> DisplayPlayerTurnSequence(game::ScoredTurn scored,
                                                   std::vector<platform::Ref<QuibbletsPlaceableLetter>> right,
                                                   std::vector<Returned> wrong);
    /// Letter by letter, then the points.
    platform::Task<void> DisplayOpponentTurnSequence(game::QuibbletTurn turn);
    platform::Task<void> DoBotTurnIntroSequence();
    /// Right letters become part of the board, one after the other.
    platform::Task<void> ShowLetters(std::vector<platform::Ref<QuibbletsPlaceableLetter>> right, bool lettersScore);
    /// Wrong ones go home.
    platform::Task<void> ReturnLetters(std::vector<Returned> wrong);
    /// Over the line between the board and the tray.
    platform::Task<void> Announce(std::string text, int milliseconds);

    void Reset();
    void ClearRecentHighlights();

    /// The device remembers whether the player wants all turns shown fast.
    void OnFastForwardClicked() { KeepFastForward(true); }
    void OnFastForwardClickedOff() { KeepFastForward(false); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    platform::Task<void> ShowWord(std::int64_t player, game::QuibbletTurnModifierWordCompleted word);
    /// What a word brings appears over its clue, where no letters lie.
    void FloatPoints(const game::QuibbletHint& word, int points);
    platform::Task<void> ShowModifier(std::int64_t player, game::QuibbletTurnModifier modifier, int base);
    platform::Task<void> Pause(int milliseconds);
    void KeepFastForward(bool on);
    void SetFastForward(bool on);

    static constexpr float usual = 1.5f, hurried = 3.5f;
    float speed = usual;
    platform::Ref<platform::OpacityGroup> TurnSummary, WordFlyup;
    platform::Ref<platform::Text> TurnSummaryLabel, WordFlyupLabel;
    platform::Ref<platform::Node> FastForwardButton, FastForwardOnButton, FastForwardOffButton;
};

} // namespace client
