// Gems that players have paid into a match must never get lost or be paid out twice.
#include "match/lifecycle/PlayedMatches.h"

#include "app/util/Guid.h"
#include "app/util/Trial.h"
#include "backend/KilledService.h"
#include "game/GameTest.h"
#include "game/KillGame.h"
#include "match/lobby/MatchOpener.h"
#include "match/records/MatchRecords.h"
#include "services/identity/UserAccountManager.h"
#include "services/TestService.h"
#include "social/account/AccountCommands.h"
#include "social/account/AccountCreationFlow.h"
#include "state/ISimulationManager.h"

namespace client {
namespace {

using Player = OnlinePlayer;

constexpr std::string_view forgotten = "forgotten"; // marks matches that the service may lose when it is killed

/// A service that is killed at random, is unavailable for longer than a duel may last, and loses responses.
struct UnreliableService {
    explicit UnreliableService(int seed)
        : service(TestServiceSettings(),
                  {.beforeRestart =
                       [](const std::filesystem::path& folder) {
                           backend::Database data(folder / "service.db");
                           data.Run("UPDATE match SET expires = expires - 1000 WHERE expires > 0");
                           data.Run("DELETE FROM match WHERE json_extract(more, '$.GameMeta') = ?", forgotten);
                       },
                   .script =
                       [seed](int start) {
                           return backend::json::object{{"Seed", seed + start}, {"Trouble", start ? 10 : 0}};
                       }}) {}

    backend::KilledService service;
    ServiceRedirection asked{service.Address()};
};

/// Two players with an unreliable service. The game of the first player is also killed at random.
class GemsAtRisk : UnreliableService, GameTest {
public:
    explicit GemsAtRisk(int seed) : UnreliableService(seed), random(seed) {
        const auto startedAt = std::chrono::steady_clock::now();
        Start();
        const auto startDuration =
            std::chrono::ceil<std::chrono::milliseconds>(std::chrono::steady_clock::now() - startedAt);
        game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, initialGems, GameTime::Now(),
                            game::GrantContextType::Admin);
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
        expectedGems = Gems();
        account.SignIn();
        Connect();
        backend::ServiceClient ownAccount(service.Address());
        ownAccount.SignIn();
        const backend::json::object email{
            {"credentialType", 2}, {"credentialKey", address}, {"credentialValue", password}};
        ownAccount.Ask("Identity/AttachCredentials", {{"credentials", email}, {"appId", 47}});
        // The service runs for a random time before each kill, at most twice as long as the game needs to start. So the
        // game can start about every second time, even on a slow machine.
        service.KillAtRandom(seed, std::numeric_limits<int>::max(), int(2 * startDuration.count()));
    }

    /// Plays duels and matches for gems. In each scenario something else happens to the match.
    std::string Play(int rounds) {
        constexpr std::pair<const char*, void (GemsAtRisk::*)()> scenarios[] = {
            {"a duel", &GemsAtRisk::PlayDuel},
            {"a match for gems", &GemsAtRisk::PlayGemMatch},
            {"cancelled while the player reads the price", &GemsAtRisk::PayWhileMatchIsCancelled},
            {"won while the player clears the match list", &GemsAtRisk::ClearListAfterWin},
            {"given up", &GemsAtRisk::ConcedeMatch},
            {"forgotten by the service", &GemsAtRisk::PayForLostMatch},
            {"moved from a guest to an account", &GemsAtRisk::SignInKeepingGuestSave}};
        for (int i = 0; i < rounds && !HasFailure(); ++i) {
            const auto& [name, scenario] = scenarios[std::size_t(i) % std::size(scenarios)];
            SCOPED_TRACE(fmt::format("round {}, {}", i, name));
            (this->*scenario)();
            EndAllMatches();
            EXPECT_EQ(Gems(), expectedGems);
        }
        fmt::print("{} turns, {} given up, the service was killed {} times and the game {} times\n", totals.turns,
                   totals.conceded, service.KillCount(), kills);
        return fmt::format("{} rounds, the same on both sides, with the expected gems", rounds);
    }

private:
    static constexpr int stakes = 12, initialGems = 2000;
    static constexpr const char *address = "anna@example.org", *password = "secret";

    void TestBody() override {}
    static int Gems() { return game::GetGems(*GameState::Player, GameTime::Now()); }

    // --- Both sides

    /// Connects the game and the second player to the service. Retries until both are connected, since the test kills
    /// the service again and again.
    void Connect() {
        while (!OnlineMatches()) {
            WaitForService();
            Start();
        }
        me = {ServiceLocator::Social, ServiceLocator::Matches, ServiceLocator::Social->Me().PlayerId};
        for (other = nullptr; !other; WaitForService()) try {
                other = ConnectPlayer(*engine, account);
            } catch (const std::runtime_error&) {
            } // try again until the service runs
    }
    void KillAndRestart() {
        client::KillGame(engine, folder.Path());
        Start();
        Connect();
        ++kills;
    }
    /// Waits until an action of the player is done. In one of three cases, kills the game after at most 60 frames.
    template <class Action> void RunOrKillGame(Action action) {
        const bool isKilled = random.Next(3) == 0;
        for (int frames = isKilled ? random.Next(60) : 100'000; !action.IsReady() && frames > 0; --frames)
            engine->Step();
        if (isKilled) KillAndRestart();
    }
    /// Repeats a request of the other player until the service responds.
    Match RequestUntilAnswered(const std::function<MatchManager::ResponseTask(MatchManager& manager)>& request) {
        for (int tries = 0; tries < 1000; ++tries, WaitForService())
            if (const auto answer = AwaitResult(*engine, request(*other->social->Matches)); answer.NewMatch)
                return *answer.NewMatch;
        throw std::runtime_error("the service does not respond");
    }
    /// Adds the player's gain or loss in a match to the expected gems. Counts each match once, since it may still be
    /// listed later.
    void CountPayout(const Match& finished) {
        EXPECT_TRUE(finished.IsComplete());
        const bool isPaid = finished.HasCurrentPlayerDepositedStakes() && finished.HasOpponentDepositedStakes(),
                   hasWinner = !finished.WinningPlayers.empty() && !finished.WasDraw();
        if (countedMatchIds.insert(finished.UniqueId).second && isPaid && hasWinner && finished.OpponentId() == me.id)
            expectedGems += finished.HasWon() ? -stakes : stakes;
    }
    /// Concedes all matches that are not over, and waits until the game has collected the results. Then clears the
    /// match lists of both players.
    void EndAllMatches() {
        for (int tries = 0; tries < 1000; ++tries, WaitForService()) {
            Refresh(*engine, *other, true);
            const auto matches = other->social->Matches->AllMatches();
            const auto unfinished =
                std::ranges::find_if(matches, [](const auto& entry) { return !entry.second.IsComplete(); });
            if (unfinished == matches.end()) break;
            AwaitResult(*engine, other->social->Matches->ConcedeMatch(unfinished->first, {}, false));
        }
        for (const auto& [id, match] : other->social->Matches->AllMatches()) CountPayout(match);
        const auto isPayoutPending = [](const auto& entry) {
            return entry.second.has_deposited() && !entry.second.did_conclude();
        };
        int tries = 0;
        do {
            WaitForService();
            Refresh(*engine, me, true);
            RunUntilIdle();
        } while (std::ranges::any_of(GameState::Player->record.high_stakes().matches(), isPayoutPending) &&
                 ++tries < 100);
        for (Player* player : {&me, other.get()})
            while (!AwaitResult(*engine, player->social->Matches->ClearRecentMatches()).Successful) WaitForService();
    }

    /// Begins a match for gems. Returns none if the game was killed before the match began.
    std::optional<Match> Begin(std::string meta = {}) {
        RunOrKillGame(me.matches->Starter().CreateCustomMatch(
            other->id, "", {.difficulty = "Easy", .gameMeta = std::move(meta), .stakes = stakes}));
        Refresh(*engine, me);
        for (const auto& [id, match] : me.social->Matches->AllMatches())
            if (match.IsInProgress() && match.HasCurrentPlayerDepositedStakes()) return match;
        return std::nullopt;
    }
    /// Begins a match for gems, pays the other player's stake, and plays a turn for each player. Returns none if the
    /// game was killed before the match began.
    std::optional<Match> BeginWithBothTurns() {
        const auto match = Begin();
        if (!match) return std::nullopt;
        RequestUntilAnswered([&](MatchManager& manager) { return manager.DepositStakes(match->UniqueId, stakes); });
        for (Player* player : {&me, other.get()}) {
            Refresh(*engine, *player);
            PlayAndSendTurn(*engine, *player, *player->Find(match->UniqueId), random);
        }
        return match;
    }

    // --- Scenarios

    void PlayDuel() {
        PlayMatch(*engine, {&me, other.get()}, random, totals, {.format = "Duel"});
        EXPECT_FALSE(totals.last.TimedOut);
    }
    void PlayGemMatch() {
        PlayMatch(*engine, {&me, other.get()}, random, totals, {.stakes = stakes});
        EXPECT_FALSE(totals.last.TimedOut);
        CountPayout(*other->Find(totals.last.UniqueId));
        if (random.Next(2)) KillAndRestart(); // the game may not have collected the gems yet
    }
    void PayWhileMatchIsCancelled() {
        constexpr int maxChallenges = 10; // the service accepts no more per day
        if (challenges++ >= maxChallenges) return;
        const std::string tryId = NewGuid();
        const std::string id =
            RequestUntilAnswered([&](MatchManager& manager) {
                return manager.CreateCustomMatch(me.id, {.Difficulty = "Easy", .TryId = tryId, .Stakes = stakes});
            }).UniqueId;
        RequestUntilAnswered([&](MatchManager& manager) { return manager.DepositStakes(id, stakes); });
        while (!other->Find(id)->IsInProgress())
            AwaitResult<CreateMatchResult>(*engine, other->matches->Starter().StartMatch(
                                                        *other->Find(id), std::nullopt, {.difficulty = "Easy"}, false));
        while (!me.Find(id)) Refresh(*engine, me);
        const auto loading = LoadMatch(id);
        while (!driver.IsShown("BuyInButton") && !loading.IsReady()) engine->Step();
        const auto stepFrames = [&](int frames) {
            for (int left = random.Next(frames); left > 0; --left) engine->Step();
        };
        stepFrames(5);
        const auto cancelling = other->matches->Turns().ConcedeMatch(*other->Find(id), GivenUpBy::Nobody);
        stepFrames(50);
        try {
            driver.Tap("BuyInButton");
        } catch (const platform::DriveError&) {
        } // the match ended, so there is no button
        RunOrKillGame(cancelling);
        RunUntilIdle();
        CloseOpenDialogs();
    }
    void ClearListAfterWin() {
        const auto match = BeginWithBothTurns();
        if (!match) return;
        RequestUntilAnswered([&](MatchManager& manager) { return manager.ConcedeMatch(match->UniqueId, {}, false); });
        RunOrKillGame(me.social->Matches->ClearRecentMatches());
    }
    void ConcedeMatch() {
        if (const auto match = random.Next(2) ? BeginWithBothTurns() : Begin())
            RunOrKillGame(
                me.matches->Turns().ConcedeMatch(*match, random.Next(2) ? GivenUpBy::Player : GivenUpBy::Nobody));
    }
    void PayForLostMatch() {
        if (const auto match = Begin(std::string(forgotten)))
            for (; me.Find(match->UniqueId); Refresh(*engine, me, true)) WaitForService();
    }
    /// Plays as a guest on a new phone, then signs in and keeps the guest's game.
    void SignInKeepingGuestSave() {
        engine.reset();
        std::filesystem::remove_all(folder.Path());
        std::filesystem::create_directory(folder.Path());
        platform::Devices::Use({folder.Path()});
        Start();
        Connect();
        game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, initialGems, GameTime::Now(),
                            game::GrantContextType::Admin);
        WrapErrors(EnqueueTogether({game::CreateFinalizeAccountSetupCommand(), game::CreateLogTurnTakenCommand({})}));
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
        expectedGems = Gems();
        random.Next(2) ? BeginWithBothTurns() : Begin();
        while (AccountCreationFlow::IsGuest()) {
            const auto signingIn = ServiceLocator::UserAccountManager->LoginToUserAccount(address, password);
            for (int frames = random.Next(3) ? 100'000 : random.Next(200); !signingIn.IsReady() && frames > 0;
                 --frames) {
                if (driver.IsShown("TwoGamesDialog/here")) driver.Tap("TwoGamesDialog/here");
                engine->Step();
            }
            KillAndRestart(); // kills the game during the sign-in, or after it, when the game would restart anyway
        }
    }

    backend::ServiceClient account{service.Address()};
    Player me;
    std::unique_ptr<Player> other;
    Random random;
    MatchTotals totals;
    std::set<std::string> countedMatchIds; // ids of the matches for which CountPayout has been called
    int expectedGems = 0, kills = 0, challenges = 0;
};

const Trial duelsAndGems("duels_and_gems", 7, 280, [](int seed, int rounds) { return GemsAtRisk(seed).Play(rounds); });

} // namespace
} // namespace client
