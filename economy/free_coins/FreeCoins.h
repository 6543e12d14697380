#pragma once

#include "economy/shop/ShopItemView.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The state of the free coins. The player can claim them twice a day: first for free, then for a video.
enum class FreeCoinsState { Free, Video, Cooldown };
FreeCoinsState GetFreeCoinsState(const game::Player& player, platform::Time now);
/// Returns the commands that grant the coins and record the claim; empty if `kind` is not available now.
std::vector<game::PlayerCommand> CreateFreeCoinsCommands(const game::Player& player, FreeCoinsState kind,
                                                         platform::Time now);

/// The shop's card for free coins.
class FreeCoinsView : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnFreeCoinClicked() { WrapErrors(Claim(FreeCoinsState::Free)); }
    void OnRvCoinClicked() { WrapErrors(Claim(FreeCoinsState::Video)); }
    platform::DetachedTask<void> Claim(FreeCoinsState kind);

    platform::Ref<StateSwitch> freeCoinsState;
    platform::Ref<TimeLeftLabel> timer;
    platform::Ref<platform::Text> amount;
    bool isBusy = false;
};

} // namespace client
