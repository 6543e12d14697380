// A year of journeys in a program that is killed again and again.
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TempFolder.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "modes/duel_journey/DuelJourneyManager.h"
#include "platform/core/MainLoop.h"
#include "simulation/LocalSimulationManager.h"
#include "state/Flags.h"
#include "state/Resources.h"

#include <csignal>
#include <sys/wait.h>

namespace client {
namespace {

constexpr int journeys = 52, levels = 3, reward = 15, firstId = 100;

DuelJourneyEvent EventOf(int number) {
    const auto now = GameTime::Now();
    DuelJourneyEvent event{firstId + number, now - std::chrono::hours(1), now + std::chrono::hours(1), {}, {}};
    event.config.lists.levels = {{100, levels, {}}};
    auto& coins = event.rewards.emplace_back();
    coins.set_grant_type(game::ResourceGrant);
    coins.set_grant_subject_id(game::KnownETs::Coins);
    coins.set_grant_amount(reward);
    return event;
}

/// Only the player with his commands and saves, and the journeys.
struct BareJourney {
    BareJourney(const std::filesystem::path& folder, const std::shared_ptr<EntityTemplateManager>& templates) {
        const auto commands = std::make_shared<game::CommandTable>();
        game::AddDuelJourneyCommands(*commands);
        game::AddDummyCommand(*commands);
        game::AddFlagCommands(*commands);
        ServiceLocator::Time = std::make_shared<TimeManager>();
        const auto simulation = std::make_shared<LocalSimulationManager>(
            commands, templates, SaveSettings{folder, "phrase", "salt", "blob", &GameTime::Now});
        ServiceLocator::SimulationManager = simulation;
        const auto player = simulation->Init(42, "1.2.005", nullptr);
        Go([&] { return player.IsReady(); });
        GameState::Player = player.Result().PlayerState;
        journey->Init();
        journey->SetEvents({EventOf(Current())});
    }
    ~BareJourney() {
        platform::MainLoop::Get().EndAllWaits();
        ServiceLocator::SimulationManager = nullptr;
        ServiceLocator::Time = nullptr;
        GameState::Player = nullptr;
        game::FindDuelJourneyGoal = [](std::int64_t) { return std::optional<game::DuelJourneyGoal>(); };
    }
    static void Go(const std::function<bool()>& isDone) {
        auto& loop = platform::MainLoop::Get();
        for (int frame = 0; frame < 1000 && !isDone(); ++frame) {
            loop.Advance(platform::Seconds(1. / 60));
            loop.RunDue();
            loop.RunReady();
        }
        if (!isDone()) throw std::runtime_error("the journey stands still");
    }
    template <class T> static void Await(platform::Task<T> task) {
        Go([&] { return task.IsReady(); });
    }
    static const game::DuelJourneyLocalState& State() { return GameState::Player->record.duel_journey_local_state(); }
    static int Current() {
        return State().event_id() < firstId ? 0 : int(State().event_id()) - firstId + State().rewards_claimed();
    }
    static int Coins() { return game::GetCoins(*GameState::Player, GameTime::Now()); }

    /// A duel, and what follows from it.
    void PlayOn(std::mt19937& random) {
        if (State().rewards_claimed()) journey->SetEvents({EventOf(Current())}); // the week is over
        if (journey->CanClaimRewards())
            Await([](DuelJourneyManager& of) -> platform::Task<void> { co_await of.ClaimRewards(); }(*journey));
        else if (journey->GetState().lives_left() <= 0)
            Await(journey->GiveUp());
        else
            Await(Enqueue(game::CreateDuelJourneyMatchFinishedCommand(journey->GetEventInstanceId(), random() % 4 > 0,
                                                                      random() % 4 == 0)));
    }
    std::shared_ptr<DuelJourneyManager> journey = std::make_shared<DuelJourneyManager>();
};

/// Each reward comes once, and nothing is gone that was on the disk.
const Trial killedJourneys("journeys_cut_by_kills", 8, 200, [](int seed, int kills) {
    const TempFolder folder;
    const auto templates = PackedTemplates();
    std::mt19937 random(seed);
    int least = 0;
    for (int i = 0; i < kills; ++i) {
        int told[2];
        if (pipe(told)) throw std::runtime_error("no pipe");
        const pid_t child = fork();
        if (child == 0) {
            BareJourney played(folder.Path(), templates);
            std::mt19937 luck(seed + i);
            for (int duels = 0; played.Current() < journeys; ++duels) {
                played.PlayOn(luck);
                const int saved = played.Current();
                if (duels % 5 == 0 && ServiceLocator::SimulationManager->ForceSave())
                    (void)!write(told[1], &saved, sizeof saved);
            }
            _exit(0);
        }
        close(told[1]);
        int saved = 0;
        if (read(told[0], &saved, sizeof saved) == sizeof saved) least = std::max(least, saved);
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 20'000));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(told[0], &saved, sizeof saved) == sizeof saved) least = std::max(least, saved);
        close(told[0]);
        const BareJourney found(folder.Path(), templates);
        EXPECT_GE(found.Current(), least);
    }
    BareJourney played(folder.Path(), templates);
    const int before = played.Coins() - reward * played.Current();
    while (played.Current() < journeys) played.PlayOn(random);
    int beaten = 0;
    for (const auto& [boss, times] : GameState::Player->record.duel_journey_boss_counts()) beaten += times;
    EXPECT_EQ(beaten, journeys);
    EXPECT_EQ(played.Coins() - before, reward * journeys);
    EXPECT_EQ(before, game::GetCoins(game::LivePlayer(templates), GameTime::Now())) << "paid while it was killed";
    return fmt::format("{} journeys, {} kills, {} coins", journeys, kills, played.Coins() - before);
});

} // namespace
} // namespace client
