#include "match/powerups/HelpOfferDialog.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "match/powerups/PowerUps.h"
#include "state/ResourceConversion.h"
#include "state/Resources.h"
#include "ui/Icons.h"
#include "ui/Loc.h"

namespace client {

platform::Task<HelpPayment> HelpOfferDialog::Display(HelpOffer offer) {
    return ShowForAnswer<HelpPayment>("UI/Match/HelpOfferDialog", std::move(offer));
}

void HelpOfferDialog::Describe(platform::Description& d) {
    using Dialog = HelpOfferDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::HeaderText, &Dialog::BodyText, &Dialog::DescriptionLabel, &Dialog::Picture, &Dialog::CoinHUDLabel,
           &Dialog::CostLabel, &Dialog::DiscountedBeforeCostLabel, &Dialog::DiscountedTimerLabel,
           &Dialog::PowerUpAmtText, &Dialog::PowerUpTimeText, &Dialog::PowerUpIcon, &Dialog::FreeLabel,
           &Dialog::PayLabel, &Dialog::OtherwiseLabel, &Dialog::OtherwiseButton, &Dialog::CloseButton>();
    d.Bind<&Dialog::FreeButton, &Dialog::PowerUpButton, &Dialog::CoinButton, &Dialog::CoinPurse, &Dialog::VideoButton,
           &Dialog::OnFreeClicked, &Dialog::OnPowerUpClicked, &Dialog::OnCoinClicked, &Dialog::OnW2EClicked>();
}

void HelpOfferDialog::Show() {
    const auto& offer = GetSubject<HelpOffer>();
    HeaderText->SetText(offer.Header);
    BodyText->SetText(offer.Body);
    DescriptionLabel->node->SetActive(!offer.Description.empty());
    DescriptionLabel->SetText(offer.Description);
    FreeLabel->SetText(offer.AcceptText.empty() ? Loc::alize(game::General, "help_offer_free")
                                                : Loc::alize("help_offer_free_deed", {{"deed", offer.AcceptText}}));
    PayLabel->SetText(offer.AcceptText.empty() ? Loc::alize(game::General, "help_offer_pay") : offer.AcceptText);
    OtherwiseLabel->SetText(offer.DeclineText);
    OtherwiseButton->SetActive(!offer.DeclineText.empty());
    CloseButton->SetActive(offer.DeclineText.empty());
    const int iconEtid = offer.PowerUpEtid ? offer.PowerUpEtid : offer.SoldEtid;
    Picture->node->SetActive(!offer.Picture.empty() || iconEtid);
    if (!offer.Picture.empty())
        SetSprite(*Picture, offer.Picture);
    else if (iconEtid)
        SetIcon(Picture, iconEtid);
    if (offer.PowerUpEtid) SetIcon(PowerUpIcon, offer.PowerUpEtid);
    openedAt = platform::MainLoop::Get().RealTime();
    ShowPrices();
}

void HelpOfferDialog::ShowPrices() {
    const auto& offer = GetSubject<HelpOffer>();
    const auto& player = *GameState::Player;
    const auto now = GameTime::Now();
    const int powerUpsHeld = offer.PowerUpEtid ? game::GetResourceValue(player, offer.PowerUpEtid, now) : 0;
    const auto price = offer.Coins ? offer.Coins->Price() : std::nullopt;
    const bool mustPay = !offer.IsFree && powerUpsHeld < 1;
    const bool hasVideo = mustPay && offer.Video && game::FeatureHooks::IsRewardedVideoAvailable();
    FreeButton->SetActive(offer.IsFree);
    PowerUpButton->SetActive(!offer.IsFree && powerUpsHeld > 0);
    VideoButton->SetActive(hasVideo);
    const bool costsCoins = mustPay && price && !(hasVideo && offer.VideoReplacesCoins);
    CoinButton->SetActive(costsCoins);
    CoinPurse->SetActive(costsCoins);
    CoinHUDLabel->SetText(FormatNumber(game::GetCoins(player, now)));
    if (price) CostLabel->SetText(FormatNumber(price->Amount));
    ShowDiscount(price ? price->Amount : 0);

    PowerUpAmtText->SetText(FormatNumber(powerUpsHeld));
    const auto expiring =
        offer.PowerUpEtid ? game::GetExpiringResourceValue(player, offer.PowerUpEtid, now) : game::ExpiringUnits();
    PowerUpTimeText->node->SetActive(expiring.count > 0);
    if (expiring.count > 0)
        PowerUpTimeText->Show(
            {.End = expiring.last, .Format = &TimeLeftLabel::TwoParts, .OnEnd = [this] { ShowPrices(); }});
}

void HelpOfferDialog::ShowDiscount(int price) {
    const int etid = GetSubject<HelpOffer>().SoldEtid;
    const auto& player = *GameState::Player;
    const auto now = GameTime::Now();
    const auto sold = etid ? game::GetResourceOffer(player, etid, 1, now, game::KnownETs::Coins) : std::nullopt;
    const bool isReduced = sold && sold->DiscountPercentage > 0;
    auto discounts = game::GetResourceDiscounts(player, etid, now);
    if (!isReduced) discounts.clear();
    priceChangesAt.reset();
    DiscountedBeforeCostLabel->node->SetActive(isReduced);
    DiscountedTimerLabel->node->SetActive(!discounts.empty());
    if (isReduced) DiscountedBeforeCostLabel->SetText(FormatNumber(price + sold->DiscountSaved));
    if (discounts.empty()) return;
    priceChangesAt = game::ToTime(discounts.front().expires_at());
    DiscountedTimerLabel->Show(
        {.End = game::ToTime(discounts.back().expires_at()), .Format = &TimeLeftLabel::TwoParts});
}

void HelpOfferDialog::OnFrame() {
    if (priceChangesAt && GameTime::Now() >= *priceChangesAt) ShowPrices();
    constexpr platform::Seconds timeout(25);
    if (GetSubject<HelpOffer>().IsOpponentWaiting && !isBusy &&
        platform::MainLoop::Get().RealTime() - openedAt > timeout)
        Close();
}

platform::Task<void> HelpOfferDialog::PayWith(HelpPayment payment) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const auto& offer = GetSubject<HelpOffer>();
    if (co_await Pay(payment == HelpPayment::PowerUp ? OfferUse(offer.PowerUpEtid, offer.Source) : *offer.Coins))
        CloseWith(payment);
    else
        ShowPrices(); // updates the buttons, since the player may have bought something in the shop
}

platform::Task<void> HelpOfferDialog::Watch() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const auto& offer = GetSubject<HelpOffer>();
    if (offer.BeforeVideo) offer.BeforeVideo();
    if (co_await game::FeatureHooks::WatchRewardedVideo(*offer.Video))
        CloseWith(HelpPayment::Video);
    else
        ShowPrices();
}

} // namespace client
