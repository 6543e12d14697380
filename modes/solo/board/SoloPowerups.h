#pragma once

#include "modes/solo/board/SoloGridGame.h"
#include "ui/Payment.h"

namespace client {

/// A power-up that has been used. The player's record already contains its effect, but the screen does not show it yet.
struct UsedPowerup {
    int etid = 0;
    std::vector<int> cells;
    game::SoloGameEnterLetterCommandResult result;
};

/// Returns the price of using the power-up once: one item from the player's stock, or if there is none, coins. Returns
/// nullopt if the power-up is not for sale.
std::optional<ResourcePrice> SoloPowerupPrice(int etid);

/// How the player pays for a power-up. `StockOrCoins` takes one power-up from the player's stock, or coins if the stock
/// is empty.
enum class PowerupPayment { StockOrCoins, Video, Nothing };

/// Handles the use of power-ups on a solo board, one at a time.
class SoloPowerups : public platform::Component {
public:
    static void Describe(platform::Description&) {}

    void Init(SoloGridGame& board, std::function<void()> gameOver);
    bool IsProcessingInput() const { return activeUses > 0; }

    /// Pays for the power-up and changes the board. Returns nullopt if the power-up was not used, for example because
    /// the player did not pay, or because it would have no effect.
    platform::Task<std::optional<UsedPowerup>> PayAndApply(int etid, PowerupPayment payment);
    /// Shows the power-up's effect. Revealed letters fly from the node `from`; if it is null, they appear in their
    /// cells.
    platform::Task<void> Show(UsedPowerup usedPowerup, platform::Ref<platform::Node> from);
    /// Calls PayAndApply() and then Show().
    platform::Task<void> Use(int etid, PowerupPayment payment, platform::Ref<platform::Node> from);

private:
    /// Returns the cells that the power-up would reveal; nullopt if it would have no effect. The list is empty for the
    /// power-up that marks wrong letters. If the power-up reveals a word, but only other words have empty cells,
    /// selects the next clue.
    std::optional<std::vector<int>> ChooseCells(int etid);

    platform::Ref<SoloGridGame> grid;
    std::function<void()> onGameOver;
    int activeUses = 0;
};

} // namespace client
