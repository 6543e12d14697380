#pragma once

#include "match/powerups/PowerUpOwner.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// The button beside the power-ups that offers a few coins for a video. Sometimes it offers more of them for one turn.
class CoinVideoButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Null hides the button.
    void SetOwner(PowerUpOwner* value);
    void UpdateW2E();
    /// Call when a turn begins. Raises the offer for some turns, at random.
    void TryShowMoreCoinsRv();
    void OnTurnSubmitted();
    void ClearIncreasedCoinRv();

private:
    struct Offer {
        int Amount;
        std::string Source;
        bool IsHighPrice;
    };
    Offer CurrentOffer() const;
    void OnFrame() override;
    void OnW2EClicked();
    platform::DetachedTask<void> ClaimFreeCoins();
    platform::DetachedTask<void> Watch();

    platform::Ref<platform::Node> rvContainer, claimLabel, rvIcon;
    platform::Ref<platform::Text> coinsAmountLabel;
    PowerUpOwner* owner = nullptr;
    bool isBusy = false, increaseCoinRv = false;
    bool hasShownHighCPMRVThisTurn = false, wasOfferedHighCPMRVThisTurn = false;
    platform::Seconds updatedAt{0};
};

} // namespace client
