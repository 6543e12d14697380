#pragma once

#include "app/util/Holds.h"
#include "match/board/EndTurnScoreFlyup.h"

namespace client {

class QuibbletsGameTile;

/// What counts now stands above the darkened board: a word with its clue, or cells alone. Its points fly from there.
class TurnStage : public BoardPart {
public:
    /// The board is dark as long as the answer lives; then everything lies in its place again.
    std::shared_ptr<void> Open();
    void Lift(const game::QuibbletHint& word);
    void LiftCells(std::vector<QuibbletsGameTile*> cells);

    /// Beside the letters of a word, never over them.
    platform::Vec3 PlaceBeside(const game::QuibbletHint& word) const;
    /// At the upper corner of a cell that points to the middle.
    platform::Vec3 PlaceBeside(const QuibbletsGameTile& cell) const;
    /// In the middle of the board.
    platform::Vec3 Middle() const { return WordCompleteScrim->node->WorldPosition(); }
    /// Each flies by itself; `landed` is called when its points count. Land() ends with the last of them.
    void Fly(platform::Vec3 from, EndTurnScoreFlyup::Points points, platform::Ref<platform::Node> to,
             std::function<void()> landed);
    platform::Task<void> Land();
    EndTurnScoreFlyup& CreateScoreFlyup(platform::Vec3 place);

    /// A word in large letters that rises over the board and is gone.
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
