// Two clients and the real service between them.
#include "match/lifecycle/OnlineTest.h"

#include "app/PlayerPreferencesManager.h"
#include "app/util/Trial.h"
#include "backend/KilledService.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OpponentWords.h"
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

void Refresh(platform::Engine& engine, Player& player) {
    while (!AwaitAnswer(engine, player.social->Matches->RefreshMatches(false))) GiveTime();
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

/// A service that is killed at any moment, stays away for longer than a duel may take, and loses answers besides.
struct DyingService {
    explicit DyingService(int seed)
        : service(RulesOfTrials(), {.whileAway =
                                        [](const std::filesystem::path& folder) {
                                            backend::Database(folder / "service.db")
                                                .Run("UPDATE match SET expires = expires - 1000 WHERE expires > 0");
                                        },
                                    .script =
                                        [seed](int start) {
                                            return backend::json::object{{"Seed", seed + start},
                                                                         {"Trouble", start ? 10 : 0}};
                                        }}) {}

    backend::KilledService service;
    AskedService asked{service.Address()};
};

/// Duels and matches for gems, each in turn. One of the two has a game, and so gems.
const Trial duelsAndGems("duels_and_gems", 4, 200, [](int seed, int rounds) {
    struct Stage : DyingService, GameTest {
        using DyingService::DyingService;
        using GameTest::ComeToRest, GameTest::engine, GameTest::Start;
        void TestBody() override {}
    } test(seed);
    test.Start();
    constexpr int stakes = 12;
    const auto gems = [] { return game::GetGems(*GameState::Player, GameTime::Now()); };
    const std::int64_t id = ServiceLocator::Social->Me().PlayerId;
    game::GrantResource(*GameState::Player, game::KnownETs::ResourceGems, stakes * rounds, GameTime::Now(),
                        game::GrantContextType::Admin);
    Player me{ServiceLocator::Social, ServiceLocator::Matches, id};
    const auto other = SignInPlayer(*test.engine, test.service.Address());
    Random random(seed);
    Played played;
    int expected = gems();
    test.service.KillAtRandom(seed, std::numeric_limits<int>::max(), 1000);
    for (int i = 0; i < rounds && !testing::Test::HasFailure(); ++i) {
        PlayMatch(*test.engine, {&me, other.get()}, random, played,
                  i % 2 ? MatchWish{.stakes = stakes} : MatchWish{.format = "Duel"});
        const Match& last = played.last;
        EXPECT_FALSE(last.TimedOut);
        if (last.IsStakesMatch() && !last.WasDraw()) expected += last.HasWon() ? stakes : -stakes;
        test.ComeToRest();
        EXPECT_EQ(gems(), expected) << "after match " << i;
        for (Player* player : {&me, other.get()}) {
            Refresh(*test.engine, *player);
            for (const auto& [match, left] : player->social->Matches->AllMatches())
                EXPECT_TRUE(left.IsComplete()) << "another one was begun as well, with " << left.TurnCount << " turns, "
                                               << left.Status << ", for gems " << left.StakesAmount;
        }
    }
    fmt::print("{} turns, {} given up, {} times the service was killed\n", played.turns, played.conceded,
               test.service.Kills());
    return fmt::format("{} matches, the same on both sides, and no gem is missing", played.matches);
});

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
