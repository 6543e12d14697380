#pragma once

#include "game/GameTest.h"
#include "match/lifecycle/OnlinePlayers.h"
#include "match/rules/MatchEnd.h"
#include "services/TestService.h"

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
        for (; !condition() && frames > 0; --frames) engine->Step();
        return condition();
    }

    /// The player is done without a letter placed.
    void Pass() {
        driver.Tap("SubmitButton");
        driver.Tap("ConfirmDialog/QuietButton");
    }

    /// Whether the service sees that there is somebody else, so that who looks for a live match waits for a person.
    bool AreSeveralThere() {
        std::size_t there = 0;
        host.Do([&](backend::Service& service) { there = service.GetWorld().playersThere; });
        return there > 1;
    }
    OnlinePlayer& SignIn() { return *players.emplace_back(SignInPlayer(*engine, host.Address())); }

    std::vector<std::unique_ptr<OnlinePlayer>> players;
};

} // namespace client
