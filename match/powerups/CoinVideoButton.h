#pragma once

#include "match/powerups/PowerUpOwner.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// Beside the power-ups: a few coins for a video. Now and then it offers more of them for one turn.
class CoinVideoButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// None: nobody may tap it.
    void SetOwner(PowerUpOwner* value);
    void UpdateW2E();
    /// A turn begins: chance decides whether it brings more.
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
    platform::Errand<void> ClaimFreeCoins();
    platform::Errand<void> Watch();

    platform::Ref<platform::Node> rvContainer, claimLabel, rvIcon;
    platform::Ref<platform::Text> coinsAmountLabel;
    PowerUpOwner* owner = nullptr;
    bool isBusy = false, increaseCoinRv = false;
    bool hasShownHighCPMRVThisTurn = false, wasOfferedHighCPMRVThisTurn = false;
    platform::Seconds updatedAt{0};
};

} // namespace client
