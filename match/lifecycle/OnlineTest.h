#pragma once

#include "game/GameTest.h"
#include "match/lifecycle/OnlinePlayers.h"
#include "match/rules/MatchEnd.h"
#include "platform/core/Unwatched.h"
#include "services/TestService.h"

#include <ctime>

namespace client {

/// The game with a service, and players there who need no window.
class OnlineTest : public TestService, public GameTest {
protected:
    explicit OnlineTest(backend::Settings settings = RulesOfTrials()) : TestService(std::move(settings)) { Start(); }

public:
    using OnlinePlayer = client::OnlinePlayer;

    /// Runs the program until somebody has his answer.
    template <class T> T Await(platform::Task<T> task) { return AwaitAnswer(*engine, std::move(task)); }
    template <class Condition> bool Until(Condition condition, int frames = 2000) {
        for (; !condition() && frames > 0; --frames) {
            engine->Step();
            platform::WaitForThreads(); // a busy disk takes longer for a save than all these frames
        }
        return condition();
    }

    /// The player is done without a letter placed.
    void Pass() {
        driver.Tap("SubmitButton");
        driver.Tap("ConfirmDialog/GreenButton");
    }

    /// Whether the service sees that there is somebody else, so that who looks for a live match waits for a person.
    bool AreSeveralThere() {
        std::size_t there = 0;
        host.Do([&](backend::Service& service) { there = service.GetWorld().playersThere; });
        return there > 1;
    }
    /// Nothing is heard for some seconds: the game waits before it tries a second time.
    void CutLine() {
        const auto isConnected = [] { return ServiceLocator::Social->Chat->IsConnected(); };
        for (int time = 0; time < 2; ++time) {
            EXPECT_TRUE(Until(isConnected));
            EXPECT_TRUE(Until([&] {
                host.DropConversations(); // the service may know of it a little later than the game
                return !isConnected();
            }));
        }
    }
    OnlinePlayer& SignIn() { return *players.emplace_back(SignInPlayer(*engine, host.Address())); }
    std::int64_t Me() const { return ServiceLocator::Social->Me().PlayerId; }
    /// Who has the game, as one of them.
    OnlinePlayer Myself() const { return {ServiceLocator::Social, ServiceLocator::Matches, Me()}; }
    static int GemsHeld() { return game::GetGems(*GameState::Player, GameTime::Now()); }
    static void HoldGems(int amount) {
        game::SetResourceValue(*GameState::Player, game::KnownETs::ResourceGems, amount, GameTime::Now(),
                               game::GrantContextType::Admin);
        GameState::Player->pendingEvents.clear(); // nobody hears of what no command does
    }

    /// Somebody makes his move. The board as he leaves it.
    game::QuibbletGameState Answer(const OnlinePlayer& player, const std::string& id, int letters = 5) {
        Await(player.social->Matches->RefreshMatches(false));
        const Match match = *player.Find(id);
        EXPECT_TRUE(match.IsMyTurn());
        auto state = PlayTurn(match, *Await(player.matches->Boards().FetchMatchState(match)), random, letters);
        EXPECT_TRUE(Await<PassTurnResult>(player.matches->Turns().PassTurn(match, state, {})).WasSuccessful);
        return state;
    }
    /// He has made his first move, and it is the turn of whoever has the game.
    std::string IsChallengedBy(const OnlinePlayer& player) {
        const auto begun =
            Await<CreateMatchResult>(player.matches->Starter().CreateCustomMatch(Me(), "test", {.difficulty = "Easy"}));
        return AwaitMove(player, begun.value().MatchState.UniqueId);
    }
    /// The same for gems, which he has paid.
    std::string IsChallengedForGemsBy(const OnlinePlayer& player, int stakes) {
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
        Answer(player, id);
        Await(ServiceLocator::Social->Matches->RefreshMatches(true));
        ComeToRest();
        return id;
    }
};

/// What others send may hold up no frame of the game.
class VisitedGame : public OnlineTest {
public:
    using OnlineTest::OnlineTest;

    /// Until nothing moves.
    void Rest() {
        const platform::Seconds end = platform::MainLoop::Get().RealTime() + platform::Seconds(60);
        for (bool isIdle = false; !isIdle && platform::MainLoop::Get().RealTime() < end;)
            Measure([&] { isIdle = engine->RunUntilIdle(platform::Seconds(0)); });
    }
    template <class Work> void Measure(Work work) {
        const double began = SecondsOfWork();
        work();
        longestFrame = std::max(longestFrame, SecondsOfWork() - began);
    }

    double longestFrame = 0; ///< in seconds

private:
    void TestBody() override {}
    /// By the clock of this thread alone: the machine may be busy otherwise, and the service runs here as well.
    static double SecondsOfWork() {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
    }
};

} // namespace client
