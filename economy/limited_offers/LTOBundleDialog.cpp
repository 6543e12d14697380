#include "economy/limited_offers/LTOBundleDialog.h"

#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "economy/limited_offers/LimitedOffers.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/ET.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/SafeSetExtensions.h"

namespace client {

int GetPercentOff(int productEtid, int normalEtid) {
    const auto *product = ET::Find<game::IAPComponent>(productEtid), *normal = ET::Find<game::IAPComponent>(normalEtid);
    if (!product || !normal || normal->msrp_pennies() < 1) {
        logger.Error("Can't calculate % off, one or both IAPs are null, returning 50%");
        return 50;
    }
    return 5 * int(std::nearbyint((1 - float(product->msrp_pennies()) / float(normal->msrp_pennies())) * 20));
}

// --- One product

void LTOBundleItem::Describe(platform::Description& d) {
    using Item = LTOBundleItem;
    d.Bind<&Item::Price, &Item::Items, &Item::OnClicked>();
    d.Optional<&Item::NormalPrice, &Item::NormalPriceContainer, &Item::PriceSubText, &Item::DiscountText,
               &Item::EnabledViews, &Item::DisabledViews>();
}

void LTOBundleItem::Render(const game::LTOItem& item, bool isEnabled, std::function<void()> buy) {
    onClick = std::move(buy);
    const int product = item.iap_entity_template_id(), normal = item.normal_iap_entity_template_id();
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Items, ET::Find<game::IAPComponent>(product)->grants());
    Price->Show(product);
    SafeSetActive(NormalPriceContainer, normal > 0 && IsStoreLoaded());
    if (normal > 0 && NormalPrice) NormalPrice->Show(normal);
    SafeSetText(PriceSubText, game::IAPLocalizationSheet,
                isEnabled ? "one_package_available" : "zero_packages_available");
    const int percent = item.discount_percent_off() ? item.discount_percent_off() : GetPercentOff(product, normal);
    SafeSetText(DiscountText, game::IAPLocalizationSheet, "lto_percent_off", {{"percent", std::to_string(percent)}});
    SafeSetActive(EnabledViews, isEnabled);
    SafeSetActive(DisabledViews, !isEnabled);
}

// --- The dialog

void LTOBundleDialog::Describe(platform::Description& d) {
    using Dialog = LTOBundleDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::HeaderText, &Dialog::BundleItems, &Dialog::TimeRemainingLabel>();
    d.Optional<&Dialog::DescriptionText, &Dialog::presentation>();
}

bool LTOBundleDialog::CanShow(const game::LimitedTimeOfferComponent& offer) {
    const std::string& layout = offer.presentation().dialog_path();
    return layout == SeveralPurchasesLayout || layout == SinglePurchaseLayout ||
           (layout.empty() && !offer.lto_items().empty());
}

int LTOBundleDialog::FindOfferWithAlternatives(int productEtid) {
    const int etid = game::FindLtoSelling(*GameState::Player, productEtid);
    const auto* offer = etid ? ET::Find<game::LimitedTimeOfferComponent>(etid) : nullptr;
    return offer && offer->presentation().dialog_path() == SinglePurchaseLayout ? etid : 0;
}

platform::Task<bool> LTOBundleDialog::Display(int ltoEtid) {
    const std::string& layout = ET::Find<game::LimitedTimeOfferComponent>(ltoEtid)->presentation().dialog_path();
    auto parameters = std::make_shared<SubjectDialogParams<bool, int>>();
    parameters->AssetName = layout.empty() ? SeveralPurchasesLayout : layout;
    // Shows the offer above everything else on the screen, including other dialogs.
    parameters->IsSystemDialog = true;
    parameters->subject = ltoEtid;
    return ShowForAnswer(std::move(parameters));
}

void LTOBundleDialog::Show() {
    const int etid = GetSubject<int>();
    const auto& offer = *ET::Find<game::LimitedTimeOfferComponent>(etid);
    const auto& state = GameState::Player->record.lto_state().at(etid);
    SafeSetText(HeaderText, game::IAPLocalizationSheet, offer.title_key());
    SafeSetActive(DescriptionText, !offer.details_key().empty());
    if (!offer.details_key().empty()) SafeSetText(DescriptionText, game::IAPLocalizationSheet, offer.details_key());
    SafeSetActive(BundleItems, false);
    std::size_t row = 0;
    for (const game::LTOItem& item : offer.lto_items()) {
        const int product = item.iap_entity_template_id();
        if (row >= BundleItems.size() || !ET::Find<game::IAPComponent>(product)) continue;
        BundleItems[row]->node->SetActive(true);
        BundleItems[row++]->Render(item, !Contains(state.purchased_etids(), product),
                                   [this, product] { WrapErrors(Buy(product)); });
    }
    if (row == 0) {
        logger.Error("Ending {}, since it has no products", ET::GetName(etid));
        WrapErrors(Enqueue(game::CreateMarkLTOCompleteCommand(etid, true)));
        return Close();
    }
    if (presentation) presentation->SetPresentation(offer.presentation());
    TimeRemainingLabel->Show({.End = game::ToTime(state.expires_on()),
                              .Format = [](platform::TimeSpan left) { return FormatTimeLeft(left, 3); },
                              .OnEnd = [this] { Close(); }});
    OnLatePurchase(*this, [this, &offer](int productEtid) {
        if (Contains(offer.lto_items() | std::views::transform(&game::LTOItem::iap_entity_template_id), productEtid))
            CloseWith(true);
    });
    PlayClip("LTODialogPrompt");
}

platform::DetachedTask<void> LTOBundleDialog::Buy(int productEtid) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const PurchaseResult purchase = co_await PurchaseProduct(productEtid, "lto");
    if (!purchase) { // without a purchase the dialog stays open for another try, unless the offer has ended
        if (node && game::HasLtoExpired(*GameState::Player, GetSubject<int>(), GameTime::Now())) Close();
        co_return;
    }
    if (node) CloseWith(true);
    co_await IAPCelebrationDialog::Display(purchase.Grants, true);
}

void LTOBundleDialog::Close() {
    if (!IsPurchaseRunning()) AnswerDialog::Close(); // stays open while a purchase is running
}

} // namespace client
