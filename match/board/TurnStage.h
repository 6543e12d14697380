#pragma once

#include "app/util/Holds.h"
#include "match/board/EndTurnScoreFlyup.h"

namespace client {

class QuibbletsGameTile;

/// Lifts the word or the cells that are being scored above the darkened board. Their points fly from there.
class TurnStage : public BoardPart {
public:
    /// Returns a scope guard. When it is destroyed, lifted cells return to their places and the board is no longer
    /// darkened.
    std::shared_ptr<void> Open();
    void Lift(const game::QuibbletHint& word);
    void LiftCells(std::vector<QuibbletsGameTile*> cells);

    /// Returns a place beside the letters of a word, never over them.
    platform::Vec3 PlaceBeside(const game::QuibbletHint& word) const;
    /// Returns the upper corner of the cell that is nearer to the middle of the board.
    platform::Vec3 PlaceBeside(const QuibbletsGameTile& cell) const;
    /// In the middle of the board.
    platform::Vec3 Middle() const { return WordCompleteScrim->node->WorldPosition(); }
    /// Lets points fly; `landed` is called on arrival. Land() waits for all of them.
    void Fly(platform::Vec3 from, EndTurnScoreFlyup::Points points, platform::Ref<platform::Node> to,
             std::function<void()> landed);
    platform::Task<void> Land();
    EndTurnScoreFlyup& CreateScoreFlyup(platform::Vec3 place);

    /// Shows a large text that rises over the board and disappears.
    platform::Task<void> PlayMiddleLabel(std::string text);
    void Reset();

    static void Describe(platform::Description& d);

private:
    void FadeScrim(bool shown);
    void Lower();
    platform::Task<void> FlyAndCount(EndTurnScoreFlyup* flyup, EndTurnScoreFlyup::Points points,
                                     platform::Ref<platform::Node> to, std::function<void()> landed);

    platform::Ref<platform::OpacityGroup> WordCompleteScrim, middleLabel;
    platform::Ref<platform::Text> middleLabelText;
    platform::Ref<platform::Node> scoreFlyupContainer;
    std::vector<platform::Ref<QuibbletsGameTile>> lifted;
    std::vector<platform::Task<void>> flights;
    bool isDark = false;
};

} // namespace client
