#include "ads/offers/AdsFreeHUDButton.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "economy/subscriptions/SubscriptionDialogs.h"
#include "economy/subscriptions/Subscriptions.h"
#include "state/AdRevenue.h"
#include "state/Purchases.h"

namespace client {

void AdsFreeHUDButton::Describe(platform::Description& d) {
    d.Bind<&AdsFreeHUDButton::stateSwitch, &AdsFreeHUDButton::timeLeftLabel, &AdsFreeHUDButton::OnClicked>();
}

void AdsFreeHUDButton::OnFrame() {
    if (!GameState::Player) return;
    const game::Player& player = *GameState::Player;
    const bool isFree = IsAdFree(player, GameTime::Now());
    const char* state = game::IsSubscriber(player) ? "subscribed" : isFree ? "adsfree" : "default";
    if (stateSwitch->State() != state) stateSwitch->SetState(state);
    const auto adFreeEnd = isFree ? game::ToTime(player.ad_free_date()) : platform::EarliestTime;
    if (std::exchange(adsFreeTill, adFreeEnd) != adFreeEnd && isFree)
        timeLeftLabel->Show({.End = adFreeEnd, .Format = &TimeLeftLabel::TwoParts});
}

void AdsFreeHUDButton::OnClicked() {
    if (game::IsSubscriber(*GameState::Player))
        WrapErrors(SubscriptionInformationDialog::Display());
    else
        WrapErrors(SubscribeAtHome());
}

} // namespace client
