#pragma once

#include "match/board/EndTurnScoreFlyup.h"
#include "match/rules/TurnReasons.h"

namespace client {

class QuibbletsPlaceableLetter;

class TurnScoreAnimation : public BoardPart {
public:
    struct ReturnedLetter {
        platform::Ref<QuibbletsPlaceableLetter> letter;
        int slot;
    };
    platform::Task<void> DisplayPlayerTurnSequence(game::QuibbletTurn turn,
                                                   std::vector<platform::Ref<QuibbletsPlaceableLetter>> correctLetters,
                                                   std::vector<ReturnedLetter> wrongLetters);
    /// Shows the opponent's turn. First, the letters appear one by one. Then everything that earned points is shown.
    platform::Task<void> DisplayOpponentTurnSequence(game::QuibbletTurn turn);
    /// Turns the correctly placed letters into parts of the board, one after another.
    platform::Task<void> ShowLetters(std::vector<platform::Ref<QuibbletsPlaceableLetter>> correctLetters,
                                     bool doLettersScore);
    /// Returns wrong letters to the tray.
    platform::Task<void> ReturnLetters(std::vector<ReturnedLetter> wrongLetters);

    void Reset();
    void ClearRecentHighlights();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    /// Returns the speed for a turn. The last turns of a match are faster, because the player wants to know the result.
    float SpeedOf(const game::QuibbletTurn& turn, float normalSpeed) const;
    /// Whether the points of a turn are first added up below the board, and only then fly to the score. This happens
    /// only in an experiment, where the animation is also slower.
    bool IsSumShownFirst() const;
    platform::Task<void> ShowTurnCompleteSplash();
    platform::Task<void> ShowReasons(game::QuibbletTurn turn);
    platform::Task<void> ShowWord(std::int64_t player, game::TurnReason reason);
    platform::Task<void> ShowBonusCell(std::int64_t player, game::TurnReason reason);
    platform::Task<void> ShowPerfectTurn(std::int64_t player, game::TurnReason reason);
    /// Shows the league points that the letters earn. Shows nothing if they earn none, or before the leagues have been
    /// explained.
    platform::Task<void> ShowLeaguePoints(int letterCount);
    /// Waits until the points of this player's turn have flown to the score, then shows the match's scores of both
    /// players. Leaves out the points of an opponent's turn that is shown next.
    platform::Task<void> AwaitFinalScores(std::int64_t player);
    /// Shows the turn's total score flying to this player's score.
    platform::Task<void> PlayEndTurnSummary(std::int64_t player, int totalScore);
    /// Shows the points flying from these positions to the player's score, or to the turn's total if that is shown
    /// first. Each position gets an equal share of the points.
    void FlyPoints(std::int64_t player, const game::TurnReason& reason, EndTurnScoreFlyup::ScoreType type,
                   const std::vector<platform::Vec3>& startPositions);

    platform::Ref<platform::OpacityGroup> TurnCompleteSplash, LeaguePointsTrophyGroup;
    platform::Ref<platform::Text> TurnCompleteLabel, LeaguePointsAwarded;
    platform::Ref<platform::Node> PerfectTurnCelebration;
};

} // namespace client
