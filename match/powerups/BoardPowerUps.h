#pragma once

#include "match/powerups/MatchPowerUpBar.h"
#include "match/turn/BoardPart.h"

namespace client {

class ResourceWidget;

/// The power-ups of a match: when each can be used, and what it does to the board. Each use is paid first, then noted
/// in the saved turn, then shown, so that whoever leaves in the middle of it loses nothing. Until it has ended the
/// turn's time stands still, and the turn does not end.
class BoardPowerUps : public BoardPart, public PowerUpOwner {
public:
    /// Ends as soon as none is in use.
    platform::Task<void> AwaitEndOfUse();
    /// A super swap that was paid before the player left.
    platform::Task<void> FinishSuperSwap();
    MatchPowerUpBar& Bar() const { return *PowerupBar; }
    /// For whoever has long done without, on the card that begins his turn.
    void ShowReminderIfNeeded();
    /// Whether the bag is too empty for other letters to come: larger boards ask for a fuller one.
    bool IsAtSwapLimit() const;

    std::vector<int> PowerUps() const override;
    bool TakesInput() const override;
    void UsePowerUp(int etid, bool isFree) override { WrapErrors(Play(etid, isFree)); }
    bool CanUsePowerUp(int etid) const override;
    void ExplainUnusable(int etid) override { WrapErrors(OpenDisabledPopup(etid)); }
    bool IsPowerUpShowing() const override { return !powerupAnimationShowing.empty(); }
    std::shared_ptr<void> HoldTime() override;
    std::optional<Duel> PlayedDuel() const override;

    static void Describe(platform::Description& d);

private:
    using Letter = platform::Ref<class QuibbletsPlaceableLetter>;
    using Tile = class QuibbletsGameTile;
    /// From the first look at the board to the end of what it shows.
    class Showing;

    void OnCreated() override;
    /// The bar is there while the player plays; before that only a reminder brings it, still grey.
    void Follow();
    platform::Task<void> Play(int etid, bool isFree);
    /// One of those held, else coins. Whether it was paid.
    platform::Task<bool> PayFor(int etid, std::string source, bool isFree);

    // --- Each ends with whether it was used.
    platform::Task<bool> Reveal(bool isFree);
    platform::Task<bool> DirectReveal(int etid, bool isFree);
    platform::Task<bool> Swap(bool isFree);
    platform::Task<bool> SuperSwap();
    platform::Task<bool> ExtendTime(bool isFree);

    platform::Task<void> PickSuperSwapLetter(Letter letter, bool paidWithCoins);
    platform::Task<void> OpenDisabledPopup(int etid);
    /// Puts these letters back into the bag, and others come. With `wanted` it is that one.
    platform::Errand<void> SwapLetters(std::vector<Letter> letters, std::string wanted = {});
    /// Where a letter of the tray belongs and nothing tells it yet: free cells, if there are any.
    std::vector<Tile*> PlacesFor(const std::string& letter, const std::vector<Tile*>& taken = {}) const;
    int SwapLimit() const;
    /// Each works once in a turn; more time does so only where turns are short.
    bool WasUsed(int etid) const;
    /// Whether too few letters are left to draw others for his.
    bool IsBagLowFor(int etid) const;
    std::set<std::string> GetPossibleSuperSwapLetters() const;
    bool PowerupsEnabled() const;

    void OnCoinsClicked();
    platform::Task<void> DisplayShopDialog();

    platform::Ref<MatchPowerUpBar> PowerupBar;
    platform::Ref<ResourceWidget> CoinWidget;      // what he could buy them with
    platform::Ref<platform::Node> PlacementEffect; // around a letter that a power-up has placed
    platform::Ref<platform::Node> RoomForTimes;    // below the bar
    std::string powerupAnimationShowing;           // what is in use now
    platform::Promise<void> useEnded;
    std::optional<MatchPhase> phase; // the last one that it has followed
};

} // namespace client
