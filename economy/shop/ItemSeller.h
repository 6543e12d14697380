#pragma once

#include "state/FeatureHooks.h"
#include "ui/BaseDialog.h"

namespace client {

/// Base class of the dialogs that sell items. Handles the purchases.
class ItemSeller : public AnswerDialog<game::ShopPurchaseResult> {
public:
    /// Buys an item for coins or gems. Players who cannot pay are offered more of them.
    platform::DetachedTask<void> BeginPurchase(std::shared_ptr<const game::ShopItem> item);
    /// Buys an item for money.
    platform::DetachedTask<void> BeginPremiumPurchase(std::shared_ptr<const game::ShopItem> item);
    /// Offers all periods of the subscription, or only the product named `forcedProduct`.
    platform::DetachedTask<void> BeginSubscription(std::string forcedProduct = {});
    /// Tells the player that coins or gems are missing, and offers more.
    platform::DetachedTask<void> OfferMissingCurrency(int currencyEtid);

    /// Updates the items, for cards that changed what is on sale.
    void Refresh() { Rebuild(); }
    /// Records that the player used the ad ladder. The shop then does not offer it again on closing.
    void OnAdLadderInteract() { answer.DidInteractAdLadder = true; }
    void Close() override;
    void OnFirstFrame() override;

protected:
    /// Updates the items after a purchase, or when an offer begins.
    virtual void Rebuild() {}
    virtual void ShowShelfFor(game::ShoppingContext context) = 0;
    virtual const char* Source() const = 0; // for analytics

private:
    platform::DetachedTask<void> Celebrate(std::vector<game::Grant> rewards);
    void ShowCurrencyShelf(int currencyEtid);
    bool isBusy = false;
};

} // namespace client
