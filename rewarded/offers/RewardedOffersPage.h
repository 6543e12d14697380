#pragma once

#include "platform/draw/Image.h"
#include "rewarded/offers/RewardedCashout.h"
#include "rewarded/offers/RewardedOfferCell.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

struct Features;

/// Shows how players can earn money in the game, and how they can have it paid out.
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
    platform::Ref<StateSwitch> CashOutButtonSwitch; // states: "enabled", "disabled"
    platform::Ref<StateSwitch> page;                // states: "offers", "progressive", "cashout"
    platform::Ref<platform::Text> MinCashoutText, ProgressiveLtvProgressBarReward, turns;
    platform::Ref<platform::Image> ProgressiveLtvProgressBar;
    platform::Ref<ScrollingListView> Offers;
    platform::Ref<RewardedAppCashOutProductView> NativeProductTemplate;
    std::vector<platform::Ref<platform::Node>> products;
    /// Offers that were reported to the service as seen.
    std::set<std::int64_t> reportedOffers;
    bool showsPayouts = false;
};

void RegisterRewardedOffers(Features& features);

} // namespace client
