// Two clients and the real service between them.
#include "match/lifecycle/OnlineTest.h"

#include "app/PlayerPreferencesManager.h"
#include "app/util/Guid.h"
#include "app/util/Trial.h"
#include "backend/KilledService.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OpponentWords.h"
#include "match/lobby/MatchOpener.h"
#include "match/records/MatchRecords.h"
#include "services/identity/UserAccountManager.h"
#include "social/account/AccountCreationFlow.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"

namespace client {

namespace {

using Player = OnlineTest::OnlinePlayer;

struct Played {
    int matches = 0, turns = 0, conceded = 0;
    Match last; ///< as the one who began it sees it
};

/// A service that was killed needs a moment to come back, while the game's own time flies.
void GiveTime() { std::this_thread::sleep_for(std::chrono::milliseconds(10)); }

/// With `forgets` he knows no more than the service lists.
void Refresh(platform::Engine& engine, Player& player, bool forgets = false) {
    while (!AwaitAnswer(engine, player.social->Matches->RefreshMatches(forgets))) GiveTime();
}

/// One turn, sent until it has arrived or somebody has ended the match. Whether it counted.
bool SendTurn(platform::Engine& engine, Player& player, Match match, Random& random) {
    const auto before = AwaitAnswer(engine, player.matches->Boards().FetchMatchState(match));
    if (!before) throw std::runtime_error("a player has no board");
    const auto state = PlayTurn(match, *before, random);
    const bool isOver = game::IsMatchOver(state, player.id, false);
    for (int tries = 0; tries < 1000; ++tries) {
        MatchTurns& turns = player.matches->Turns();
        const auto sending = isOver ? turns.CompleteMatch(match, state, game::DetermineWinner(state), "over", {})
                                    : turns.PassTurn(match, state, {});
        const auto result = AwaitAnswer<PassTurnResult>(engine, sending);
        if (result.WasSuccessful) return true;
        if (result.IsOutdated) return false;
        GiveTime();
    }
    throw std::runtime_error("a turn never arrives");
}

std::string Board(const Player& player, const std::string& id) { return player.Find(id)->Board->Serialized(); }

void PlayMatch(platform::Engine& engine, std::array<Player*, 2> players, Random& random, Played& played,
               MatchWish wish = {}) {
    wish.difficulty = "Easy";
    CreateMatchResult begun = std::unexpected(0);
    while (!begun) {
        begun = AwaitAnswer<CreateMatchResult>(
            engine, players[0]->matches->Starter().CreateCustomMatch(players[1]->id, "trial", wish));
        if (!begun) GiveTime();
    }
    const std::string id = begun->MatchState.UniqueId;
    if (wish.stakes == 0) ASSERT_EQ(players[0]->matches->CountActive(), 1) << "it was begun more than once";
    while (wish.stakes > 0 &&
           !AwaitAnswer(engine, players[1]->social->Matches->DepositStakes(id, wish.stakes)).Successful)
        GiveTime();
    const bool givesUp = random.Next(10) == 0;
    int counted = 0;
    for (int round = 0; round < 400; ++round) {
        Player& player = *players[size_t(round) % 2];
        Refresh(engine, player);
        const Match* known = player.Find(id);
        if (known && known->IsComplete()) break;
        if (!known || !known->IsInProgress() || !known->IsMyTurn()) continue;
        if (!givesUp || counted <= 2) {
            counted += SendTurn(engine, player, *known, random);
            continue;
        }
        AwaitAnswer<bool>(engine, player.matches->Turns().ConcedeMatch(*known));
    }
    for (Player* player : players)
        while (!player->Find(id) || !player->Find(id)->IsComplete()) Refresh(engine, *player);
    const Match &one = *players[0]->Find(id), &other = *players[1]->Find(id);
    ASSERT_EQ(Board(*players[0], id), Board(*players[1], id));
    ASSERT_EQ(one.WinningPlayers, other.WinningPlayers);
    ASSERT_EQ(one.TurnCount, counted);
    ASSERT_EQ(one.Board->State()->history_size(), counted);
    played.last = one;
    for (Player* player : players)
        AwaitAnswer(engine, player->social->Matches->ClearRecentMatches()); // each answer lists all
    ++played.matches;
    played.turns += counted;
    played.conceded += played.last.Conceded;
}

const Trial badNetwork("bad_network", 3, 500, [](int seed, int rounds) {
    struct Stage : OnlineTest {
        void TestBody() override {}
        using GameTest::engine;
    } test;
    Player &one = test.SignIn(), &two = test.SignIn();
    test.host.Suffer(seed, 25);
    Random random(seed);
    Played played;
    for (int i = 0; i < rounds; ++i) {
        PlayMatch(*test.engine, i % 2 ? std::array{&one, &two} : std::array{&two, &one}, random, played);
        if (testing::Test::HasFatalFailure()) break;
    }
    fmt::print("{} turns, {} matches given up\n", played.turns, played.conceded); // boards differ each time
    return fmt::format("{} matches, the same on both sides", played.matches);
});

constexpr std::string_view forgotten = "forgotten"; // such a match is lost when the service is killed

/// A service that is killed at any moment, stays away for longer than a duel may take, and loses answers besides.
struct DyingService {
    explicit DyingService(int seed)
        : service(RulesOfTrials(),
                  {.whileAway =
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
    AskedService asked{service.Address()};
};

/// Two players at a service that dies. One of them has a game, and so gems, and his program dies as well. What he has
/// in the end is counted again from how the matches ended for the other one.
class GemsAtRisk : DyingService, GameTest {
public:
    explicit GemsAtRisk(int seed) : DyingService(seed), random(seed) {
        Start();
        game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, plenty, GameTime::Now(),
                            game::GrantContextType::Admin);
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
        expected = Gems();
        account.SignIn();
        Connect();
        backend::ServiceClient own(service.Address());
        own.SignIn();
        const backend::json::object email{
            {"credentialType", 2}, {"credentialKey", address}, {"credentialValue", password}};
        own.Ask("Identity/AttachCredentials", {{"credentials", email}, {"appId", 47}});
        service.KillAtRandom(seed, std::numeric_limits<int>::max(), 1000);
    }

    /// Duels, matches for gems, and each way in which such a match can go while one of the two looks elsewhere.
    std::string Play(int rounds) {
        constexpr std::pair<const char*, void (GemsAtRisk::*)()> ways[] = {
            {"a duel", &GemsAtRisk::PlayDuel},
            {"a match for gems", &GemsAtRisk::PlayForGems},
            {"taken back while he reads the price", &GemsAtRisk::ReadThePriceOfWhatIsTakenBack},
            {"won while he clears his list", &GemsAtRisk::ClearWhatIsWon},
            {"given up", &GemsAtRisk::GiveUp},
            {"forgotten by the service", &GemsAtRisk::PayForWhatIsForgotten},
            {"left behind by a guest", &GemsAtRisk::SignInAsAGuest}};
        for (int i = 0; i < rounds && !HasFailure(); ++i) {
            const auto& [name, way] = ways[std::size_t(i) % std::size(ways)];
            SCOPED_TRACE(fmt::format("round {}, {}", i, name));
            (this->*way)();
            EndAll();
            EXPECT_EQ(Gems(), expected);
        }
        fmt::print("{} turns, {} given up, the service was killed {} times and the game {} times\n", played.turns,
                   played.conceded, service.Kills(), kills);
        return fmt::format("{} rounds, the same on both sides, and no gem is missing", rounds);
    }

private:
    static constexpr int stakes = 12, plenty = 2000;
    static constexpr const char *address = "anna@example.org", *password = "secret";

    void TestBody() override {}
    static int Gems() { return game::GetGems(*GameState::Player, GameTime::Now()); }

    // --- Both sides

    /// After each start of the program, until both are there.
    void Connect() {
        while (!OnlineMatches()) {
            GiveTime();
            Start();
        }
        me = {ServiceLocator::Social, ServiceLocator::Matches, ServiceLocator::Social->Me().PlayerId};
        for (other = nullptr; !other; GiveTime()) try {
                other = ConnectPlayer(*engine, account);
            } catch (const std::runtime_error&) {
            } // the service is away
    }
    /// The program is gone in this moment, and finds what the disk had.
    void KillGame() {
        const TempFolder disk;
        const auto copy = [](const std::filesystem::path& from, const std::filesystem::path& to) {
            std::filesystem::remove_all(to);
            std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
        };
        copy(folder.Path(), disk.Path());
        engine.reset(); // which may still write
        copy(disk.Path(), folder.Path());
        platform::Devices::Use({folder.Path()});
        Start();
        Connect();
        ++kills;
    }
    /// Something that he does himself: it ends, or his program does so first.
    template <class Deed> void Do(Deed deed) {
        const bool isCut = random.Next(3) == 0;
        for (int frames = isCut ? random.Next(60) : 100'000; !deed.IsReady() && frames > 0; --frames) engine->Step();
        if (isCut) KillGame();
    }
    /// What the other one does: asked until somebody answers.
    Match Insist(const std::function<MatchManager::Answer(MatchManager& his)>& ask) {
        for (int tries = 0; tries < 1000; ++tries, GiveTime())
            if (const auto answer = AwaitAnswer(*engine, ask(*other->social->Matches)); answer.NewMatch)
                return *answer.NewMatch;
        throw std::runtime_error("the service never answers");
    }
    /// Whatever goes on is given up, and he gets what has come out.
    void EndAll() {
        for (int tries = 0; tries < 1000; ++tries, GiveTime()) {
            Refresh(*engine, *other, true);
            const auto all = other->social->Matches->AllMatches();
            const auto open = std::ranges::find_if(all, [](const auto& entry) { return !entry.second.IsComplete(); });
            if (open == all.end()) break;
            AwaitAnswer(*engine, other->social->Matches->ConcedeMatch(open->first, {}, false));
        }
        for (const auto& [id, match] : other->social->Matches->AllMatches()) {
            EXPECT_TRUE(match.IsComplete());
            const bool isCounted = match.HasCurrentPlayerDepositedStakes() && match.HasOpponentDepositedStakes() &&
                                   !match.WinningPlayers.empty() && !match.WasDraw();
            if (isCounted && match.OpponentId() == me.id) expected += match.HasWon() ? -stakes : stakes;
        }
        const auto isAtRisk = [](const auto& entry) {
            return entry.second.has_deposited() && !entry.second.did_conclude();
        };
        int tries = 0;
        do {
            GiveTime();
            Refresh(*engine, me, true);
            ComeToRest();
        } while (std::ranges::any_of(GameState::Player->record.high_stakes().matches(), isAtRisk) && ++tries < 100);
        for (Player* player : {&me, other.get()})
            while (!AwaitAnswer(*engine, player->social->Matches->ClearRecentMatches()).Successful) GiveTime();
    }

    /// A match for gems that he has begun; none where his program has ended first.
    std::optional<Match> Begin(std::string meta = {}) {
        Do(me.matches->Starter().CreateCustomMatch(
            other->id, "", {.difficulty = "Easy", .gameMeta = std::move(meta), .stakes = stakes}));
        Refresh(*engine, me);
        for (const auto& [id, match] : me.social->Matches->AllMatches())
            if (match.IsInProgress() && match.HasCurrentPlayerDepositedStakes()) return match;
        return std::nullopt;
    }
    /// The same with a turn of each, so that it can be won.
    std::optional<Match> BeginInEarnest() {
        const auto match = Begin();
        if (!match) return std::nullopt;
        Insist([&](MatchManager& his) { return his.DepositStakes(match->UniqueId, stakes); });
        for (Player* player : {&me, other.get()}) {
            Refresh(*engine, *player);
            SendTurn(*engine, *player, *player->Find(match->UniqueId), random);
        }
        return match;
    }

    // --- What may happen

    void PlayDuel() {
        PlayMatch(*engine, {&me, other.get()}, random, played, {.format = "Duel"});
        EXPECT_FALSE(played.last.TimedOut);
    }
    void PlayForGems() {
        PlayMatch(*engine, {&me, other.get()}, random, played, {.stakes = stakes});
        const Match& last = played.last;
        EXPECT_FALSE(last.TimedOut);
        if (!last.WasDraw() && !last.WasCancelled()) expected += last.HasWon() ? stakes : -stakes;
        if (random.Next(2)) KillGame(); // before he has his gems, perhaps
    }
    void ReadThePriceOfWhatIsTakenBack() {
        const std::string tryId = NewGuid();
        const std::string id =
            Insist([&](MatchManager& his) {
                return his.CreateCustomMatch(me.id, {.Difficulty = "Easy", .TryId = tryId, .Stakes = stakes});
            }).UniqueId;
        Insist([&](MatchManager& his) { return his.DepositStakes(id, stakes); });
        while (!other->Find(id)->IsInProgress())
            AwaitAnswer<CreateMatchResult>(*engine, other->matches->Starter().StartMatch(
                                                        *other->Find(id), std::nullopt, {.difficulty = "Easy"}, false));
        while (!me.Find(id)) Refresh(*engine, me);
        const auto reading = LoadMatch(id);
        while (!driver.IsShown("BuyInButton") && !reading.IsReady()) engine->Step();
        const auto pass = [&](int frames) {
            for (int left = random.Next(frames); left > 0; --left) engine->Step();
        };
        pass(5);
        const auto takingBack = other->matches->Turns().ConcedeMatch(*other->Find(id), GivenUpBy::Nobody);
        pass(50);
        try {
            driver.Tap("BuyInButton");
        } catch (const platform::DriveError&) {
        } // it has gone by now, perhaps under the finger
        Do(takingBack);
        ComeToRest();
        TurnDownAll();
    }
    void ClearWhatIsWon() {
        const auto match = BeginInEarnest();
        if (!match) return;
        Insist([&](MatchManager& his) { return his.ConcedeMatch(match->UniqueId, {}, false); });
        Do(me.social->Matches->ClearRecentMatches());
    }
    void GiveUp() {
        if (const auto match = random.Next(2) ? BeginInEarnest() : Begin())
            Do(me.matches->Turns().ConcedeMatch(*match, random.Next(2) ? GivenUpBy::Player : GivenUpBy::Nobody));
    }
    void PayForWhatIsForgotten() {
        if (const auto match = Begin(std::string(forgotten)))
            for (; me.Find(match->UniqueId); Refresh(*engine, me, true)) GiveTime();
    }
    /// On a new phone: what he has played there goes on in his account.
    void SignInAsAGuest() {
        engine.reset();
        std::filesystem::remove_all(folder.Path());
        std::filesystem::create_directory(folder.Path());
        platform::Devices::Use({folder.Path()});
        Start();
        Connect();
        game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, plenty, GameTime::Now(),
                            game::GrantContextType::Admin);
        WrapErrors(Enqueue(game::CreateLogTurnTakenCommand({})));
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
        expected = Gems();
        random.Next(2) ? BeginInEarnest() : Begin();
        while (AccountCreationFlow::IsGuest()) {
            const auto signingIn = ServiceLocator::UserAccountManager->LoginToUserAccount(address, password);
            for (int frames = random.Next(3) ? 100'000 : random.Next(200); !signingIn.IsReady() && frames > 0;
                 --frames) {
                if (driver.IsShown("TwoGamesDialog/here")) driver.Tap("TwoGamesDialog/here");
                engine->Step();
            }
            KillGame(); // it begins anew in any case
        }
    }

    backend::ServiceClient account{service.Address()};
    Player me;
    std::unique_ptr<Player> other;
    Random random;
    Played played;
    int expected = 0, kills = 0;
};

const Trial duelsAndGems("duels_and_gems", 7, 280, [](int seed, int rounds) { return GemsAtRisk(seed).Play(rounds); });

} // namespace

TEST_F(OnlineTest, AMatchWhoseAnswerWasLostIsFoundAgain) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    MatchStarter& starter = one.matches->Starter();
    int lost = 0;
    for (int seed = 0; seed < 16; ++seed) {
        SCOPED_TRACE(seed);
        const auto begin = [&] {
            return Await<CreateMatchResult>(seed % 2
                                                ? starter.BeginMatch({.difficulty = "Easy", .forceBotMatch = true})
                                                : starter.CreateCustomMatch(two.id, "test", {.difficulty = "Easy"}));
        };
        host.Suffer(seed, 100);
        CreateMatchResult begun = begin();
        host.Suffer(0, 0);
        lost += !begun;
        if (!begun) begun = begin();
        ASSERT_TRUE(begun);
        Await(one.social->Matches->RefreshMatches(false));
        EXPECT_EQ(one.matches->CountActive(), 1);
        const Match* match = one.Find(begun->MatchState.UniqueId);
        ASSERT_TRUE(match && match->IsInProgress());
        EXPECT_EQ(match->Level, begun->GameState.level_id());
        EXPECT_TRUE(Await<bool>(one.matches->Turns().ConcedeMatch(*match)));
    }
    EXPECT_GT(lost, 2);
}

TEST_F(OnlineTest, WhatLiesOnTheTableIsPaidInWhicheverGameGoesOn) {
    const auto gems = [] { return game::GetGems(*GameState::Player, GameTime::Now()); };
    game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, 100, GameTime::Now(),
                        game::GrantContextType::Admin);
    const int before = gems();
    OnlinePlayer me{ServiceLocator::Social, ServiceLocator::Matches, ServiceLocator::Social->Me().PlayerId},
        &other = SignIn();
    Random random(1);
    for (const bool isOver : {false, true}) {
        SCOPED_TRACE(isOver);
        const game::Player phone = GameState::Player->record;
        const auto begun = Await<CreateMatchResult>(
            me.matches->Starter().CreateCustomMatch(other.id, "test", {.difficulty = "Easy", .stakes = 12}));
        ASSERT_TRUE(begun);
        const std::string id = begun->MatchState.UniqueId;
        ASSERT_TRUE(Await(other.social->Matches->DepositStakes(id, 12)).Successful);
        for (OnlinePlayer* player : {&me, &other}) {
            Await(player->social->Matches->RefreshMatches(false));
            ASSERT_TRUE(SendTurn(*engine, *player, *player->Find(id), random));
        }
        Await(me.social->Matches->RefreshMatches(false));
        if (isOver) EXPECT_TRUE(Await<bool>(me.matches->Turns().ConcedeMatch(*me.Find(id))));
        ComeToRest();
        const int left = gems();
        GameState::Player->record = phone;
        EXPECT_EQ(gems(), left + 12);
        for (int times = 0; times < 2; ++times) {
            Await(me.social->Matches->RefreshMatches(false));
            ComeToRest();
            EXPECT_EQ(gems(), left);
        }
    }
    EXPECT_EQ(gems(), before - 24);
}

TEST_F(OnlineTest, GemsComeBackWhenTheirMatchCannotBePlayedAnyMore) {
    constexpr int stakes = 12;
    const auto gems = [] { return game::GetGems(*GameState::Player, GameTime::Now()); };
    game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, 100, GameTime::Now(),
                        game::GrantContextType::Admin);
    OnlinePlayer me{ServiceLocator::Social, ServiceLocator::Matches, ServiceLocator::Social->Me().PlayerId},
        &other = SignIn();
    Random random(1);
    const auto change = [this](const char* sql) {
        host.Do([sql](backend::Service& service) { service.GetWorld().data.Run(sql); });
    };
    const struct {
        const char* name;
        std::function<void(const std::string& id)> happens;
        int back;
    } cases[] = {
        {"the service has lost it", [&](const std::string&) { change("DELETE FROM match"); }, stakes},
        {"it is only not listed, and goes on", [&](const std::string&) { change("UPDATE seat SET hidden = 1"); }, 0},
        {"it was won unheard, and cleared",
         [&](const std::string& id) {
             Await(other.social->Matches->ConcedeMatch(id, {}, false));
             Await(me.social->Matches->ClearRecentMatches());
         },
         2 * stakes},
        {"he becomes somebody else, and leaves the one above as well",
         [&](const std::string&) { Await(me.social->Matches->LeaveTables()); }, 2 * stakes}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const int before = gems();
        const auto begun = Await<CreateMatchResult>(
            me.matches->Starter().CreateCustomMatch(other.id, "test", {.difficulty = "Easy", .stakes = stakes}));
        ASSERT_TRUE(begun);
        const std::string id = begun->MatchState.UniqueId;
        ASSERT_TRUE(Await(other.social->Matches->DepositStakes(id, stakes)).Successful);
        for (OnlinePlayer* player : {&me, &other}) {
            Await(player->social->Matches->RefreshMatches(false));
            ASSERT_TRUE(SendTurn(*engine, *player, *player->Find(id), random));
        }
        c.happens(id);
        host.Fail("Social/Match/DepositStakes", 2); // it does not say that it knows no such match
        for (int times = 0; times < 5; ++times) {
            Await(me.social->Matches->RefreshMatches(true));
            ComeToRest();
        }
        EXPECT_EQ(gems(), before - stakes + c.back);
    }
}

TEST_F(OnlineTest, WhenBothWantARematchTheyMeetInOne) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    const auto playAgain = [&](OnlinePlayer& player, std::int64_t with) {
        const auto begun = Await<CreateMatchResult>(
            player.matches->Starter().CreateCustomMatch(with, "rematch", {.difficulty = "Easy"}, "", "the last one"));
        return begun ? begun->MatchState : Match();
    };
    const Match first = playAgain(one, two.id), second = playAgain(two, one.id);
    EXPECT_TRUE(first.IsMyTurn());
    EXPECT_EQ(second.UniqueId, first.UniqueId);
    EXPECT_FALSE(second.IsMyTurn());
    EXPECT_TRUE(Await<bool>(two.matches->Turns().ConcedeMatch(second)));
    EXPECT_NE(playAgain(two, one.id).UniqueId, first.UniqueId) << "that one is over";
}

TEST_F(OnlineTest, WhoAskForARematchAtTheSameMomentMeetInOne) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    const auto ask = [](OnlinePlayer& player, std::int64_t with) {
        return player.matches->Starter().CreateCustomMatch(with, "rematch", {.difficulty = "Easy"}, "", "the last one");
    };
    const auto first = ask(one, two.id), second = ask(two, one.id);
    const CreateMatchResult his = Await<CreateMatchResult>(first), hers = Await<CreateMatchResult>(second);
    ASSERT_TRUE(his && hers);
    EXPECT_EQ(his->MatchState.UniqueId, hers->MatchState.UniqueId);
    EXPECT_NE(his->MatchState.IsMyTurn(), hers->MatchState.IsMyTurn());
    Await(one.social->Matches->RefreshMatches(false));
    EXPECT_EQ(one.matches->CountActive(), 1);
}

TEST_F(OnlineTest, WhoLookForADuelAtTheSameMomentMeetInOne) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    ASSERT_TRUE(Until([this] { return AreSeveralThere(); }));
    const auto look = [](OnlinePlayer& player) {
        return player.matches->Starter().BeginMatch({.difficulty = "Easy", .format = "Duel"});
    };
    const auto first = look(one);
    EXPECT_TRUE(Until([&] { return one.matches->CountActive() == 1; })) << "he is there, and waits for somebody";
    const CreateMatchResult hers = Await<CreateMatchResult>(look(two)), his = Await<CreateMatchResult>(first);
    ASSERT_TRUE(his && hers);
    const std::string id = his->MatchState.UniqueId;
    EXPECT_EQ(hers->MatchState.UniqueId, id);
    EXPECT_NE(his->MatchState.IsMyTurn(), hers->MatchState.IsMyTurn());
    EXPECT_EQ(his->GameState.level_id(), hers->GameState.level_id());

    host.SetClockOffset(200);
    Await(one.social->Matches->RefreshMatches(false));
    EXPECT_TRUE(one.Find(id)->IsComplete()) << "she has gone without a word";
    EXPECT_TRUE(one.Find(id)->WinningPlayers.empty());
}

TEST_F(OnlineTest, AComputerComesToADuelAfterAFewSeconds) {
    OnlinePlayer& one = SignIn();
    SignIn(); // and plays something else
    ASSERT_TRUE(Until([this] { return AreSeveralThere(); }));
    const auto looking = one.matches->Starter().BeginMatch({.difficulty = "Easy", .format = "Duel"});
    EXPECT_FALSE(Until([&] { return looking.IsReady(); }, 300));
    host.SetClockOffset(11);
    const CreateMatchResult begun = Await<CreateMatchResult>(looking);
    ASSERT_TRUE(begun);
    EXPECT_TRUE(begun->MatchState.IsBotMatch);
    EXPECT_EQ(one.matches->CountActive(), 1);
}

TEST_F(OnlineTest, ATurnThatIsSentTwiceCountsOnce) {
    OnlinePlayer &one = SignIn(), &two = SignIn();
    const auto begun =
        Await<CreateMatchResult>(one.matches->Starter().CreateCustomMatch(two.id, "test", {.difficulty = "Easy"}));
    ASSERT_TRUE(begun);
    const Match match = *one.Find(begun->MatchState.UniqueId);
    Random random(1);
    const auto state = PlayTurn(match, *Await(one.matches->Boards().FetchMatchState(match)), random);
    // He leaves while it is on its way, opens the match again and sends what he finds there.
    EXPECT_TRUE(Await<PassTurnResult>(one.matches->Turns().PassTurn(match, state, {})).WasSuccessful);
    const auto again = Await<PassTurnResult>(one.matches->Turns().PassTurn(match, state, {}));
    EXPECT_FALSE(again.WasSuccessful);
    EXPECT_TRUE(again.IsOutdated) << "the board shows the match as it is now";
}

TEST_F(OnlineTest, AComputerComesWhereNobodyElseDoes) {
    OnlinePlayer& one = SignIn();
    SignIn(); // and plays something else
    const MatchAnswer found = Await(one.social->Matches->FindMatch({.Difficulty = "Easy", .Locale = "en-US"}));
    ASSERT_TRUE(found.NewMatch);
    const auto begun = Await<CreateMatchResult>(
        one.matches->Starter().StartMatch(*found.NewMatch, std::nullopt, {.difficulty = "Easy"}, false));
    ASSERT_TRUE(begun);
    const std::string id = begun->MatchState.UniqueId;
    Random random(1);
    ASSERT_TRUE(SendTurn(*engine, one, begun->MatchState, random));
    ASSERT_FALSE(one.Find(id)->IsMyTurn());
    host.SetClockOffset(700);
    ComeBackAfter(platform::Seconds(1000)); // the service's clock runs on while this test computes
    Await(one.social->Matches->RefreshMatches(false));
    // Its clock may also be a moment ahead, and no computer plays before its time.
    ASSERT_TRUE(Until([&] { return one.Find(id)->BotActsOn <= UnixNow(); }));
    EXPECT_EQ(Await<int>(one.matches->Bots().AdvanceBotGames()), 1);
    EXPECT_TRUE(one.Find(id)->IsMyTurn());
    EXPECT_EQ(one.Find(id)->Board->State()->history_size(), 2);
}

TEST_F(OnlineTest, EverybodysPhoneSpeaksHisOwnLanguage) {
    ServiceLocator::Preferences->SetLocale("ru");
    const OnlinePlayer& two = SignIn();
    ServiceLocator::Preferences->SetLocale("en-US");
    Await(ServiceLocator::Social->LoadPlayerProfiles({two.id}));
    Match match;
    match.MyPlayerId = ServiceLocator::Social->Me().PlayerId;
    match.Players = {match.MyPlayerId, two.id};
    EXPECT_EQ(InOpponentsWords(match, [] { return Loc::alize("pn_your_move"); }), "Ваш ход!");
    EXPECT_EQ(Loc::alize("pn_your_move"), "Make your move!");
}

TEST_F(OnlineTest, AMatchGoesToItsEnd) {
    Random random(1);
    Played played;
    Player &one = SignIn(), &two = SignIn();
    PlayMatch(*engine, {&one, &two}, random, played);
    EXPECT_EQ(played.matches, 1);
}

} // namespace client
