#include "economy/offers/OfferDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "economy/limited_offers/LimitedOffers.h"
#include "economy/limited_offers/LTOBundleDialog.h"
#include "economy/offers/BuildYourBundleDialog.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/reporting/AdjustManager.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/StarterBundle.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

struct Params : AnswerDialogParams<bool> {
    int ProductEtid = 0;
    OfferLook Look = Offers::Package;
    std::string Context;
    int LtoEtid = 0; // id of the limited-time offer that sells the product; 0 for none
    int PercentOff = 0;
};

platform::Task<bool> ReturnFalse() { co_return false; }

/// Returns the position of the grant in the list: time without ads comes first, then coins, then the rest.
int RankOf(const game::Grant& grant) {
    if (grant.grant_type() == game::ExtendAdFreeGrant) return 0;
    return grant.grant_subject_id() == game::KnownETs::Coins ? 1 : 2;
}

} // namespace

std::optional<std::string> RegularPriceText(const std::string& priceText, double price, int percentOff) {
    if (percentOff < 1 || percentOff >= 100) return {};
    const std::size_t begin = priceText.find_first_of("0123456789"), last = priceText.find_last_of("0123456789");
    if (begin == std::string::npos) return {};
    const std::size_t separator = priceText.find_last_of(".,", last);
    const bool hasCents = separator != std::string::npos && separator > begin && last - separator == 2;
    const double fullPrice = std::nearbyint(price / (1 - percentOff / 100.));
    std::string number = fmt::format("{:.2f}", fullPrice - .01);
    if (hasCents)
        number[number.size() - 3] = priceText[separator];
    else
        number = fmt::format("{:.0f}", fullPrice);
    return priceText.substr(0, begin) + number + priceText.substr(last + 1);
}

std::string PriceWithoutDiscount(const std::string& priceText, double price, float discount) {
    const std::size_t begin = priceText.find_first_of("0123456789.,");
    if (discount <= 0 || discount >= 1 || begin == std::string::npos) return "";
    const std::size_t end = std::min(priceText.find_first_not_of("0123456789.,", begin), priceText.size());
    return priceText.substr(0, begin) + fmt::format("{:.0f}", std::ceil(price / (1 - double(discount)))) +
           priceText.substr(end);
}

/// Returns the price of the offered product without the discount; empty if unknown.
static std::string RegularPriceOf(const game::LimitedTimeOfferComponent& offer) {
    const auto& store = ServiceLocator::IapManager;
    if (!store) return "";
    const int regular = offer.normal_iap_entity_template_id();
    if (regular > 0) return store->Find(regular) ? store->PriceText(regular) : "";
    const auto* storeProduct = store->Find(offer.iap_entity_template_id());
    return storeProduct
               ? PriceWithoutDiscount(storeProduct->priceText, storeProduct->price, offer.real_discount_percentage())
               : "";
}

bool IsFirstTimeBonus(const game::Grant& grant) {
    return std::ranges::any_of(grant.requirements(), [](const game::Requirement& requirement) {
        return requirement.requirement_type() == game::ExperimentVariantRequirement &&
               requirement.check_subject() == "first_iap_2x";
    });
}

void OfferDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&OfferDialog::HeaderText, &OfferDialog::Items, &OfferDialog::IAPPurchaseLabel,
           &OfferDialog::OnPurchaseClicked>();
    d.Optional<&OfferDialog::DescriptionText, &OfferDialog::DiscountText, &OfferDialog::DiscountObject,
               &OfferDialog::NormalPriceLabel, &OfferDialog::TimeRemainingLabel, &OfferDialog::presentation>();
}

platform::Task<bool> OfferDialog::Display(int productEtid, OfferLook look, std::string context, int percentOff) {
    const auto& player = *GameState::Player;
    if (const int bestProduct = game::FindBestDeal(player, productEtid, GameTime::Now()); bestProduct != productEtid) {
        if (const int offer = game::FindLtoSelling(player, bestProduct)) return DisplayLto(offer);
        productEtid = bestProduct;
        percentOff = 0; // the discount belonged to the product that was replaced
    }
    auto parameters = std::make_shared<Params>();
    parameters->AssetName = look.Layout;
    parameters->IsSystemDialog = look.IsSystemDialog;
    parameters->ProductEtid = productEtid;
    parameters->Look = look;
    parameters->Context = std::move(context);
    parameters->PercentOff = percentOff;
    return ShowForAnswer(std::move(parameters));
}

platform::Task<bool> OfferDialog::DisplayLto(int ltoEtid) {
    const auto* offer = ET::Find<game::LimitedTimeOfferComponent>(ltoEtid);
    const auto& states = GameState::Player->record.lto_state();
    if (!offer || !states.contains(ltoEtid)) return ReturnFalse();
    Stats::Count(StatsAction::lto_view, {{StatsProp::entity_template_name, ET::GetName(ltoEtid)}});
    if (LTOBundleDialog::CanShow(*offer)) return LTOBundleDialog::Display(ltoEtid);
    auto parameters = std::make_shared<Params>();
    const std::string& layout = offer->presentation().dialog_path();
    parameters->AssetName = layout.empty() ? Offers::LimitedTime.Layout : layout;
    parameters->IsSystemDialog = true;
    parameters->Look = Offers::LimitedTime;
    parameters->ProductEtid = game::GetLtoProduct(*offer, states.at(ltoEtid));
    parameters->LtoEtid = ltoEtid;
    return ShowForAnswer(std::move(parameters));
}

platform::Task<bool> DisplayProfilePictureBundle(std::string context) {
    const bool isBought =
        co_await OfferDialog::Display(game::KnownETs::IapProfilePictureBundle, Offers::ProfilePicture, context);
    Stats::Count(StatsAction::custom_avatar_view_bundle,
                 {{StatsProp::trigger, context}, {StatsProp::purchase, isBought}});
    co_return isBought;
}

platform::Task<bool> DisplayStarterBundle() {
    const bool hasNewerBundle = Feature::IsUnlocked(game::KnownETs::FeatureStarterBundle02);
    Stats::Count(StatsAction::welcome_pack_view_popup, {{StatsProp::type, hasNewerBundle ? "classic_02" : "classic"}});
    if (ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent("see_offer");
    WrapErrors(Enqueue(game::CreateSetFlagCommand("starter_bundle_seen", 1)));
    const int product = game::GetStarterBundleIapEtid(*GameState::Player);
    if (product == game::KnownETs::IapBuildYourBundle) return BuildYourBundleDialog::Display();
    return OfferDialog::Display(product, hasNewerBundle ? Offers::Starter05 : Offers::Starter, "starter",
                                game::GetStarterBundleDiscountAmount(*GameState::Player));
}

void OfferDialog::Show() {
    const auto& parameters = ParametersAs<Params>();
    if (!ET::Find<game::IAPComponent>(parameters.ProductEtid)) return;
    Stats::Count(StatsAction::bundle_view,
                 {{StatsProp::entity_template_name, ET::GetName(parameters.ProductEtid) + "-" + parameters.Context}});
    Render();
    OnLatePurchase(*this, [this](int productEtid) {
        // The purchase of another product may have used up the first-purchase bonus shown here.
        productEtid == ParametersAs<Params>().ProductEtid ? CloseWith(true) : Render();
    });
    PlayClip("LTODialogPrompt");
}

void OfferDialog::Render() {
    const auto& parameters = ParametersAs<Params>();
    const auto& record = *ET::Get(parameters.ProductEtid);
    const auto* product = ET::Find<game::IAPComponent>(parameters.ProductEtid);
    const std::string description = ET::GetName(record) + "_bundledesc";
    SafeSetText(HeaderText, Loc::GetFriendlyName(record));
    const bool isDescribed = Loc::HasKey(game::IAPLocalizationSheet, description);
    SafeSetActive(DescriptionText, isDescribed);
    if (isDescribed) SafeSetText(DescriptionText, game::IAPLocalizationSheet, description);

    auto contents = game::GetRequirementPassingGrants(*GameState::Player, product->grants(), GameTime::Now());
    if (const auto bonus = std::ranges::find_if(contents, &IsFirstTimeBonus); bonus != contents.end() && !isDescribed) {
        SafeSetActive(DescriptionText, true);
        SafeSetText(DescriptionText, game::Shop, "first_time_combined_text",
                    {{"amount", std::to_string(bonus->grant_amount())}});
        if (DescriptionText) contents.erase(bonus);
    }
    auto grants = game::GetFlattenedAndOtherGrants(contents);
    std::ranges::stable_sort(grants, {}, &RankOf);
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Items, grants);
    IAPPurchaseLabel->Show(parameters.ProductEtid);
    ShowDiscount(parameters.PercentOff ? parameters.PercentOff : product->display_discount_percentage());
    if (parameters.LtoEtid) ShowLimitedTime(parameters.LtoEtid);
}

void OfferDialog::ShowLimitedTime(int ltoEtid) {
    const auto& offer = *ET::Find<game::LimitedTimeOfferComponent>(ltoEtid);
    SafeSetText(HeaderText, game::IAPLocalizationSheet, offer.title_key());
    SafeSetActive(DescriptionText, !offer.details_key().empty());
    if (!offer.details_key().empty()) SafeSetText(DescriptionText, game::IAPLocalizationSheet, offer.details_key());
    if (presentation) presentation->SetPresentation(offer.presentation());
    if (const std::string regular = RegularPriceOf(offer); !regular.empty()) {
        SafeSetActive(NormalPriceLabel, true);
        SafeSetText(NormalPriceLabel, game::General, "value_text", {{"localizedPrice", regular}});
    }
    if (TimeRemainingLabel)
        TimeRemainingLabel->Show({.End = game::ToTime(GameState::Player->record.lto_state().at(ltoEtid).expires_on()),
                                  .Format = [](platform::TimeSpan left) { return FormatTimeLeft(left, 3); },
                                  .OnEnd = [this] { Close(); }});
}

void OfferDialog::ShowDiscount(int percent) {
    const auto& store = ServiceLocator::IapManager;
    const auto* storeProduct = store ? store->Find(ParametersAs<Params>().ProductEtid) : nullptr;
    const auto regular =
        storeProduct ? RegularPriceText(storeProduct->priceText, storeProduct->price, percent) : std::nullopt;
    SafeSetActive(DiscountObject, percent > 0);
    SafeSetText(DiscountText, game::IAPLocalizationSheet, "lto_percent_off", {{"percent", std::to_string(percent)}});
    SafeSetActive(NormalPriceLabel, regular.has_value());
    if (regular) SafeSetText(NormalPriceLabel, game::General, "value_text", {{"localizedPrice", *regular}});
}

platform::DetachedTask<void> OfferDialog::Buy() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const auto& parameters = ParametersAs<Params>();
    const PurchaseResult purchase = co_await PurchaseProduct(parameters.ProductEtid, parameters.Look.Source);
    if (!purchase) { // without a purchase the dialog stays open for another try, unless the offer has ended
        if (node && parameters.LtoEtid && game::HasLtoExpired(*GameState::Player, parameters.LtoEtid, GameTime::Now()))
            Close();
        co_return;
    }
    if (node) CloseWith(true);
    co_await IAPCelebrationDialog::Display(purchase.Grants, true);
}

void OfferDialog::Close() {
    if (!IsPurchaseRunning()) AnswerDialog::Close(); // stays open while a purchase is running
}

} // namespace client
