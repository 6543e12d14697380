#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// One of the boosters, each stronger than the one before: what it does, and how to get it. In the list of all of them,
/// or alone; then it shows the one that runs, else the first that can be had.
class LeagueBoosterTier : public platform::Component {
public:
    static void Describe(platform::Description& d);

    enum class State { Active, Buy, Lock, Inactive };
    /// Counted from 0.
    void Render(int tier);
    void RenderEmbedded();
    /// The player has one more; for whoever shows several.
    std::function<void()> OnActivated;

private:
    void OnFrame() override;
    void RenderAgain() { isAlone ? RenderEmbedded() : Render(tierIndex); }
    void OnCoinBuyTapped();
    void OnWatchTapped();
    void OnGetMoreTapped();
    platform::Task<void> Buy();
    platform::Task<void> Watch();
    platform::Task<void> Celebrate();

    platform::Ref<StateSwitch> TierState;
    platform::Ref<platform::Text> PercentLabel, TimeLabel, CoinCostLabel, LockedLabel, TimeLeftLabel;
    platform::Ref<platform::Node> WatchButton, BuyButton;
    std::vector<platform::Ref<platform::Node>> GetMoreButtons; // beside one that runs, and beside one for sale

    int tierIndex = 0;
    bool isAlone = false, isBusy = false;
    platform::Seconds lastTick{};
};

/// Opens all of them. Ends when the player has closed that; whether one runs now.
platform::Task<bool> ShowLeagueBoosters(std::string source);

} // namespace client
