#pragma once

#include "match/powerups/PowerUpOwner.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// The button beside the power-ups that offers a few coins for watching a video. In some turns it offers more coins.
class CoinVideoButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Sets the match or puzzle that the button belongs to. Null hides the button.
    void SetOwner(PowerUpOwner* newOwner);
    void UpdateW2E();
    /// Call when a turn begins. In an experiment, decides at random whether the next video in this turn gives more
    /// coins. After such a video, this is not offered again for one or two days.
    void TryShowMoreCoinsRv();
    void OnTurnSubmitted();
    void ClearIncreasedCoinRv();

private:
    struct Offer {
        int Amount;
        std::string Source;
        bool IsHighCpm;
    };
    Offer CurrentOffer() const;
    void OnFrame() override;
    void OnW2EClicked();
    platform::DetachedTask<void> ClaimFreeCoins();
    platform::DetachedTask<void> Watch();

    platform::Ref<platform::Node> rvContainer, claimLabel, rvIcon;
    platform::Ref<platform::Text> coinsAmountLabel;
    PowerUpOwner* owner = nullptr;
    bool isBusy = false;
    bool increaseCoinRv = false; // whether the next video gives more coins; drawn at random for each turn
    bool hasWatchedHighCPMRVThisTurn = false, wasOfferedHighCPMRVThisTurn = false;
    platform::Seconds updatedAt{0};
};

} // namespace client
