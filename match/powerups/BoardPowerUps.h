#pragma once

#include "match/powerups/MatchPowerUpBar.h"
#include "match/turn/BoardPart.h"

namespace client {

class ResourceWidget;

/// The power-ups of a match. While one is in use, the clock is paused and the turn does not end.
class BoardPowerUps : public BoardPart, public PowerUpOwner {
public:
    /// Waits until no power-up is in use.
    platform::Task<void> AwaitEndOfUse();
    /// Continues a super swap that was paid but not completed, for example because the player left the match. Lets the
    /// player choose the new letter.
    platform::Task<void> FinishSuperSwap();
    MatchPowerUpBar& Bar() const { return *PowerupBar; }
    void ShowReminderIfNeeded();
    /// Whether the bag holds too few letters for a swap. The minimum depends on the size of the board.
    bool IsBagTooSmall() const;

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
    /// Updates the power-up bar when the phase of the match changes. The bar is usable only while the player plays a
    /// turn.
    void UpdateFromMatch();
    platform::Task<void> RunPowerUp(int etid, bool isFree);
    /// Takes the payment for one use of the power-up, unless the use is free. Returns false if the player does not pay.
    platform::Task<bool> PayFor(int etid, std::string source, bool isFree);

    // --- Each returns whether the power-up was used.
    platform::Task<bool> Reveal(bool isFree);
    platform::Task<bool> DirectReveal(int etid, bool isFree);
    platform::Task<bool> Swap(bool isFree);
    platform::Task<bool> SuperSwap();
    platform::Task<bool> ExtendTime(bool isFree);

    platform::Task<void> PickSuperSwapLetter(Letter letter, bool paidWithCoins);
    platform::Task<void> OpenDisabledPopup(int etid);
    /// Exchanges these letters for random ones from the bag, or for the single letter `chosenLetter` if it is not
    /// empty.
    platform::DetachedTask<void> SwapLetters(std::vector<Letter> letters, std::string chosenLetter = {});
    /// Returns the free cells where this letter belongs or, if there are none, those that are covered by a wrong
    /// letter.
    std::vector<Tile*> FindCellsFor(const std::string& letter, const std::vector<Tile*>& excludedCells = {}) const;
    int SwapLimit() const;
    /// Whether the power-up has reached its limit of one use per turn.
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
    std::optional<MatchPhase> phase; // the match's phase at the last update
};

} // namespace client
