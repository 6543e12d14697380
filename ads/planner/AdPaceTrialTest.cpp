#include "app/util/Trial.h"
#include "game/CuriousPlayer.h"
#include "platform/devices/Devices.h"

namespace client {
namespace {

/// Plays whatever there is, and notes when ads come that he did not ask for.
class SeesAds : public CuriousPlayer {
public:
    explicit SeesAds(int seed) : CuriousPlayer(seed) {
        while (GameState::Player->record.turns_completed() < 30) ComeBackTomorrow(); // newcomers see none
    }
    std::vector<platform::Seconds> times;

private:
    void Look() override {
        for (const auto& call : platform::Devices::Get().desk.Calls())
            if (call.operation == "AdNetwork.Show" && call.arguments.at("format") == "Interstitial" &&
                (times.empty() || call.time > times.back()))
                times.push_back(call.time);
    }
};

const Trial adsOfAWeek("ads_of_a_week", 3, 280, [](int seed, int rounds) {
    constexpr int roundsADay = 40;
    SeesAds player(seed);
    const auto begin = platform::MainLoop::Get().RealTime();
    platform::Seconds played{0}, dayBegan = begin;
    for (int i = 1; i <= rounds; ++i) {
        player.Visit(10);
        if (i % roundsADay != 0 && i != rounds) continue;
        played += platform::MainLoop::Get().RealTime() - dayBegan;
        player.ComeBackTomorrow();
        dayBegan = platform::MainLoop::Get().RealTime();
    }
    platform::Seconds shortest(std::chrono::hours(24));
    for (std::size_t i = 1; i < player.times.size(); ++i)
        shortest = std::min(shortest, player.times[i] - player.times[i - 1]);
    EXPECT_GE(shortest, std::chrono::minutes(15));
    return fmt::format("{} ads in {:.0f} minutes on {} days, {:.1f} minutes apart at least", player.times.size(),
                       played.count() / 60, (rounds + roundsADay - 1) / roundsADay, shortest.count() / 60);
});

} // namespace
} // namespace client
