#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Shows one booster and how to get it.
class LeagueBoosterTier : public platform::Component {
public:
    static void Describe(platform::Description& d);

    enum class State { Active, Buy, Lock, Inactive };
    /// Shows the booster of this tier, counted from 0.
    void Render(int tier);
    void RenderEmbedded();
    /// Called when the player has activated the booster, so that the list can refresh.
    std::function<void()> OnActivated;

private:
    void OnFrame() override;
    void Refresh() { isEmbedded ? RenderEmbedded() : Render(tierIndex); }
    void OnCoinBuyTapped();
    void OnWatchTapped();
    void OnGetMoreTapped();
    platform::Task<void> Buy();
    platform::Task<void> Watch();
    platform::Task<void> Celebrate();

    platform::Ref<StateSwitch> TierState;
    platform::Ref<platform::Text> PercentLabel, TimeLabel, CoinCostLabel, LockedLabel, TimeLeftLabel;
    platform::Ref<platform::Node> WatchButton, BuyButton;
    std::vector<platform::Ref<platform::Node>> GetMoreButtons;

    int tierIndex = 0;
    bool isEmbedded = false, isBusy = false;
    platform::Seconds lastTick{};
};

/// Opens the list of boosters and waits until it closes. Returns whether a booster is active afterwards.
platform::Task<bool> ShowLeagueBoosters(std::string source);

} // namespace client
