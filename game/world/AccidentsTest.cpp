// The failures that World can simulate: lost answers and data, changed events, wrong clocks and bad connections.
#include "game/world/World.h"

#include "game/KillGame.h"
#include "platform/core/Dates.h"
#include "platform/core/TestDate.h"
#include "state/PuzzleDates.h"

namespace client {

void World::KillAndRestart() {
    client::KillGame(engine, phones[0].folder);
    sales.BeginRecording();
    ledger.RecordKill();
    Open();
}

void World::KillService() {
    const TempFolder disk;
    host.CopyTo(disk.Path());
    host.RestoreFrom(disk.Path());
    SetClocks();
    SetNetworkFaults(networkFault);
}

void World::BackUpData() {
    passwordCountInBackup = passwordCount;
    backup.emplace();
    host.CopyTo(backup->Path());
}

void World::RestoreData() {
    // Does not restore a backup from before the last change of password, since the player could not sign in afterwards.
    if (!IsOnline() || !backup || passwordCountInBackup != passwordCount) return;
    SetNetworkFaults({});
    // Loads all match results first, because the restored service may no longer have them.
    for (auto& one : friends) one->RecordMissedResults(*engine);
    if (ServiceLocator::Social) AwaitResult(*engine, ServiceLocator::Social->Matches->RefreshMatches(true));
    TryRunUntilIdle();
    host.RestoreFrom(backup->Path());
    wasRestored = true;
    SetClocks();
}

/// Removes a random event, or changes the schedule of an event or of the league. Checks that this does not affect
/// events and seasons that have already begun.
void World::ChangeEvents(Random& dice) {
    const auto findStartedRuns = [this] {
        std::set<std::tuple<backend::Id, backend::Id, backend::Id, std::string>> runs;
        host.Do([&](backend::Service& service) {
            backend::ServiceContext& world = service.GetContext();
            for (const backend::Id id : world.data.All<backend::Id>("SELECT event FROM event_entry"))
                if (const auto run = world.ruleHistory.Find("Events", id / 100'000).FindRun(id % 100'000);
                    run && run->starts <= world.Now())
                    runs.emplace(id, run->starts, run->ends, json::serialize(*run->rules));
            const auto season = world.ruleHistory.Find("League").LastRun(world.Now());
            runs.emplace(season->number, season->starts, season->ends, json::serialize(*season->rules));
        });
        return runs;
    };
    const auto before = findStartedRuns();
    const int event = dice.Next(1000), member = dice.Next(4), days = dice.Next(1, 20);
    host.ChangeSettings([&](backend::Settings& files) {
        json::array& events = files.community.at("Events").as_array();
        const std::size_t eventIndex = std::size_t(event) % (events.size() + 1);
        if (eventIndex == events.size())
            files.community.at("League").at("RecurSeconds") = days * backend::day;
        else if (member == 3)
            events.erase(events.begin() + eventIndex);
        else
            events[eventIndex].at(std::array{"FirstStart", "RepeatSeconds", "LengthSeconds"}[std::size_t(member)]) =
                days * backend::day + (member ? 0 : backend::Id(platform::ToUnixTime(platform::TestNoon)));
    });
    Expect(std::ranges::includes(findStartedRuns(), before), "a running event has changed");
}

void World::SetNetworkFaults(std::function<void(backend::ServiceHost&)> configureFaults) {
    host.Recover();
    host.InjectFaults(0, 0);
    networkFault = std::move(configureFaults);
    if (networkFault) networkFault(host);
}

void World::WithoutNetworkFaults(const std::function<void()>& work) {
    const auto previousFault = std::exchange(networkFault, {});
    SetNetworkFaults({});
    work();
    SetNetworkFaults(previousFault);
}

void World::SuspendGame(platform::Seconds time) {
    engine->Pause();
    SetClocks(time);
    engine->Resume(time);
}

void World::PassMidnight() {
    if (!ServiceLocator::Time) return;
    const auto now = GameTime::Now();
    platform::MainLoop::Get().AdvanceSuspended(platform::Seconds(game::NextLocalMidnight(now) - now) +
                                               platform::Seconds(1));
    SetClocks();
}

void World::SetClockError(platform::Seconds error) {
    clockError = error;
    SetClocks();
    KillAndRestart(); // restarts the game, because it requests the time at startup
}

namespace {

void LoseAnswers(World& world, Random& dice) {
    constexpr std::array actions{
        "Social/Match/DepositStakes",  "Social/Match/CreateCustomMatch", "Social/Match/StartMatch",
        "Social/Match/PassTurn",       "Social/Match/ConcedeMatch",      "Storage/StorageSession",
        "Social/Team/ClickRequest",    "Social/Team/ClaimRequest",       "Social/Team/Create",
        "PromoCodes/PromoCode",        "Social/Event/ClaimRewards",      "Social/League/ClaimRewards",
        "Social/League/IncrementScore"};
    const char* action = PickRandom(actions, dice);
    const int times = dice.Next(1, 4);
    dice.Next(2) ? world.host.LoseAnswers(action, times) : world.host.Fail(action, times);
}

/// Selects new network conditions: random failures, a service that fails permanently after some requests, or no
/// failures.
void ChangeNetwork(World& world, Random& dice) {
    const int seed = dice.Next(1 << 30);
    switch (dice.Next(4)) {
    case 0: return world.SetNetworkFaults([seed](backend::ServiceHost& host) { host.InjectFaults(seed, 25); });
    case 1: return world.SetNetworkFaults([seed](backend::ServiceHost& host) { host.FailAfter(seed % 30, 503); });
    default: return world.SetNetworkFaults({});
    }
}

} // namespace

const std::vector<SimulatedEvent> accidents = {
    {"the game is killed", 2, [](World& world, Random&) { world.KillAndRestart(); }},
    {"the service is killed", 1, [](World& world, Random&) { world.KillService(); }},
    {"the service's data is backed up", 1, [](World& world, Random&) { world.BackUpData(); }},
    {"the backup is restored", 1, [](World& world, Random&) { world.RestoreData(); }},
    {"the schedule of events changes", 1, [](World& world, Random& dice) { world.ChangeEvents(dice); }},
    {"the game is suspended for a while", 2,
     [](World& world, Random& dice) { world.SuspendGame(std::chrono::minutes(1 << dice.Next(13))); }},
    {"midnight passes", 1, [](World& world, Random&) { world.PassMidnight(); }},
    {"the device clock is changed", 1,
     [](World& world, Random& dice) {
         world.SetClockError(std::chrono::hours(dice.Next(3) * dice.Next(-1000, 1000)));
     }},
    {"responses are lost", 1, &LoseAnswers},
    {"the quality of the network changes", 2, &ChangeNetwork}};

} // namespace client
