#include "ads/videos/AdBreakLoadingScreen.h"

#include "content/KnownETs.h"
#include "platform/scene/Description.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using platform::Task;

void AdBreakLoadingScreen::Describe(platform::Description& d) {
    LoadingScreen::Describe(d);
    d.Optional<&AdBreakLoadingScreen::showSeconds>();
}

Task<void> AdBreakLoadingScreen::Display() { return LoadingScreen::Display({}, {}, Asset); }

Task<void> AdBreakLoadingScreen::DisplayInstance(std::string title, std::string body) {
    co_await LoadingScreen::DisplayInstance(std::move(title), std::move(body));
    co_await platform::Wait(std::chrono::milliseconds(int(showSeconds * 1000)));
}

Task<void> AdBreakLoadingScreen::HideInstance() {
    constexpr int coins = 2;
    const bool shouldGrantCoins = !std::exchange(areCoinsGranted, true);
    if (shouldGrantCoins) co_await Enqueue(game::CreateGrantResourceCommand(game::KnownETs::Coins, coins, "ad_break"));
    co_await LoadingScreen::HideInstance();
    if (shouldGrantCoins) co_await FlyUpText::Play(game::KnownETs::Coins, coins);
}

} // namespace client
