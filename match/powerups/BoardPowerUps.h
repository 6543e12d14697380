#pragma once

#include "match/powerups/MatchPowerUpBar.h"
#include "match/turn/BoardPart.h"

namespace client {

class ResourceWidget;

/// The power-ups of a match. Decides when each can be used, and applies its effect to the board. Each use is first
/// paid, then saved with the turn, and then shown. So a player who leaves the match during the animation does not lose
/// the effect. While a power-up is in use, the clock is paused and the turn does not end.
class BoardPowerUps : public BoardPart, public PowerUpOwner {
public:
    /// Waits until no power-up is in use.
    platform::Task<void> AwaitEndOfUse();
    /// A super swap exchanges a letter for one that the player chooses. If the player has paid for a super swap but
    /// left the match before choosing the letter, opens the choice again.
    platform::Task<void> FinishSuperSwap();
    MatchPowerUpBar& Bar() const { return *PowerupBar; }
    /// Shows the power-up bar with a reminder if the player has used no power-up for ten turns, or for two turns
    /// without any points.
    void ShowReminderIfNeeded();
    /// Whether the bag holds too few letters for a swap. The minimum depends on the size of the board.
    bool IsAtSwapLimit() const;

    std::vector<int> PowerUps() const override;
    bool AcceptsInput() const override;
    void UsePowerUp(int etid, bool isFree) override { WrapErrors(RunPowerUp(etid, isFree)); }
    bool CanUsePowerUp(int etid) const override;
    void ExplainUnusable(int etid) override { WrapErrors(OpenDisabledPopup(etid)); }
    bool IsPowerUpInUse() const override { return !powerUpInUseEvent.empty(); }
    std::shared_ptr<void> PauseClock() override;
    std::optional<MatchProgress> CurrentMatch() const override;

    static void Describe(platform::Description& d);

private:
    using Letter = platform::Ref<class QuibbletsPlaceableLetter>;
    using Tile = class QuibbletsGameTile;
    /// Marks a power-up as in use, until this object is destroyed.
    class PowerUpInUse;

    void OnCreated() override;
    /// Shows the bar during the player's turn. Before that, the bar only appears together with a reminder, and is
    /// disabled.
    void UpdateFromMatch();
    platform::Task<void> RunPowerUp(int etid, bool isFree);
    /// Takes the payment for one use: a power-up that the player holds, coins or a video. Returns whether it was paid.
    /// A free use counts as paid.
    platform::Task<bool> PayFor(int etid, std::string source, bool isFree);

    // --- Each returns whether the power-up was used.
    platform::Task<bool> Reveal(bool isFree);
    platform::Task<bool> DirectReveal(int etid, bool isFree);
    platform::Task<bool> Swap(bool isFree);
    platform::Task<bool> SuperSwap();
    platform::Task<bool> ExtendTime(bool isFree);

    platform::Task<void> PickSuperSwapLetter(Letter letter, bool paidWithCoins);
    platform::Task<void> OpenDisabledPopup(int etid);
    /// Returns these letters to the bag, and draws as many new ones at random. If `chosenLetter` is not empty, draws
    /// only one letter: this one.
    platform::DetachedTask<void> SwapLetters(std::vector<Letter> letters, std::string chosenLetter = {});
    /// Returns the free cells where this letter belongs. If there are none, returns those of its cells that are covered
    /// by a wrong letter. Leaves out cells that a power-up has already revealed.
    std::vector<Tile*> FindCellsFor(const std::string& letter, const std::vector<Tile*>& excludedCells = {}) const;
    int SwapLimit() const;
    /// Whether the power-up was already used in this turn, and can be used only once per turn. Additional time has this
    /// limit only in fast matches.
    bool IsUsedUp(int etid) const;
    /// Whether the bag holds too few letters to use this power-up.
    bool IsBagLowFor(int etid) const;
    std::set<std::string> GetPossibleSuperSwapLetters() const;
    bool PowerupsEnabled() const;

    void OnCoinsClicked();
    platform::Task<void> DisplayShopDialog();

    platform::Ref<MatchPowerUpBar> PowerupBar;
    platform::Ref<ResourceWidget> CoinWidget;      // the player's coins
    platform::Ref<platform::Node> PlacementEffect; // around a letter that a power-up has placed
    platform::Ref<platform::Node> TimeLeftSpacer;  // space below the bar, where power-ups show their time left
    std::string powerUpInUseEvent; // name of the view event for the power-up in use; empty if none is in use
    platform::Promise<void> useEnded;
    std::optional<MatchPhase> phase; // last phase that was handled
};

} // namespace client
