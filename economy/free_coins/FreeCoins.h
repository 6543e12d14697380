#pragma once

#include "economy/shop/ShopItemView.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// What the day still has to give: free coins first, then some more for a video.
enum class FreeCoinsState { Free, Video, Cooldown };
FreeCoinsState GetFreeCoinsState(const game::Player& player, platform::Time now);
/// Pays and notes it together. Empty when there is nothing of that kind today.
std::vector<game::PlayerCommand> CreateFreeCoinsCommands(const game::Player& player, FreeCoinsState kind,
                                                         platform::Time now);

/// The card of the shop that gives them.
class FreeCoinsView : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnFreeCoinClicked() { WrapErrors(Claim(FreeCoinsState::Free)); }
    void OnRvCoinClicked() { WrapErrors(Claim(FreeCoinsState::Video)); }
    platform::Errand<void> Claim(FreeCoinsState kind);

    platform::Ref<StateSwitch> freeCoinsState;
    platform::Ref<TimeLeftLabel> timer;
    platform::Ref<platform::Text> amount;
    bool isBusy = false;
};

} // namespace client
