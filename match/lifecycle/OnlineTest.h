#pragma once

#include "game/GameTest.h"
#include "match/lifecycle/OnlinePlayers.h"
#include "match/rules/MatchEnd.h"

namespace client {

/// A service and a program for players who need no window. The program's own player sees nothing of them.
class OnlineTest : public RunningGameTest {
protected:
    OnlineTest() {
        SetApiHost(host.Address());
        platform::HttpClient::Get().SetPatience(std::chrono::milliseconds(2));
    }
    ~OnlineTest() override {
        players.clear();
        engine.reset();
        SetApiHost("");
        platform::HttpClient::Get().SetPatience(std::chrono::milliseconds(0));
    }

public:
    using OnlinePlayer = client::OnlinePlayer;

    /// Runs the program until somebody has his answer.
    template <class T> T Await(platform::Task<T> task) { return AwaitAnswer(*engine, std::move(task)); }
    template <class Condition> bool Until(Condition condition, int frames = 2000) {
        for (; !condition() && frames > 0; --frames) engine->Step();
        return condition();
    }

    OnlinePlayer& SignIn() { return *players.emplace_back(SignInPlayer(*engine, host.Address())); }

    backend::ServiceHost host{RulesOfTrials()};
    std::vector<std::unique_ptr<OnlinePlayer>> players;
};

} // namespace client
