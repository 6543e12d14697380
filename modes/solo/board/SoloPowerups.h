#pragma once

#include "modes/solo/board/SoloGridGame.h"
#include "ui/Payment.h"

namespace client {

/// A power-up that was used. Its effect is already in the record, but not yet on screen.
struct UsedPowerup {
    int etid = 0;
    std::vector<int> cells;
    game::SoloGameEnterLetterCommandResult result;
};

/// Returns the price: one from stock, or else coins; nullopt if the power-up is not sold.
std::optional<ResourcePrice> SoloPowerupPrice(int etid);

/// How a power-up is paid for: from stock or else in coins, with a video, or not at all.
enum class PowerupPayment { StockOrCoins, Video, Nothing };

/// Uses power-ups on a solo board, one at a time.
class SoloPowerups : public platform::Component {
public:
    static void Describe(platform::Description&) {}

    void Init(SoloGridGame& board, std::function<void()> gameOver);
    bool IsProcessingInput() const { return activeUses > 0; }

    /// Charges the price and changes the board. Returns nullopt if the player did not pay, or the power-up would have
    /// no effect.
    platform::Task<std::optional<UsedPowerup>> PayAndApply(int etid, PowerupPayment price);
    /// Shows the effect. Letters fly from the node, or appear in place if it is null.
    platform::Task<void> Show(UsedPowerup usedPowerup, platform::Ref<platform::Node> from);
    /// Calls PayAndApply() and then Show().
    platform::Task<void> Use(int etid, PowerupPayment price, platform::Ref<platform::Node> from);

private:
    /// Picks the cells to reveal: empty ones before wrong ones, or all cells of the selected word. Returns nullopt if
    /// the power-up would have no effect.
    std::optional<std::vector<int>> ChooseCells(int etid);

    platform::Ref<SoloGridGame> grid;
    std::function<void()> onGameOver;
    int activeUses = 0;
};

} // namespace client
