#pragma once

#include "modes/solo/board/SoloGridGame.h"
#include "ui/Payment.h"

namespace client {

/// Help that the player has taken: what it did is in the record already, and is shown now.
struct SoloHelp {
    int etid = 0;
    std::vector<int> cells;
    game::SoloGameEnterLetterCommandResult result;
};

/// One of those that he owns, else coins; none when it is not sold.
std::optional<ResourcePrice> SoloPowerupPrice(int etid);

/// How help is paid for: with one of those that he owns, else coins; with a video; or not at all.
enum class HelpPrice { Usual, Video, Nothing };

/// Marks mistakes and fills in letters on a solo board, one help after the other.
class SoloPowerups : public platform::Component {
public:
    static void Describe(platform::Description&) {}

    void Init(SoloGridGame& board, std::function<void()> gameOver);
    bool IsProcessingInput() const { return working > 0; }

    /// Pays, and changes the board. Nothing when the player has not paid, or where there is
    /// nothing to help with.
    platform::Task<std::optional<SoloHelp>> Take(int etid, HelpPrice price);
    /// Letters fly from the node, or appear in their places without one. Ends with the last.
    platform::Task<void> Show(SoloHelp help, platform::Ref<platform::Node> from);
    /// Takes it and shows it.
    platform::Task<void> Use(int etid, HelpPrice price, platform::Ref<platform::Node> from);

private:
    /// Empty cells first, then wrong ones; for a word all of its cells. None: it would do nothing.
    std::optional<std::vector<int>> ChooseCells(int etid);

    platform::Ref<SoloGridGame> grid;
    std::function<void()> onGameOver;
    int working = 0;
};

} // namespace client
