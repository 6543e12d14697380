#pragma once

#include "match/board/EndTurnScoreFlyup.h"
#include "match/rules/TurnReasons.h"

namespace client {

class QuibbletsPlaceableLetter;

/// Shows what a finished turn has brought, reason by reason: what counts stands above the darkened board, and its
/// points fly from there to the score. Changes nothing of the match; a tap hurries it on.
class TurnShow : public BoardPart {
public:
    struct Returned {
        platform::Ref<QuibbletsPlaceableLetter> letter;
        int slot;
    };
    /// The player's own turn: wrong letters go home, then all that has brought points.
    platform::Task<void> DisplayPlayerTurnSequence(game::QuibbletTurn turn,
                                                   std::vector<platform::Ref<QuibbletsPlaceableLetter>> right,
                                                   std::vector<Returned> wrong);
    /// The opponent's letters appear one by one, and are counted in the same way.
    platform::Task<void> DisplayOpponentTurnSequence(game::QuibbletTurn turn);
    /// Right letters become part of the board, one after the other.
    platform::Task<void> ShowLetters(std::vector<platform::Ref<QuibbletsPlaceableLetter>> right, bool lettersScore);
    /// Wrong ones go home.
    platform::Task<void> ReturnLetters(std::vector<Returned> wrong);

    void Reset();
    void ClearRecentHighlights();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    /// How fast a turn is told. Who has played his last one wants to know who has won, however much it brought.
    float SpeedOf(const game::QuibbletTurn& turn, float usual) const;
    /// An experiment adds the points up below the board first, and takes its time.
    bool IsSummedFirst() const;
    platform::Task<void> ShowTurnCompleteSplash();
    platform::Task<void> TellReasons(game::QuibbletTurn turn);
    platform::Task<void> TellWord(std::int64_t player, game::TurnReason reason);
    platform::Task<void> TellItem(std::int64_t player, game::TurnReason reason);
    platform::Task<void> TellPerfectTurn(std::int64_t player, game::TurnReason reason);
    /// What the letters bring in the player's league, for who is in one.
    platform::Task<void> TellLeaguePoints(int letters);
    /// Once the last points of that player's turn have landed. Whatever comes next does not wait for them.
    platform::Task<void> SettleScores(std::int64_t player);
    /// The whole sum flies to the player's score.
    platform::Task<void> PlayEndTurnSummary(std::int64_t player, int totalScore);
    /// Its share of the points from each of these places.
    void FlyPoints(std::int64_t player, const game::TurnReason& reason, EndTurnScoreFlyup::ScoreType type,
                   const std::vector<platform::Vec3>& from);

    platform::Ref<platform::OpacityGroup> TurnCompleteSplash, LeaguePointsTrophyGroup;
    platform::Ref<platform::Text> TurnCompleteLabel, LeaguePointsAwarded;
    platform::Ref<platform::Node> PerfectTurnCelebration;
};

} // namespace client
