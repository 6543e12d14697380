#include "platform/devices/AdNetwork.h"

#include "platform/devices/DeviceHost.h"

namespace platform {

namespace {

/// The course of a simulated full-screen ad: what the player does, and when and how often the network reports the
/// reward.
struct SimulatedViewing {
    bool finishes = true, clicks = false;
    bool ends = true; ///< false: the ad never reports its end
    int rewards = 1;  ///< how often the reward is reported
    /// How many seconds after the end of the ad the reward is reported; 0 to report it just before the end.
    double rewardLate = 0;
};
BOOST_DESCRIBE_STRUCT(SimulatedViewing, (), (finishes, clicks, ends, rewards, rewardLate))

json::object Arguments(AdFormat format, const std::string& unit) {
    return {{"format", json::value_from(format)}, {"unit", unit}};
}

} // namespace

Task<DeviceResult<bool>> AdNetwork::Start(std::string_view key, std::string_view userId,
                                          const std::vector<std::string>& units) {
    return bridge.Ask(
        "AdNetwork.Start",
        {{"key", RedactSecret(key)}, {"userId", RedactSecret(userId)}, {"units", json::value_from(units)}}, true);
}

void AdNetwork::Load(AdFormat format, std::string unit) { WrapErrors(LoadAndReport(format, std::move(unit))); }
int AdNetwork::Show(AdFormat format, std::string unit) {
    WrapErrors(ShowAndReport(format, std::move(unit), ++lastShowingId));
    return lastShowingId;
}

Task<> AdNetwork::LoadAndReport(AdFormat format, std::string unit) {
    const auto loaded = co_await bridge.Ask<AdInfo>("AdNetwork.Load", Arguments(format, unit), {});
    if (!loaded) {
        events({AdEvent::LoadFailed, format, unit, {}, loaded.error()});
        co_return;
    }
    loadedAds[unit] = *loaded;
    events({AdEvent::Loaded, format, unit, *loaded, {}});
}

Task<> AdNetwork::ShowAndReport(AdFormat format, std::string unit, int showingId) {
    const auto ad = loadedAds.extract(unit);
    const auto reportFailure = [&](const AdInfo& info, DeviceError error) {
        events({AdEvent::DisplayFailed, format, unit, info, std::move(error), showingId});
    };
    if (ad.empty()) {
        co_await NextFrame();
        reportFailure({}, {AdEvent::noFill, "not loaded"});
        co_return;
    }
    const AdInfo info = ad.mapped();
    const auto playback = bridge.Ask<SimulatedViewing>("AdNetwork.Show", Arguments(format, unit), {});
    co_await NextFrame();
    const auto report = [&](AdEvent::Kind kind) { events({kind, format, unit, info, {}, showingId}); };
    if (!playback.IsReady() || playback.Result()) report(AdEvent::Displayed);
    const auto outcome = co_await playback;
    if (!outcome) {
        reportFailure(info, outcome.error());
        co_return;
    }
    if (outcome->clicks) report(AdEvent::Clicked);
    if (!outcome->ends) co_return;
    report(AdEvent::RevenuePaid);
    const int rewards = format == AdFormat::Rewarded && outcome->finishes ? outcome->rewards : 0;
    const auto reportRewards = [&] {
        for (int i = 0; i < rewards; ++i) report(AdEvent::RewardEarned);
    };
    if (outcome->rewardLate <= 0) reportRewards();
    report(AdEvent::Hidden);
    if (outcome->rewardLate <= 0) co_return;
    co_await Wait(std::chrono::milliseconds(int(outcome->rewardLate * 1000)));
    reportRewards();
}

void AdNetwork::CreateView(AdFormat format, std::string unit, std::string position) {
    bridge.Send("AdNetwork.CreateView", Arguments(format, unit));
    views[std::move(unit)] = {format, std::move(position)};
}

void AdNetwork::ShowView(const std::string& unit) {
    bridge.Send("AdNetwork.ShowView", {{"unit", unit}});
    const auto view = views.find(unit);
    if (view == views.end() || std::exchange(view->second.isShown, true)) return;
    WrapErrors(LoadView(unit));
}

void AdNetwork::HideView(const std::string& unit) {
    bridge.Send("AdNetwork.HideView", {{"unit", unit}});
    if (const auto view = views.find(unit); view != views.end()) view->second.isShown = false;
}

void AdNetwork::ReportViewClicked(const std::string& unit) {
    if (const auto view = views.find(unit); view != views.end())
        events({AdEvent::Clicked, view->second.format, unit, {}, {}});
}

void AdNetwork::DestroyView(const std::string& unit) {
    bridge.Send("AdNetwork.DestroyView", {{"unit", unit}});
    views.erase(unit);
}

void AdNetwork::ReloadView(const std::string& unit) {
    if (views.contains(unit)) WrapErrors(LoadView(unit));
}

Task<> AdNetwork::LoadView(std::string unit) {
    const AdFormat format = views.at(unit).format;
    const auto loaded = co_await bridge.Ask<AdInfo>("AdNetwork.Load", Arguments(format, unit), {});
    if (!views.contains(unit)) co_return;
    if (!loaded) {
        events({AdEvent::LoadFailed, format, unit, {}, loaded.error()});
        co_return;
    }
    events({AdEvent::Loaded, format, unit, *loaded, {}});
    const auto view = views.find(unit);
    if (view != views.end() && view->second.isShown) events({AdEvent::RevenuePaid, format, unit, *loaded, {}});
}

float AdNetwork::BannerHeightInPixels(const DeviceFacts& facts) {
    constexpr float defaultWidth = -1, minPixels = 100;
    const float density = facts.dpi / 160, standardHeight = facts.isTablet ? 90 : 50;
    const float adaptiveHeight = std::max(BannerHeight(defaultWidth), BannerHeight(float(facts.screenWidth) / density));
    return std::max(density * std::max(adaptiveHeight, standardHeight), minPixels);
}

Task<DeviceResult<NativeAd>> AdNetwork::LoadNative(std::string_view unit, std::string_view creativeKind) {
    return bridge.Ask<NativeAd>("AdNetwork.LoadNative", {{"unit", unit}, {"creativeKind", creativeKind}}, {});
}

void AdNetwork::ReportNativeShown(std::string unit, const NativeAd& ad) {
    bridge.Send("AdNetwork.ShowNative", {{"unit", unit}});
    events({AdEvent::RevenuePaid, AdFormat::Native, std::move(unit), ad.info, {}});
}

Task<DeviceResult<std::string>> AdNetwork::RequestBid(std::string_view slot, int width, int height, bool isVideo) {
    return bridge.Ask<std::string>("AdNetwork.RequestBid",
                                   {{"slot", slot}, {"width", width}, {"height", height}, {"isVideo", isVideo}}, {});
}

Task<DeviceResult<AdNetwork::Advice>> AdNetwork::GetAdvice(AdFormat format) {
    return bridge.Ask<Advice>("AdNetwork.GetAdvice", {{"format", json::value_from(format)}}, {});
}

void AdNetwork::ReportToAdvisor(AdFormat format, const Advice& advice, std::string_view unit, bool loaded) {
    bridge.Send("AdNetwork.ReportToAdvisor", {{"format", json::value_from(format)},
                                              {"advice", json::value_from(advice)},
                                              {"unit", unit},
                                              {"loaded", loaded}});
}

} // namespace platform
