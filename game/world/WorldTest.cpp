// Evenings on which everything happens at once, counted again from what was shown: `tools/trial world [SEED
// [EVENINGS]]`. The same seed plays the same evening again.
#include "game/world/World.h"

#include "app/Restart.h"
#include "app/util/GameFile.h"
#include "app/util/Trial.h"
#include "backend/Blobs.h"
#include "game/ButtonsInReach.h"
#include "game/KilledGame.h"
#include "lobby/home/LobbyScene.h"
#include "match/records/MatchRecords.h"
#include "platform/core/Dates.h"
#include "platform/core/TestDate.h"
#include "platform/input/Input.h"
#include "platform/widgets/TextField.h"
#include "services/identity/UserAccountManager.h"
#include "social/account/AccountCommands.h"
#include "social/account/AccountCreationFlow.h"
#include "state/ISimulationManager.h"

#include <gtest/gtest-spi.h>

namespace client {

// --- The people

namespace {

constexpr auto address = "robin@example.org";

backend::Settings RulesOfEvenings() {
    backend::Settings settings = RulesOfTrials();
    for (int i = 0; i < 3; ++i)
        settings.promoCodes[fmt::format("GEMS{}", i)] = fmt::format("e_resource_gems,{}", Ledger::gemsInCode);
    return settings;
}

} // namespace

World::World(int count, Counts& sum) : TestService(RulesOfEvenings()), counts(sum) {
    driver.patience = platform::Seconds(.5);
    sales.Follow();
    Open();
    account = GameState::GameAccountId;
    HavePlayed(1000);
    game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, 500, GameTime::Now(),
                        game::GrantContextType::Admin);
    GameState::Player->pendingEvents.clear(); // nobody hears of what no command does
    Solve();
    PutAway();
    engine->Resume();
    Rest();
    for (int i = 0; i < count; ++i) friends.push_back(std::make_unique<Friend>(*engine, host.Address()));
    ledger.Forget();
    tablet.choose = [this](const game::Player& there, const game::Player& here) {
        games.Choose(there, here); // he stays with what he has before him
        isPlayedElsewhere = true;
        return true;
    };
}

void World::Open() {
    engine.reset();
    engine = std::make_unique<platform::Engine>();
    StartGame(*engine);
    engine->At(platform::Moment::Input, [this, former = std::weak_ptr<AnalyticsManager>()](auto) mutable {
        const std::shared_ptr now = ServiceLocator::Analytics; // another one after each restart
        if (now && former.lock() != now) OnStart();
        former = now;
    });
    Rest(platform::Seconds(60));
}

void World::OnStart() {
    if (std::exchange(isPlayedElsewhere, false)) ledger.Forget(); // that game may go on
    ledger.Listen(*ServiceLocator::Analytics);
}

bool World::IsAtHome() const {
    if (!ServiceLocator::UI || ServiceLocator::UI->IsDialogOpen()) return false;
    const auto* scene = dynamic_cast<LobbyScene*>(&*ServiceLocator::UI->ActiveScene());
    return scene && scene->IsAtHome();
}

void World::Touch() {
    platform::Input::Get().Press(0, {1, 1});
    platform::Input::Get().Release(0);
    engine->Step();
}

bool World::BeginsAtHome() {
    const bool isAtHome = IsAtHome();
    isAtHome ? Touch() : GoBack();
    return isAtHome;
}

void World::GoBack() {
    Touch();
    if (ServiceLocator::UI) ServiceLocator::UI->OnEscapePressed();
}

void World::TouchSomething(Random& dice) {
    if (AnswerAboutHimself(dice)) return;
    const auto all = FindButtonsInReach();
    if (all.empty()) return;
    platform::Input::Get().Press(0, PickRandom(all, dice).middle);
    engine->Step();
    platform::Input::Get().Release(0);
}

bool World::AnswerAboutHimself(Random& dice) {
    if (driver.IsShown("SignInAgainDialog")) {
        driver.Find("SignInAgainDialog/PasswordText")->Get<platform::TextField>()->SetText(Password());
        driver.Tap("SignInAgainDialog/submit");
        return true;
    }
    if (!driver.IsShown("TwoGamesDialog")) return false;
    const bool staysHere = dice.Next(2);
    const game::Player elsewhere = InCloud();
    staysHere ? games.Choose(lastSeen, elsewhere) : games.Choose(elsewhere, lastSeen);
    if (!staysHere) ledger.Forget();
    driver.Tap(staysHere ? "TwoGamesDialog/here" : "TwoGamesDialog/elsewhere");
    return true;
}

game::Player World::InCloud() {
    game::SaveState state;
    game::Player player;
    host.Do([&](backend::Service& service) {
        const auto bytes = ReadBlob(service.GetWorld(), {account, "GameSave", GetSaveSettings().blobName});
        state.ParseFromString(bytes.value_or(""));
    });
    player.ParseFromString(state.pay_load_binary());
    return player;
}

void World::PutAway() {
    engine->Pause();
    for (int i = 0; i < 1000 && GoOnSending(platform::Seconds(.01)); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

void World::ChangePhones() {
    if (!passwords || !GameState::LoadComplete) return;
    PutAway();
    engine.reset();
    hasTwoPhones = true;
    std::swap(phones[0], phones[1]);
    platform::Devices::Use({phones[0]});
    sales.Follow();
    ledger.Forget();
    Open();
    if (!IsSignedIn()) WrapErrors(Enqueue(game::CreateFinalizeAccountSetupCommand())); // as a guest
}

void World::SayWhoHeIs() {
    const std::shared_ptr accounts = ServiceLocator::UserAccountManager;
    if (!BeginsAtHome() || !accounts) return;
    const bool isGuest = accounts->ActiveAccount() && !accounts->ActiveAccount()->HasActiveNonDeviceCredential();
    if (!isGuest) return;
    if (!passwords) {
        ++passwords;
        passwords = AwaitAnswer(*engine, accounts->AttachEmail(address, Password())).Successful;
        return;
    }
    const auto signIn = [](std::shared_ptr<UserAccountManager> accounts,
                           std::string password) -> platform::Errand<void> {
        const AccountResult result = co_await accounts->LoginToUserAccount(address, std::move(password));
        if (result.DidSwitchAccounts) co_await AccountCreationFlow::BeginAsAnother();
    };
    WrapErrors(signIn(accounts, Password()));
}

void World::ChangePassword() {
    const std::shared_ptr accounts = ServiceLocator::UserAccountManager;
    if (!passwords || !IsSignedIn() || !BeginsAtHome() || !accounts) return;
    AwaitAnswer(*engine, accounts->SendEmailRecovery(address));
    const std::string mails = ReadAllText(host.Outbox()).value_or("");
    const std::size_t mail = mails.rfind("token=");
    if (mail == std::string::npos) return;
    const auto read = [&](const char* name) {
        const std::size_t begin = mails.find(name, mail) + std::strlen(name);
        return mails.substr(begin, mails.find_first_of("&\"", begin) - begin);
    };
    ++passwords;
    const AccountResult changed =
        AwaitAnswer(*engine, accounts->ChangePasswordWithToken(read("token="), read("hash="), Password()));
    changed.Successful ? RestartGame() : void(--passwords);
}

void World::SetClockWrong(platform::Seconds error) {
    clockError = error;
    SetClocks();
    KillGame(); // which asks for the time when it starts
}

void World::Solve() {
    if (!GameState::LoadComplete) return;
    Touch();
    WrapErrors(EnqueueTogether({game::CreateSetFlagCommand(games.Next(), 1), game::CreateLogTurnTakenCommand({})}));
}

void World::PlayOnTablet(Random& dice) {
    if (!GameState::LoadComplete || !IsSignedIn()) return;
    const bool isNew = tablet.record.id() == 0; // and learns there who he is
    tablet.Play({game::CreateSetFlagCommand(games.Next(), 1)}, isNew || dice.Next(4) > 0);
    games.Look(tablet.record);
    isPlayedElsewhere = true;
}

// --- What happens

std::vector<std::string> World::Play(const Steps& steps) {
    testing::TestPartResultArray results;
    {
        const testing::ScopedFakeTestPartResultReporter reporter(
            testing::ScopedFakeTestPartResultReporter::INTERCEPT_ONLY_CURRENT_THREAD, &results);
        for (const Step& step : steps) {
            Do(step);
            if (!faults.empty()) return faults;
        }
        GetHome();
        EndAllMatches();
        CountAgain();
    }
    for (int i = 0; i < results.size(); ++i) faults.emplace_back(results.GetTestPartResult(i).message());
    return faults;
}

void World::Do(const Step& step) {
    SetClocks();
    for (auto& one : friends) one->Connect(*engine);
    Random dice(step.chance);
    const bool isSlow = dice.Next(4) > 0; // else the next thing happens before this one is over
    const int frames = dice.Next(40);
    try {
        step.deed->happen(*this, dice);
    } catch (const platform::DriveError&) { // covered, or gone meanwhile
        GoBack();
    }
    for (int i = 0; i < frames && !isSlow; ++i) engine->Step();
    if (engine->IsQuitting()) Open();
    if (!isSlow) return;
    Rest();
    Look();
}

void World::Look() {
    if (!GameState::Player || !GameState::LoadComplete) return;
    while (platform::MainLoop::Get().IsBusyElsewhere()) { // the disk has had seconds for it
        engine->Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (GameState::Player->record.id() != lastSeen.id()) ledger.Forget();
    Add(ledger.Look(*GameState::Player));
    lastSeen = GameState::Player->record;
    games.Look(lastSeen);
}

void World::SetClocks(platform::Seconds later) {
    host.SetClockOffset(backend::Id((platform::MainLoop::Get().RealTime() + later + clockError).count()));
}

void World::KillGame() {
    client::KillGame(engine, phones[0]);
    sales.Follow();
    ledger.Cut();
    Open();
}

void World::KillService() {
    const TempFolder disk;
    host.CopyTo(disk.Path());
    host.GoOnWith(disk.Path());
    SetClocks();
}

void World::CopyData() {
    passwordsInCopy = passwords;
    copy.emplace();
    host.CopyTo(copy->Path());
}

void World::PutDataBack() {
    if (!copy || passwordsInCopy != passwords) return; // else he could not sign in any more
    for (auto& one : friends) one->Look(*engine);      // who has heard how a match ended knows it from now on
    if (ServiceLocator::Social) AwaitAnswer(*engine, ServiceLocator::Social->Matches->RefreshMatches(true));
    Rest();
    host.GoOnWith(copy->Path());
    SetClocks();
}

void World::GoAway(platform::Seconds time) {
    engine->Pause();
    SetClocks(time);
    engine->Resume(time);
}

// --- The end of the evening

void World::GetHome() {
    host.Restart(); // it has no troubles any more
    clockError = {};
    SetClocks();
    Rest();
    const auto lookAtTablet = [&] { // what he has done there without a connection
        const bool canLook = GameState::LoadComplete && IsSignedIn();
        if (canLook) tablet.Open();
        isPlayedElsewhere |= canLook;
        return canLook;
    };
    const bool hasLooked = lookAtTablet();
    KillGame();
    ComeHome();
    for (int phone = 0; phone < 2 && hasTwoPhones; ++phone) { // and on the other one
        ChangePhones();
        ComeHome();
        if (IsSignedIn()) continue;
        SayWhoHeIs();
        Rest();
        ComeHome();
    }
    Expect(IsSignedIn(), "he is still a guest");
    if (hasLooked || !lookAtTablet()) return;
    KillGame();
    ComeHome();
}

void World::ComeHome() {
    Random dice(1);
    for (int i = 0; i < 30 && !IsAtHome(); ++i) {
        try {
            if (!AnswerAboutHimself(dice)) driver.IsShown("QuietButton") ? driver.Tap("QuietButton") : GoBack();
        } catch (const platform::DriveError&) { // just gone
        }
        Rest();
    }
    std::vector<std::string> seen;
    for (const auto& [button, middle] : FindButtonsInReach()) seen.push_back(button->node->Path());
    Expect(IsAtHome(), fmt::format("Robin does not get home, he can touch: {}", fmt::join(seen, ", ")));
    Look();
}

/// Somebody gives up wherever they still play.
void World::EndAllMatches() {
    for (auto& one : friends) {
        one->Connect(*engine);
        one->Look(*engine);
        const auto all = one->Online().matches->AllMatches();
        for (const auto& [id, match] : all)
            if (!match.IsComplete()) one->GiveUp(*engine, match);
    }
    AwaitAnswer(*engine, ServiceLocator::Social->Matches->RefreshMatches(true));
    Rest();
    Look();
    for (auto& one : friends) {
        one->Look(*engine);
        for (const auto& [id, match] : one->Online().matches->AllMatches()) {
            const Match* his = ServiceLocator::Social->Matches->Find(id);
            counts.matches += match.TurnCount > 1;
            Expect(match.IsComplete(), "a match goes on without end");
            Expect(!his || (his->WinningPlayers == match.WinningPlayers && his->TurnCount == match.TurnCount),
                   "a match ended otherwise for him than for his friend");
        }
    }
}

void World::CountAgain() {
    const game::Player& robin = GameState::Player->record;
    std::map<std::string, int> balances; // by match: what all have won there
    for (const auto& [id, table] : robin.high_stakes().matches()) balances[id] += Ledger::GainAt(table);
    for (const auto& one : friends)
        for (const auto& [id, table] : one->Tables()) {
            balances[id] += table.won - table.paid;
            counts.won += table.won != table.paid;
        }
    counts.tables += int(balances.size());
    for (const auto& [id, gems] : balances)
        Expect(gems == 0, fmt::format("{} gems were made or lost at a table", gems));

    sales.CountAgain();
    for (const auto& [product, count] : sales.Counts()) {
        const int came = game::GetIAPPackagePurchasedCount(*GameState::Player, product);
        counts.sold += came;
        Expect(came == count,
               fmt::format("{} was sold {} times and came {} times", game::ET::GetName(product), count, came));
    }
    Expect(robin.gems_purchased() == sales.Gems(),
           fmt::format("{} gems were sold and {} came", sales.Gems(), robin.gems_purchased()));
    const int gems = game::GetGems(*GameState::Player, GameTime::Now()), counted = Ledger::GemsCounted(robin);
    Expect(gems == counted + ledger.GemsOtherwise(),
           fmt::format("he has {} gems: {} bought, won and from codes, {} otherwise", gems, counted,
                       ledger.GemsOtherwise()));
    Add(games.CountAgain(robin));
    counts.deeds += games.Count();
}

// --- Evening after evening

namespace {

std::vector<std::string> PlayEvening(int seed, const Steps& steps, Counts& sum) {
    platform::MainLoop::Get().ResetClock();
    platform::SetTestDate(platform::TestNoon);
    backend::World::SetTestDate(backend::Id(platform::ToUnixTime(platform::TestNoon)));
    Random::Shared() = Random(seed);
    return World(1 + seed % 3, sum).Play(steps);
}

std::string Describe(const Steps& steps) {
    std::string text;
    for (const Step& step : steps) text += fmt::format("  {} ({})\n", step.deed->name, step.chance);
    return text;
}

const Trial world("world", 1, 2000, [](int seed, int evenings) {
    constexpr int length = 25;
    int failed = 0;
    Counts sum;
    for (int evening = seed; evening < seed + evenings; ++evening) {
        const Steps steps = DrawEvening(evening, length);
        const auto faults = PlayEvening(evening, steps, sum);
        if (faults.empty()) continue;
        fmt::print("evening {}: {}\n", evening, fmt::join(faults, "; ")); // shortening takes a while
        std::fflush(stdout);
        const Steps few = Shorten(steps, [evening](const Steps& fewer) {
            Counts again;
            return !PlayEvening(evening, fewer, again).empty();
        });
        ADD_FAILURE() << fmt::format("{}\nThe evening {} still fails with\n{}", fmt::join(faults, "\n"), evening,
                                     Describe(few));
        if (++failed == 5) break;
    }
    fmt::print("{} matches played, {} tables with gems, {} of them won or lost, {} purchases, {} deeds\n", sum.matches,
               sum.tables, sum.won, sum.sold, sum.deeds);
    return fmt::format("{} evenings", evenings);
});

} // namespace

} // namespace client
