// Simulates evenings with many random events, such as matches, purchases, kills and network failures. After each
// evening, checks that no player has lost or gained anything without a reason. Run it with `tools/trial world [SEED
// [EVENINGS]]`. The same seed repeats the same evening.
#include "game/world/World.h"

#include "app/util/Trial.h"
#include "backend/Community.h"
#include "content/ContentDates.h"
#include "game/ClickableButtons.h"
#include "lobby/home/LobbyScene.h"
#include "modes/letter_challenge/VaravRules.h"
#include "platform/core/Dates.h"
#include "platform/core/TestDate.h"
#include "platform/input/Input.h"
#include "services/social/teams/TeamManager.h"
#include "social/teams/GameTeamManager.h"
#include "state/PuzzleDates.h"

#include <gtest/gtest-spi.h>

namespace client {

// --- The players

namespace {

backend::Settings RulesOfEvenings() {
    backend::Settings settings = SettingsWithCommunity(TestServiceSettings());
    for (int i = 0; i < 3; ++i)
        settings.promoCodes[fmt::format("GEMS{}", i)] = fmt::format("e_resource_gems,{}", Ledger::gemsInCode);
    return settings;
}

/// Breaks two streaks: the player did not play yesterday, but can still restore the streaks for coins.
void MissADay(game::Player& record) {
    const auto now = GameTime::Now();
    game::VaravState& letters = *record.mutable_varav_state();
    letters.set_streak(5);
    letters.set_last_day_index(game::VaravDay(now) - 2);
    game::SoloGameMetaState& crosswords = *record.mutable_solo_game_state()->mutable_meta_state();
    crosswords.set_current_streak(5);
    crosswords.set_last_played_day_in_streak(game::LocalDayNumber(now) - 2);
    *crosswords.mutable_streak_expires_after() =
        game::FromDateTime(platform::GetStartOfDay(platform::ToLocalTime(now)), game::DateType_Local);
}

} // namespace

World::World(int count, EveningTotals& sum) : TestService(RulesOfEvenings()), counts(sum) {
    driver.timeout = platform::Seconds(.5);
    sales.BeginRecording();
    Open();
    BeginGame();
    for (int i = 0; i < count; ++i) friends.push_back(std::make_unique<Friend>(*engine, host.Address()));
    // When the tablet asks which of two saves to continue, the player always chooses the tablet's own save.
    tablet.choose = [this](const game::Player& there, const game::Player& here) {
        actionLog.Choose(there, here);
        isPlayedElsewhere = true;
        return true;
    };
    AwaitResult(*engine, ServiceLocator::Teams->CreateTeam({.Name = "Sparrows", .Emblem = "Emblem_01"}));
    if (const Team* team = ServiceLocator::Teams->MyTeam())
        for (const auto& one : friends) AwaitResult(*engine, one->Online().social->Teams->JoinTeam(team->TeamId, 0, 0));
}

void World::BeginGame() {
    account = GameState::GameAccountId;
    passwordCount = 0;
    actionLog = {};
    UnlockByTurns(1000);
    game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, 500, GameTime::Now(),
                        game::GrantContextType::Admin);
    GiveCoins(500);
    MissADay(GameState::Player->record);
    RecordPlayerAction();
    SuspendAndUpload();
    engine->Resume();
    TryRunUntilIdle();
    ledger = {};
}

void World::Open() {
    engine.reset();
    engine = std::make_unique<platform::Engine>();
    StartGame(*engine);
    engine->AddPhaseCallback(platform::FramePhase::Input,
                             [this, former = std::weak_ptr<AnalyticsManager>()](auto) mutable {
                                 // Detects that the game has restarted, because each restart creates a new
                                 // AnalyticsManager.
                                 const std::shared_ptr now = ServiceLocator::Analytics;
                                 if (now && former.lock() != now) OnStart();
                                 former = now;
                             });
    TryRunUntilIdle(platform::Seconds(60));
}

void World::OnStart() {
    if (std::exchange(isPlayedElsewhere, false)) ledger.AddPossibleSave(tablet.record);
    ledger.Listen(*ServiceLocator::Analytics);
}

bool World::IsAtHome() const {
    if (!ServiceLocator::UI || ServiceLocator::UI->IsDialogOpen()) return false;
    const auto* scene = dynamic_cast<LobbyScene*>(&*ServiceLocator::UI->ActiveScene());
    return scene && scene->IsAtHome();
}

void World::TouchScreen() {
    platform::Input::Get().Press(0, {1, 1});
    platform::Input::Get().Release(0);
    engine->Step();
}

bool World::ReturnHome() {
    for (int steps = 0; steps < 3 && !IsAtHome(); ++steps) {
        GoBack();
        TryRunUntilIdle(platform::Seconds(1));
    }
    TouchScreen();
    return IsAtHome();
}

void World::GoBack() {
    TouchScreen();
    if (ServiceLocator::UI) client::GoBack(driver);
}

void World::PressRandomButton(Random& dice) {
    if (AnswerIdentityDialogs(dice)) return;
    const auto all = FindClickableButtons();
    if (all.empty()) return;
    sales.RecordShownContents();
    platform::Input::Get().Press(0, PickRandom(all, dice).middle);
    engine->Step();
    platform::Input::Get().Release(0);
}

// --- Playing an evening

std::vector<std::string> World::Play(const Steps& steps) {
    testing::TestPartResultArray results;
    {
        const testing::ScopedFakeTestPartResultReporter reporter(
            testing::ScopedFakeTestPartResultReporter::INTERCEPT_ONLY_CURRENT_THREAD, &results);
        for (const Step& step : steps) {
            Do(step);
            if (!faults.empty()) return faults;
        }
        SettleAndReturnHome();
        EndAllMatches();
        ClaimPrizes();
        CheckTotals();
    }
    for (int i = 0; i < results.size(); ++i) faults.emplace_back(results.GetTestPartResult(i).message());
    return faults;
}

void World::Do(const Step& step) {
    SetClocks();
    if (IsOnline() && std::ranges::any_of(friends, &Friend::IsDisconnected))
        WithoutNetworkFaults([this] {
            for (auto& one : friends) one->Connect(*engine);
        });
    sales.RecordShownContents();
    Random dice(step.seed);
    const bool waitsForAction = dice.Next(4) > 0; // if false, the next action starts before this one has finished
    const int frames = dice.Next(40);
    try {
        step.event->run(*this, dice);
    } catch (const platform::DriveError&) { // the button is covered or does not exist
        GoBack();
    }
    for (int i = 0; i < frames && !waitsForAction; ++i) engine->Step();
    if (engine->IsQuitting()) Open();
    if (!waitsForAction) return;
    TryRunUntilIdle();
    CheckGame();
}

void World::CheckGame() {
    if (!IsGameRunning()) return;
    while (platform::MainLoop::Get().HasBackgroundWork()) {
        // This simulation runs faster than real time, so it has to wait for writes to the disk.
        engine->Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (GameState::Player->record.id() != lastCheckedRecord.id()) ledger.Forget();
    Add(ledger.FindFaults(*GameState::Player));
    lastCheckedRecord = GameState::Player->record;
    actionLog.RecordActions(lastCheckedRecord);
}

void World::SetClocks(platform::Seconds later) {
    host.SetClockOffset(backend::Id((platform::MainLoop::Get().RealTime() + later + clockError).count()));
}

// --- Playing many evenings

namespace {

std::vector<std::string> PlayEvening(int seed, const Steps& steps, EveningTotals& sum) {
    platform::MainLoop::Get().ResetClock();
    platform::SetTestDate(platform::TestNoon);
    backend::ServiceContext::SetTestDate(backend::Id(platform::ToUnixTime(platform::TestNoon)));
    Random::Shared() = Random(seed);
    return World(1 + seed % 3, sum).Play(steps);
}

std::string Describe(const Steps& steps) {
    std::string text;
    for (const Step& step : steps) text += fmt::format("  {} ({})\n", step.event->name, step.seed);
    return text;
}

const Trial world("world", 1, 2000, [](int seed, int evenings) {
    // The seeds 0 and 1 are part of every test run. To save time, their evenings have fewer steps.
    const int length = seed > 1 ? 25 : 10;
    int failed = 0;
    EveningTotals sum;
    for (int evening = seed; evening < seed + evenings; ++evening) {
        const Steps steps = GenerateSteps(evening, length);
        const auto faults = PlayEvening(evening, steps, sum);
        if (faults.empty()) continue;
        // Print the faults now, because reducing the steps takes a while.
        fmt::print("evening {}: {}\n", evening, fmt::join(faults, "; "));
        std::fflush(stdout);
        const Steps minimalSteps = MinimizeFailure(steps, [evening](const Steps& shorter) {
            EveningTotals unusedTotals;
            return !PlayEvening(evening, shorter, unusedTotals).empty();
        });
        ADD_FAILURE() << fmt::format("{}\nThe evening {} still fails with\n{}", fmt::join(faults, "\n"), evening,
                                     Describe(minimalSteps));
        if (++failed == 5) break;
    }
    fmt::print("{} matches, {} with stakes, {} of them won or lost, {} purchases, {} rewards for help, {} actions\n",
               sum.matches, sum.stakesMatches, sum.won, sum.sold, sum.helps, sum.actions);
    constexpr int minEvenings = 100;
    if (evenings >= minEvenings && !failed) EXPECT_GE(sum.matches, evenings / 4) << "too few matches are played";
    return fmt::format("{} evenings", evenings);
});

TEST(EveningTest, RobinPlaysAMatchWithAFriend) {
    const auto event =
        std::ranges::find(robinEvents, std::string_view("Robin plays to the end"), &SimulatedEvent::name);
    EveningTotals counts;
    EXPECT_EQ(PlayEvening(1, {{&*event, 1}}, counts), std::vector<std::string>());
    EXPECT_EQ(counts.matches, 1);
}

} // namespace

} // namespace client
