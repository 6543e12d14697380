#include "rewarded/offers/RewardedOffersPage.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "match/lifecycle/NewMatch.h"
#include "rewarded/offers/RewardedCelebrations.h"
#include "rewarded/play/RewardedPlayManager.h"
#include "rewarded/progressive_ltv/ProgressiveLtv.h"
#include "state/Feature.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Features.h"
#include "ui/loading/LoadingCover.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;

namespace {

bool IsRewardedPlayUnlocked() {
    const auto& manager = ServiceLocator::RewardedPlay;
    return manager && manager->Me() && Feature::IsUnlocked(game::KnownETs::FeatureRewardedApp);
}

Task<void> OpenPage() {
    if (!IsRewardedPlayUnlocked()) co_return;
    // Reports completed offers that the service has not confirmed yet, and shows the payments for them.
    co_await ServiceLocator::RewardedPlay->CelebrateEarnedOffers();
    if (RewardedAppTutorialDialog::ShouldDisplay()) co_await RewardedAppTutorialDialog::Display();
    co_await RewardedAppTabDialog::Display();
}

} // namespace

Task<bool> RewardedAppTabDialog::Display() {
    return ShowForAnswer<bool>("UI/Dialogs/RewardedApp/RewardedAppTabDialog");
}

void RewardedAppTabDialog::Describe(platform::Description& d) {
    using Dialog = RewardedAppTabDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::WalletWidget, &Dialog::CashOutButtonSwitch, &Dialog::page, &Dialog::MinCashoutText,
           &Dialog::ProgressiveLtvProgressBarReward, &Dialog::ProgressiveLtvProgressBar, &Dialog::turns,
           &Dialog::Offers, &Dialog::NativeProductTemplate, &Dialog::OnCashoutClicked, &Dialog::OnBackClicked,
           &Dialog::OnPlayClicked, &Dialog::RefreshNow>();
}

void RewardedAppTabDialog::Show() {
    if (!ServiceLocator::RewardedPlay || !ServiceLocator::RewardedPlay->Me()) return Close();
    NativeProductTemplate->node->SetActive(false);
    Offers->Init();
    // Updates the page after each response of the service, since a payout or a completed offer may have changed the
    // balance.
    ServiceLocator::RewardedPlay->changed.Add(*this, [this] {
        showsPayouts = showsPayouts && ServiceLocator::RewardedPlay->CanCashOut();
        Render();
    });
    Render();
}

void RewardedAppTabDialog::Render() {
    const auto& manager = *ServiceLocator::RewardedPlay;
    SafeSetText(MinCashoutText, game::General, "rewarded_min_cashout",
                {{"amount", FormatPennies(RewardedPlayManager::MinCashout())}});
    WalletWidget->SetToCurrentValue();
    CashOutButtonSwitch->SetState(manager.CanCashOut() ? "enabled" : "disabled");
    const bool isProgressive = game::IsProgressiveLtv(*GameState::Player, GameTime::Now());
    page->SetState(showsPayouts ? "cashout" : isProgressive ? "progressive" : "offers");
    if (showsPayouts) return ShowPayouts();
    if (!isProgressive) return ShowOffers();
    const auto bar = game::GetProgressiveBar(*GameState::Player);
    ProgressiveLtvProgressBar->fillAmount = bar.FilledFraction;
    SafeSetText(turns, game::General, "rewarded_bar_turns",
                {{"done", FormatNumber(std::lround(bar.FilledFraction * float(bar.Turns)))},
                 {"turns", FormatNumber(bar.Turns)}});
    SafeSetText(ProgressiveLtvProgressBarReward, FormatPennies(bar.Content->reward_usd_pennies()));
}

void RewardedAppTabDialog::ShowOffers() {
    auto& manager = *ServiceLocator::RewardedPlay;
    const RewardedUser& me = *manager.Me();
    ListItems rows;
    std::vector<std::int64_t> newlySeenOffers;
    if (!me.GetExperimentVariant(RewardedExperiments::LtvPayouts))
        for (RewardedOffer& offer : manager.VisibleOffers()) {
            if (!me.HasCompleted(offer.AppId, offer.Id) && !me.FirstSeenOn(offer.AppId, offer.Id) &&
                reportedOffers.insert(offer.Id).second)
                newlySeenOffers.push_back(offer.Id);
            const auto row = std::make_shared<RewardedOfferData>();
            row->Offer = std::move(offer);
            rows.push_back(row);
        }
    if (!rows.empty()) dynamic_cast<RewardedOfferData&>(*rows.back()).IsLastInList = true;
    Offers->Populate(std::move(rows));
    if (!newlySeenOffers.empty()) WrapErrors(manager.TrackNewlyVisibleOffers(std::move(newlySeenOffers)));
}

void RewardedAppTabDialog::ShowPayouts() {
    for (const auto& old : std::exchange(products, {}))
        if (old) Destroy(old);
    const auto add = [this](Payout payout) {
        platform::Node& copy = Copy(*NativeProductTemplate->node, NativeProductTemplate->node->Parent());
        copy.SetActive(true);
        copy.Get<RewardedAppCashOutProductView>()->Init(std::move(payout));
        products.emplace_back(copy);
    };
    const RewardedPlayConfig& config = ServiceLocator::RewardedPlay->Config();
    for (const GiftCard& card : config.Cards)
        add({.Name = card.Name, .MinPennies = card.MinPennies, .ProductId = card.ProductId, .LogoUrl = card.LogoUrl});
    for (const auto& [campaign, name] :
         {std::pair(&config.AnyCard, "rewarded_payout_any"), std::pair(&config.Donation, "rewarded_payout_donation")})
        add({.Name = Loc::alize(name), .MinPennies = campaign->MinPennies, .CampaignId = campaign->Id});
}

Task<void> RewardedAppTabDialog::Refresh() {
    const LoadingCover cover(Loc::alize("refreshing_title"), Loc::alize("refreshing_body"));
    co_await ServiceLocator::RewardedPlay->RefreshData();
}

void RewardedAppTabDialog::OnCashoutClicked() {
    const auto& manager = *ServiceLocator::RewardedPlay;
    if (!manager.CanCashOut()) {
        WrapErrors(AlertDialog::DisplayFailure(
            Loc::alize(game::Embedded, "oops"),
            Loc::alize("rewarded_too_little", {{"amount", FormatPennies(RewardedPlayManager::MinCashout())}})));
        return;
    }
    Stats::Count(StatsAction::gp_cashout_intend, {{StatsProp::usd_pennies, manager.Me()->Pennies}});
    showsPayouts = true;
    Render();
}

void RewardedAppTabDialog::OnBackClicked() {
    if (!showsPayouts) return Close();
    showsPayouts = false;
    Render();
}

void RewardedAppTabDialog::OnPlayClicked() {
    Close();
    WrapErrors(PlayMatchNow("rewarded", {}));
}

void RegisterRewardedOffers(Features& features) {
    features.Widget<RewardedOfferCell>();
    features.Widget<RewardedAppWalletWidget>();
    features.Widget<RewardedAppCashOutProductView>();
    features.Layout<RewardedAppTabDialog>("UI/Dialogs/RewardedApp/RewardedAppTabDialog");
    features.Layout<RewardedAppTutorialDialog>("UI/Dialogs/RewardedApp/RewardedAppTutorialDialog");
    features.Layout<RewardedAppOfferCelebrateDialog>("UI/Dialogs/RewardedApp/RewardedAppOfferCelebrateDialog");
    features.Layout<RewardedAppCashoutDialog>("UI/Dialogs/RewardedApp/RewardedAppCashoutDialog");
    features.Layout<RewardedAppCashoutSuccessDialog>("UI/Dialogs/RewardedApp/RewardedAppCashoutSuccessDialog");
    features.Layout<RewardedProgressiveLtvNotificationDialog>(
        "UI/Dialogs/Rewarded/RewardedProgressiveLtvNotificationDialog");
    features.Layout<RewardedProgressiveLtvRewardDialog>("UI/Dialogs/Rewarded/RewardedProgressiveLtvRewardDialog");
    HomeEntries::Get().AddButton(
        HomeShortcut::RewardedApp,
        {.icon = "Art/Icons/Cash",
         .textKey = "home_rewarded",
         .open = [] { WrapErrors(OpenPage()); },
         .isVisible = &IsRewardedPlayUnlocked,
         .badge = [] { return RewardedPlayManager::CountEarnedOffers() + ServiceLocator::RewardedPlay->CanCashOut(); },
         .hasColours = true});
}

} // namespace client
