#pragma once

#include "game/GameTest.h"
#include "match/lifecycle/OnlinePlayers.h"
#include "match/rules/MatchEnd.h"
#include "platform/core/Headless.h"
#include "services/TestService.h"

#include <ctime>

namespace client {

/// Runs the game with a real service. The other players are clients without a window.
class OnlineTest : public TestService, public GameTest {
protected:
    explicit OnlineTest(backend::Settings settings = TestServiceSettings()) : TestService(std::move(settings)) {
        Start();
    }

public:
    using OnlinePlayer = client::OnlinePlayer;

    /// Runs the game until the task is done. Returns its result.
    template <class T> T Await(platform::Task<T> task) { return AwaitResult(*engine, std::move(task)); }
    template <class Condition> bool Until(Condition condition, int frames = 2000) {
        for (; !condition() && frames > 0; --frames) {
            engine->Step();
            platform::WaitForBackgroundThreads(); // waits for saves, which can take longer than these frames
        }
        return condition();
    }

    /// Submits the turn without a letter placed.
    void Pass() {
        driver.Tap("SubmitButton");
        driver.Tap("ConfirmDialog/GreenButton");
    }

    /// Whether the service sees another player online. Only then does a search for a duel wait for a human opponent.
    bool IsAnotherPlayerOnline() {
        std::size_t playerCount = 0;
        host.Do([&](backend::Service& service) { playerCount = service.GetContext().connectedPlayers; });
        return playerCount > 1;
    }
    /// Cuts the connection twice, since the game reconnects at once after the first loss.
    void LoseConnection() {
        const auto isConnected = [] { return ServiceLocator::Social->Chat->IsConnected(); };
        for (int time = 0; time < 2; ++time) {
            EXPECT_TRUE(Until(isConnected));
            EXPECT_TRUE(Until([&] {
                host.CloseWebSockets(); // repeated, since the service may notice a connection later than the game
                return !isConnected();
            }));
        }
    }
    OnlinePlayer& SignIn() { return *players.emplace_back(SignInPlayer(*engine, host.Address())); }
    std::int64_t Me() const { return ServiceLocator::Social->Me().PlayerId; }
    /// Returns the player of the running game as an OnlinePlayer.
    OnlinePlayer Myself() const { return {ServiceLocator::Social, ServiceLocator::Matches, Me()}; }
    static int GemsHeld() { return game::GetGems(*GameState::Player, GameTime::Now()); }
    static void SetGems(int amount) {
        game::SetResourceValue(*GameState::Player, game::KnownETs::ResourceGems, amount, GameTime::Now(),
                               game::GrantContextType::Admin);
        GameState::Player->pendingEvents.clear(); // in the game, only commands cause events
    }

    /// Plays a turn for `player`. Returns the board after it.
    game::QuibbletGameState PlayTurnAs(const OnlinePlayer& player, const std::string& id, int letters = 5) {
        Await(player.social->Matches->RefreshMatches(false));
        const Match match = *player.Find(id);
        EXPECT_TRUE(match.IsMyTurn());
        auto state = PlayTurn(match, *Await(player.matches->Boards().FetchMatchState(match)), random, letters);
        EXPECT_TRUE(Await<PassTurnResult>(player.matches->Turns().PassTurn(match, state, {})).WasSuccessful);
        return state;
    }
    /// Lets `player` start a match against the running game and take the first turn. Returns the match's id.
    std::string ReceiveChallengeFrom(const OnlinePlayer& player) {
        const auto begun =
            Await<CreateMatchResult>(player.matches->Starter().CreateCustomMatch(Me(), "test", {.difficulty = "Easy"}));
        return AwaitMove(player, begun.value().MatchState.UniqueId);
    }
    /// Lets `player` start a match for gems against the running game, pay the buy-in and take the first turn. Returns
    /// the match's id.
    std::string ReceiveGemChallengeFrom(const OnlinePlayer& player, int stakes) {
        const auto made =
            Await(player.social->Matches->CreateCustomMatch(Me(), {.Difficulty = "Easy", .Stakes = stakes}));
        const std::string id = made.NewMatch.value().UniqueId;
        EXPECT_TRUE(Await(player.social->Matches->DepositStakes(id, stakes)).Successful);
        EXPECT_TRUE(Await<CreateMatchResult>(
            player.matches->Starter().StartMatch(*player.Find(id), made.Opponent, {.difficulty = "Easy"}, false)));
        return AwaitMove(player, id);
    }

    std::vector<std::unique_ptr<OnlinePlayer>> players;
    Random random{3};

private:
    std::string AwaitMove(const OnlinePlayer& player, const std::string& id) {
        PlayTurnAs(player, id);
        Await(ServiceLocator::Social->Matches->RefreshMatches(true));
        RunUntilIdle();
        return id;
    }
};

/// Measures the longest frame. For tests that check whether data from other players can block the game.
class FrameTimeTest : public OnlineTest {
public:
    using OnlineTest::OnlineTest;

    /// Runs until the game is idle, for at most 60 seconds.
    void TryRunUntilIdle() {
        const platform::Seconds end = platform::MainLoop::Get().RealTime() + platform::Seconds(60);
        for (bool isIdle = false; !isIdle && platform::MainLoop::Get().RealTime() < end;)
            Measure([&] { isIdle = engine->RunUntilIdle(platform::Seconds(0)); });
    }
    template <class Work> void Measure(Work work) {
        const double startSeconds = CpuSeconds();
        work();
        longestFrame = std::max(longestFrame, CpuSeconds() - startSeconds);
    }

    double longestFrame = 0; ///< CPU time in seconds

private:
    void TestBody() override {}
    /// Returns the CPU time of this thread. The real time would include the service, which runs in the same process,
    /// and other programs.
    static double CpuSeconds() {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
    }
};

} // namespace client
