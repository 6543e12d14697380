// Plays weeks of events on two devices with an unreliable network.
#include "app/util/Trial.h"
#include "game/GameTest.h"
#include "modes/events/EventPrizes.h"
#include "modes/events/GameEventManager.h"
#include "modes/tourney/WeekendPointsTourneyManager.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"

namespace client {

namespace {

class EventWeeks : protected TestService, public GameTest {
public:
    explicit EventWeeks(int seed) : TestService(SettingsWithCommunity()), seed(seed), random(seed) {
        host.Do([this](backend::Service& service) {
            auto& context = service.GetContext();
            firstOffset = monday - context.Now();
        });
    }

    std::string Play(int weeks) {
        for (int week = 0; week < weeks; ++week) {
            for (int day = 0; day < 7; ++day)
                for (int device : {0, 1}) PlayDay(week * 7 + day, device);
            CompareRankings(week * 7 + 6);
        }
        host.InjectFaults(0, 0);
        extraFrames = 400;
        int prizes = 0;
        for (int device : {0, 1}) {
            StartOn(device, weeks * 7 + 1, 12);
            ClaimAll();
            prizes += CountPrizes(device);
        }
        return fmt::format("{} weeks, {} points, {} prizes", weeks, points, prizes);
    }

private:
    static constexpr backend::Id monday = 1'767'571'200 + 70 * 7 * 24 * 60 * 60;
    struct DeviceState {
        TempFolder folder;
        std::map<std::int64_t, int> pointsByEvent; // points earned, by event id
        std::set<std::int64_t> rankedEvents;       // ids of those events whose ranking has prizes
    };

    void TestBody() override {}

    void StartOn(int device, int day, int hour) {
        host.SetClockOffset(firstOffset + (day * 24 + hour) * backend::Id(3600));
        engine.reset();
        platform::Devices::Use({deviceStates[device].folder.Path()});
        Start();
        if (GameState::Player && GameState::Player->record.turns_completed() < 60) UnlockByTurns(60);
    }

    void PlayDay(int day, int device) {
        const int daySeed = seed + day * 2 + device;
        host.InjectFaults(daySeed, 30);
        StartOn(device, day, 10 + device);
        // If no events were loaded, the service was unreachable. Starts the game again without network faults.
        if (!ServiceLocator::Events || ServiceLocator::Events->GetActiveEvents().empty()) {
            host.InjectFaults(0, 0);
            StartOn(device, day, 10 + device);
            host.InjectFaults(daySeed, 30);
        }
        // Uses a fixed seed for each visit, so that the player earns the same points in every run of the test.
        random = Random(daySeed);
        ClaimAll();
        for (int rounds = random.Next(1, 4); rounds > 0; --rounds) {
            for (const EventInstance& event : ServiceLocator::Events->GetActiveEvents()) {
                if (event.Type != EventType::Global && event.Type != EventType::Solo) continue;
                const int newPoints = random.Next(1, 9);
                ServiceLocator::Events->ForceRegisterAndScore(event, newPoints);
                RecordScore(device, event, newPoints);
            }
            const int turnPoints = random.Next(1, 30);
            if (ServiceLocator::WeekendPointsTourney->TryScore(turnPoints))
                RecordScore(device, *ServiceLocator::WeekendPointsTourney->FindRegisteredEvent(), turnPoints);
            for (int frames = random.Next(40); frames > 0; --frames) engine->Step();
        }
    }

    void RecordScore(int device, const EventInstance& event, int newPoints) {
        deviceStates[device].pointsByEvent[event.UniqueId] += newPoints;
        if (event.Type != EventType::Solo && !event.PrizeTiers.empty())
            deviceStates[device].rankedEvents.insert(event.UniqueId);
        points += newPoints;
    }

    /// Claims all unclaimed prizes, each twice.
    void ClaimAll() {
        for (int taps = 0; taps < 2; ++taps) {
            for (const EventInstance& event : FindUnclaimedEvents()) WrapErrors(ClaimEventPrize(event));
            for (const EventInstance& event : FindEventsWithUnclaimedGoals()) WrapErrors(ClaimEventGoals(event));
        }
        for (int frames = random.Next(60) + extraFrames; frames > 0; --frames) engine->Step();
    }

    /// Checks that both devices show the same rankings, and that these include all points earned.
    void CompareRankings(int day) {
        host.InjectFaults(0, 0);
        std::map<std::int64_t, std::vector<std::pair<std::int64_t, int>>> rankings[2];
        // In the first round, both devices send all their points. The rankings of the second round are compared.
        for ([[maybe_unused]] int round : {0, 1})
            for (int device : {0, 1}) {
                StartOn(device, day, 22);
                rankings[device].clear();
                for (const EventInstance& event : ServiceLocator::Events->GetActiveEvents()) {
                    if (!deviceStates[device].pointsByEvent.contains(event.UniqueId)) continue;
                    const auto board = ServiceLocator::Social->Events->GetLeaderboardForEvent(event);
                    RunUntilIdle();
                    ASSERT_TRUE(board.Result() && board.Result()->Me) << event.TemplateName;
                    EXPECT_EQ(board.Result()->Me->Score, deviceStates[device].pointsByEvent[event.UniqueId])
                        << event.TemplateName << " of " << device << " on day " << day;
                    for (const auto& member : board.Result()->Members)
                        rankings[device][event.UniqueId].emplace_back(member.PlayerId, member.Score);
                }
            }
        for (const auto& [event, ranking] : rankings[0])
            if (rankings[1].contains(event)) EXPECT_EQ(ranking, rankings[1][event]) << event;
    }

    /// Returns the number of claimed event results and goals. The player's record logs each claim in one line, so a
    /// repeated line would mean that a prize was granted twice.
    int CountPrizes(int device) {
        const auto& lines = GameState::Player->record.event_performance_log();
        EXPECT_EQ(std::set<std::string>(lines.begin(), lines.end()).size(), std::size_t(lines.size()));
        for (const std::int64_t event : deviceStates[device].rankedEvents)
            EXPECT_TRUE(Contains(GameState::Player->record.claimed_event_rewards(), event)) << event;
        EXPECT_TRUE(FindEventsWithUnclaimedGoals().empty());
        return lines.size();
    }

    const int seed;
    Random random;
    DeviceState deviceStates[2];
    backend::Id firstOffset = 0;
    int points = 0, extraFrames = 0;
};

const Trial eventWeeks("event_weeks", 1, 13, [](int seed, int rounds) { return EventWeeks(seed).Play(rounds); });

} // namespace
} // namespace client
