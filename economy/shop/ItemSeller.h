#pragma once

#include "state/FeatureHooks.h"
#include "ui/BaseDialog.h"

namespace client {

/// Base class of the dialogs that sell items. Handles the purchases.
class ItemSeller : public AnswerDialog<game::ShopPurchaseResult> {
public:
    /// Buys an item for coins or gems. Players who cannot pay are offered more of them.
    platform::Errand<void> BeginPurchase(std::shared_ptr<const game::ShopItem> item);
    /// Buys an item for money.
    platform::Errand<void> BeginPremiumPurchase(std::shared_ptr<const game::ShopItem> item);
    /// Offers all periods of the subscription, or only the product named `forcedProduct`.
    platform::Errand<void> BeginSubscription(std::string forcedProduct = {});
    /// Tells the player that coins or gems are missing, and offers more.
    platform::Errand<void> OfferMore(int currencyEtid);

    /// Updates the items, for cards that changed what is on sale.
    void Refresh() { Rebuild(); }
    /// Records that the player used the ad ladder. The shop then does not offer it again on closing.
    void OnAdLadderInteract() { answer.DidInteractAdLadder = true; }
    void Close() override;
    void OnFirstFrame() override;

protected:
    /// Updates the items after a purchase, or when an offer begins.
    virtual void Rebuild() {}
    virtual void TurnTo(game::ShoppingContext context) = 0;
    virtual const char* Source() const = 0; // for analytics

private:
    platform::Errand<void> Celebrate(std::vector<game::Grant> given);
    void TurnToMore(int currencyEtid);
    bool isBusy = false;
};

} // namespace client
