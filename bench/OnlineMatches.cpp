// Measures matches between two players with a local service, without drawing.
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "match/lifecycle/OnlinePlayers.h"
#include "platform/run/Driver.h"
#include "services/TestService.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

/// A running game and a second player. Both are signed in to the service.
class OnlineGame : TestService, public RunningGame {
public:
    OnlineGame() : TestService(TestServiceSettings()), opponent(SignInPlayer(*engine, host.Address())) {}
    template <class T> T Await(platform::Task<T> task) { return AwaitResult(*engine, std::move(task)); }
    GameMatchManager& MyMatches() { return *ServiceLocator::Matches; }

    void ReplaceOpponent() { opponent = SignInPlayer(*engine, host.Address()); }
    /// Lets the second player start a match and play the first turn; returns the match id.
    std::string ReceiveChallenge() {
        const auto created = Await<CreateMatchResult>(opponent->matches->Starter().CreateCustomMatch(
            MyMatches().Service().Me()->PlayerId, "bench", {.difficulty = "Hard"}));
        if (!created) throw std::runtime_error("no match begins");
        PlayOpponentTurn(created->MatchState.UniqueId);
        return created->MatchState.UniqueId;
    }
    void PlayOpponentTurn(const std::string& id) {
        Await(opponent->social->Matches->RefreshMatches(false));
        const Match match = *opponent->Find(id);
        const auto board = Await(opponent->matches->Boards().FetchMatchState(match));
        Await<PassTurnResult>(opponent->matches->Turns().PassTurn(match, PlayTurn(match, *board, random), {}));
    }

    std::unique_ptr<OnlinePlayer> opponent;
    Random random{1};
};

/// Returns the longest frame in milliseconds of CPU time. Measures while the task runs, and then for `after` more
/// frames.
template <class T> double LongestFrameOf(platform::Engine& engine, const platform::Task<T>& task, int after = 30) {
    double longest = 0;
    while (!task.IsReady()) longest = std::max(longest, LongestFrame(engine, 1));
    return std::max(longest, LongestFrame(engine, after)); // includes the frames that show the result
}

} // namespace

/// Measures the time from sending a turn until the opponent's client has received it.
static void TurnReachesOpponent(benchmark::State& run) {
    OnlineGame game;
    for (auto _ : run) {
        run.PauseTiming();
        const std::string id = game.ReceiveChallenge();
        game.Await(game.MyMatches().Service().RefreshMatches(false));
        const Match match = *game.MyMatches().Service().Find(id);
        const auto board = game.Await(game.MyMatches().Boards().FetchMatchState(match));
        const auto turn = PlayTurn(match, *board, game.random);
        run.ResumeTiming();
        const auto sending = game.MyMatches().Turns().PassTurn(match, turn, {});
        const auto hasArrived = [&] { return game.opponent->Find(id) && game.opponent->Find(id)->IsMyTurn(); };
        while (!hasArrived()) game.engine->Step();
        run.PauseTiming();
        game.Await<PassTurnResult>(sending);
        run.ResumeTiming();
    }
}
BENCHMARK(TurnReachesOpponent)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20);

/// Measures the longest frame while the home screen refreshes a hundred matches with large boards.
static void RefreshHundredMatches(benchmark::State& run) {
    OnlineGame game;
    game.Await(game.MyMatches().Service().SetMatchLimit(1000));
    for (int i = 0; i < 100; ++i) {
        // Changes the opponent, since the service limits the number of challenges between two players per day.
        if (i % 10 == 9) game.ReplaceOpponent();
        game.ReceiveChallenge();
    }
    double longest = 0;
    for (auto _ : run) {
        const auto refreshing = game.MyMatches().Service().RefreshMatches(true);
        longest = std::max(longest, LongestFrameOf(*game.engine, refreshing));
    }
    run.counters["matches"] = double(game.MyMatches().AllMatches().size());
    run.counters["longest frame, ms"] = longest;
}
BENCHMARK(RefreshHundredMatches)->Unit(benchmark::kMillisecond)->Iterations(5);

/// Measures the longest frame while the opponent's turn arrives on the open board.
static void ReceiveOpponentTurn(benchmark::State& run) {
    OnlineGame game;
    platform::Driver driver;
    const auto tap = [&](const char* name) {
        driver.Tap(name);
        game.RunUntilIdle();
    };
    const std::string id = game.ReceiveChallenge();
    game.Await(game.MyMatches().Service().RefreshMatches(true));
    game.RunUntilIdle();
    ServiceLocator::Matches->OnOpenMatchRequested(id);
    game.RunUntilIdle();
    double longest = 0;
    for (auto _ : run) {
        run.PauseTiming();
        tap("StartGameBtn");
        tap("SubmitButton");
        tap("ConfirmDialog/GreenButton"); // the game asks for confirmation, since no letter was placed
        game.PlayOpponentTurn(id);
        run.ResumeTiming();
        const auto refreshing = game.MyMatches().Service().RefreshMatches(false);
        longest = std::max(longest, LongestFrameOf(*game.engine, refreshing, 600));
        run.PauseTiming();
        game.RunUntilIdle();
        run.ResumeTiming();
    }
    run.counters["longest frame, ms"] = longest;
}
BENCHMARK(ReceiveOpponentTurn)->Unit(benchmark::kMillisecond)->Iterations(5);

} // namespace client
