#include "ui/dialogs/KeepStreakDialog.h"

#include "app/util/Culture.h"
#include "ui/SafeSetExtensions.h"

namespace client {

platform::Task<StreakAnswer> KeepStreakDialog::Display(StreakOffer offer) {
    return ShowForAnswer<StreakAnswer>("UI/Dialogs/KeepStreakDialog", std::move(offer));
}

void KeepStreakDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&KeepStreakDialog::KeepStreakLabel, &KeepStreakDialog::StreakAmountLabel, &KeepStreakDialog::StreakNumber,
           &KeepStreakDialog::CoinCosts, &KeepStreakDialog::ButtonSwitch, &KeepStreakDialog::OnAcceptCoins,
           &KeepStreakDialog::OnAcceptW2E, &KeepStreakDialog::OnReject>();
}

void KeepStreakDialog::Show() {
    const auto& offer = GetSubject<StreakOffer>();
    SafeSetText(StreakAmountLabel, offer.header);
    SafeSetText(KeepStreakLabel, offer.body);
    SafeSetText(StreakNumber, FormatNumber(offer.streak));
    SafeSetText(CoinCosts, FormatNumber(offer.coins));
    SafeSetState(ButtonSwitch, offer.allowsVideo && game::FeatureHooks::IsRewardedVideoAvailable() ? "w2e" : "coin");
}

void KeepStreakDialog::OnReject() {
    if (!isAccepting) CloseWith(StreakAnswer::Declined);
}

platform::Task<void> KeepStreakDialog::PayCoins() {
    const ReentrancyGuard guard(isAccepting);
    if (!guard) co_return;
    const auto& offer = GetSubject<StreakOffer>();
    PaidOffer paidOffer;
    paidOffer.Price = [coins = offer.coins] { return std::optional(ResourcePrice{coins}); };
    paidOffer.Buy = [createKeepCommands = offer.createKeepCommands](ResourcePrice price) {
        return createKeepCommands ? createKeepCommands(price.Amount) : std::vector<game::PlayerCommand>();
    };
    if (co_await Pay(std::move(paidOffer))) CloseWith(StreakAnswer::PaidCoins);
}

platform::Task<void> KeepStreakDialog::WatchVideo() {
    const ReentrancyGuard guard(isAccepting);
    if (!guard) co_return;
    const auto& offer = GetSubject<StreakOffer>();
    game::RewardedVideoOffer video{offer.reason, offer.reason, offer.rewardedCurrency, offer.rewardedAmount};
    if (offer.createKeepCommands) video.Reward = offer.createKeepCommands(0);
    if (co_await game::FeatureHooks::WatchRewardedVideo(std::move(video)))
        CloseWith(StreakAnswer::WatchedVideo);
    else
        // No video was watched. Shows the offer again, with a price in coins if no other video is available.
        Show();
}

} // namespace client
