#pragma once

#include "platform/draw/Image.h"
#include "rewarded/offers/RewardedCashout.h"
#include "rewarded/offers/RewardedOfferCell.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

struct Features;

/// What the player can earn by playing, and what he has: the offers, or the bar that he fills instead, and how his
/// balance is paid out.
class RewardedAppTabDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Render();
    void ShowOffers();
    void ShowPayouts();
    platform::Task<void> Refresh();
    void RefreshNow() { WrapErrors(Refresh()); }
    void OnCashoutClicked();
    void OnBackClicked();
    void OnPlayClicked();

    platform::Ref<RewardedAppWalletWidget> WalletWidget;
    platform::Ref<StateSwitch> CashOutButtonSwitch; // enabled, disabled
    platform::Ref<StateSwitch> page;                // offers, progressive, cashout
    platform::Ref<platform::Text> MinCashoutText, ProgressiveLtvProgressBarReward, turns;
    platform::Ref<platform::Image> ProgressiveLtvProgressBar;
    platform::Ref<ScrollingListView> Offers;
    platform::Ref<RewardedAppCashOutProductView> NativeProductTemplate;
    std::vector<platform::Ref<platform::Node>> products;
    std::set<std::int64_t> reported; // as seen: once is enough, whatever the service makes of it
    bool isPayingOut = false;
};

void RegisterRewardedOffers(Features& features);

} // namespace client
