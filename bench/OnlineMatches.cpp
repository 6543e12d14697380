// Matches with others, against a service on the same machine. Drawing is left out.
#include "bench/RunningGame.h"
#include "bench/Work.h"
#include "match/lifecycle/OnlinePlayers.h"
#include "platform/run/Driver.h"
#include "services/TestService.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

/// Somebody to play with is signed in, too.
class OnlineGame : TestService, public RunningGame {
public:
    OnlineGame() : TestService(RulesOfTrials()), other(SignInPlayer(*engine, host.Address())) {}
    template <class T> T Await(platform::Task<T> task) { return AwaitAnswer(*engine, std::move(task)); }
    GameMatchManager& Mine() { return *ServiceLocator::Matches; }

    void MeetAnother() { other = SignInPlayer(*engine, host.Address()); }
    /// A match that the other one has begun, and in which he has had his turn.
    std::string Challenge() {
        const auto begun = Await<CreateMatchResult>(other->matches->Starter().CreateCustomMatch(
            Mine().Service().Me()->PlayerId, "bench", {.difficulty = "Hard"}));
        if (!begun) throw std::runtime_error("no match begins");
        Answer(begun->MatchState.UniqueId);
        return begun->MatchState.UniqueId;
    }
    void Answer(const std::string& id) {
        Await(other->social->Matches->RefreshMatches(false));
        const Match match = *other->Find(id);
        const auto board = Await(other->matches->Boards().FetchMatchState(match));
        Await<PassTurnResult>(other->matches->Turns().PassTurn(match, PlayTurn(match, *board, random), {}));
    }

    std::unique_ptr<OnlinePlayer> other;
    Random random{1};
};

/// What a task costs the frames in which it runs, in milliseconds of this thread.
template <class T> double LongestFrameOf(platform::Engine& engine, const platform::Task<T>& task, int after = 30) {
    double longest = 0;
    while (!task.IsReady()) longest = std::max(longest, LongestFrame(engine, 1));
    return std::max(longest, LongestFrame(engine, after)); // what follows from it
}

} // namespace

/// From the moment in which somebody sends his turn until the other one's game has it.
static void TurnReachesOpponent(benchmark::State& run) {
    OnlineGame game;
    for (auto _ : run) {
        run.PauseTiming();
        const std::string id = game.Challenge();
        game.Await(game.Mine().Service().RefreshMatches(false));
        const Match match = *game.Mine().Service().Find(id);
        const auto board = game.Await(game.Mine().Boards().FetchMatchState(match));
        const auto played = PlayTurn(match, *board, game.random);
        run.ResumeTiming();
        const auto sending = game.Mine().Turns().PassTurn(match, played, {});
        const auto hasArrived = [&] { return game.other->Find(id) && game.other->Find(id)->IsMyTurn(); };
        while (!hasArrived()) game.engine->Step();
        run.PauseTiming();
        game.Await<PassTurnResult>(sending);
        run.ResumeTiming();
    }
}
BENCHMARK(TurnReachesOpponent)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20);

/// The player is at home with a hundred matches on large boards, and all are asked for anew.
static void RefreshHundredMatches(benchmark::State& run) {
    OnlineGame game;
    game.Await(game.Mine().Service().SetMatchLimit(1000));
    for (int i = 0; i < 100; ++i) {
        if (i % 10 == 9) game.MeetAnother(); // nobody may challenge him more often in a day
        game.Challenge();
    }
    double longest = 0;
    for (auto _ : run) {
        const auto refreshing = game.Mine().Service().RefreshMatches(true);
        longest = std::max(longest, LongestFrameOf(*game.engine, refreshing));
    }
    run.counters["matches"] = double(game.Mine().AllMatches().size());
    run.counters["longest frame, ms"] = longest;
}
BENCHMARK(RefreshHundredMatches)->Unit(benchmark::kMillisecond)->Iterations(5);

/// The board is open, and the opponent's turn comes in.
static void ReplyComesIn(benchmark::State& run) {
    OnlineGame game;
    platform::Driver driver;
    const auto tap = [&](const char* name) {
        driver.Tap(name);
        game.ComeToRest();
    };
    const std::string id = game.Challenge();
    game.Await(game.Mine().Service().RefreshMatches(true));
    game.ComeToRest();
    ServiceLocator::Matches->OnMatchWanted(id);
    game.ComeToRest();
    double longest = 0;
    for (auto _ : run) {
        run.PauseTiming();
        tap("StartGameBtn");
        tap("SubmitButton");
        tap("ConfirmDialog/GreenButton"); // no letter was placed
        game.Answer(id);
        run.ResumeTiming();
        const auto refreshing = game.Mine().Service().RefreshMatches(false);
        longest = std::max(longest, LongestFrameOf(*game.engine, refreshing, 600));
        run.PauseTiming();
        game.ComeToRest();
        run.ResumeTiming();
    }
    run.counters["longest frame, ms"] = longest;
}
BENCHMARK(ReplyComesIn)->Unit(benchmark::kMillisecond)->Iterations(5);

} // namespace client
