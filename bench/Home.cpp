// Measures how fast the home screen opens and updates if every feature shows something there. Drawing is not included.
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "economy/crowns_chest/CrownsChestCarouselItem.h"
#include "lobby/home/LobbyScene.h"
#include "match/practice/PracticeStarter.h"
#include "ui/places/HomeEntries.h"
#include "ui/tabs/TabButton.h"
#include "ui/UIManager.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

/// A running game whose home screen has an entry in every place for cards, shortcuts and tabs.
class FullHome : public RunningGame {
public:
    FullHome() {
        FillAll();
        Wait(ServiceLocator::UI->LoadScene(UIManager::HomeScene, {}, false));
        RunUntilIdle();
    }
    template <class T> void Wait(platform::Task<T> task) {
        while (!task.IsReady()) engine->Step();
    }
    LobbyScene& Scene() { return dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene()); }

private:
    template <class Place> static void Fill(auto fill) {
        for (int i = 0; i < int(Place::End); ++i)
            if (!HomeEntries::Get().IsFilled(Place(i))) fill(Place(i));
    }
    static void FillAll() {
        HomeEntries& home = HomeEntries::Get();
        Fill<HomeCard>([&](HomeCard place) {
            home.AddEntry<CrownsChestCarouselItem>(place, "UI/Carousel/CrownsChestCarouselItem");
        });
        Fill<HomeShortcut>([&](HomeShortcut place) {
            home.AddButton(place, {.icon = "Art/Icons/Gift", .textKey = "home_play", .open = [] {}});
        });
        for (const auto& [tab, layout] : {std::pair(HomeTab::Achievements, "UI/Lobby/Tabs/Achievements"),
                                          {HomeTab::Leagues, "UI/Lobby/Tabs/Leagues"},
                                          {HomeTab::Events, "UI/Lobby/Tabs/Events"},
                                          {HomeTab::RewardPass, "UI/Lobby/Tabs/RewardPass"}})
            if (!home.IsFilled(tab)) home.AddEntry<TabButton>(tab, layout);
    }
};

void OpenHome(benchmark::State& state) {
    FullHome home;
    double longest = 0;
    for (auto _ : state) {
        const double start = CpuMilliseconds();
        home.Wait(ServiceLocator::UI->LoadScene(UIManager::HomeScene, {}, false));
        longest = std::max(longest, CpuMilliseconds() - start);
    }
    state.counters["longest_ms"] = longest;
}
BENCHMARK(OpenHome)->Unit(benchmark::kMillisecond)->Iterations(50);

/// Measures checking which entries are visible. This runs in each frame in which commands ran, and twice a second.
void UpdateAllHomeEntries(benchmark::State& state) {
    FullHome home;
    for (auto _ : state) HomeEntries::Get().changed();
}
BENCHMARK(UpdateAllHomeEntries)->Unit(benchmark::kMicrosecond);

void IdleHomeFrame(benchmark::State& state) {
    FullHome home;
    for (auto _ : state) home.engine->Step();
}
BENCHMARK(IdleHomeFrame)->Unit(benchmark::kMicrosecond);

/// Opens and leaves a match repeatedly. Reports the longest frame of the animation, and the nodes and memory that leak.
void OpenAndLeaveMatch(benchmark::State& state) {
    FullHome home;
    const auto match = PracticeStarter::Begin("Easy", "bench");
    while (!match.IsReady()) home.engine->Step();
    const std::string id = match.Result()->UniqueId;
    double longest = 0, longestSlidingFrame = 0;
    const auto runTransition = [&](auto startTransition) {
        startTransition();
        home.engine->Step(); // lays out the board; this frame is not measured
        while (!home.Scene().InputEnabled()) {
            const double start = CpuMilliseconds();
            home.engine->Step();
            longestSlidingFrame = std::max(longestSlidingFrame, CpuMilliseconds() - start);
        }
    };
    const auto countNodes = [] { return double(std::ranges::count(platform::DumpScene(), '\n')); };
    double nodes = 0, memory = 0;
    int matches = 0;
    for (auto _ : state) {
        runTransition([&] { WrapErrors(home.Scene().OpenMatch(id)); });
        runTransition([&] { ServiceLocator::UI->OnEscapePressed(); });
        home.engine->RunUntilIdle(platform::Seconds(10));
        if (++matches == 100) memory = ResidentKilobytes(); // all caches are full by now, so later growth is a leak
        // The first match is only a warm-up, because it leaves nodes that later matches reuse.
        if (nodes == 0)
            nodes = countNodes();
        else
            longest = std::max(longest, longestSlidingFrame);
        longestSlidingFrame = 0;
    }
    state.counters["longest_frame_ms"] = longest;
    state.counters["more_nodes"] = countNodes() - nodes;
    state.counters["more_kB"] = ResidentKilobytes() - memory;
}
BENCHMARK(OpenAndLeaveMatch)->Unit(benchmark::kMillisecond)->Iterations(1000);

} // namespace
} // namespace client
