#pragma once

#include "app/util/Holds.h"
#include "match/board/EndTurnScoreFlyup.h"

namespace client {

class QuibbletsGameTile;

/// Darkens the board, except for the word or the cells that are being scored. Also shows their points flying to the
/// score.
class ScoringSpotlight : public BoardPart {
public:
    /// Returns a scope guard. When it is destroyed, lifted cells return to their places and the board is no longer
    /// darkened.
    std::shared_ptr<void> RestoreOnExit();
    void HighlightWord(const game::QuibbletHint& word);
    void HighlightCells(std::vector<QuibbletsGameTile*> cells);

    /// Returns a position beside the word, so that a label at this position does not cover the word's letters.
    platform::Vec3 PositionBeside(const game::QuibbletHint& word) const;
    /// Returns the position of one of the cell's two upper corners: the one that is nearer to the middle of the board.
    platform::Vec3 PositionBeside(const QuibbletsGameTile& cell) const;
    /// Returns the position of the middle of the board.
    platform::Vec3 Middle() const { return WordCompleteScrim->node->WorldPosition(); }
    /// Shows points flying from a position to a node, and calls `onArrival` when they arrive. AwaitFlights() waits for
    /// all points in flight.
    void FlyScore(platform::Vec3 from, EndTurnScoreFlyup::Points points, platform::Ref<platform::Node> to,
                  std::function<void()> onArrival);
    platform::Task<void> AwaitFlights();
    EndTurnScoreFlyup& CreateScoreFlyup(platform::Vec3 place);

    /// Shows a large text that rises over the board and disappears.
    platform::Task<void> PlayMiddleLabel(std::string text);
    void Reset();

    static void Describe(platform::Description& d);

private:
    void FadeScrim(bool shown);
    void RestoreCells();
    platform::Task<void> FlyScoreAndNotify(EndTurnScoreFlyup* flyup, EndTurnScoreFlyup::Points points,
                                           platform::Ref<platform::Node> to, std::function<void()> onArrival);

    platform::Ref<platform::OpacityGroup> WordCompleteScrim, middleLabel;
    platform::Ref<platform::Text> middleLabelText;
    platform::Ref<platform::Node> scoreFlyupContainer;
    std::vector<platform::Ref<QuibbletsGameTile>> highlightedCells;
    std::vector<platform::Task<void>> flights;
    bool isScrimShown = false;
};

} // namespace client
