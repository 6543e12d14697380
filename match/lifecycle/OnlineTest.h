#pragma once

#include "backend/Community.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"
#include "game/GameTest.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/rules/BotTurn.h"
#include "match/rules/MatchEnd.h"
#include "platform/core/Files.h"
#include "platform/net/HttpClient.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/SocialManager.h"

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
    /// Runs the program until somebody has his answer.
    template <class T> T Await(platform::Task<T> task) {
        for (int frames = 0; !task.IsReady() && frames < 100'000; ++frames) engine->Step();
        return task.Result();
    }
    template <class Condition> bool Until(Condition condition, int frames = 2000) {
        for (; !condition() && frames > 0; --frames) engine->Step();
        return condition();
    }

    struct OnlinePlayer {
        std::shared_ptr<SocialManager> social = std::make_shared<SocialManager>();
        std::shared_ptr<GameMatchManager> matches;
        std::int64_t id = 0;

        const Match* Find(const std::string& matchId) const { return matches->Service().Find(matchId); }
    };
    OnlinePlayer& SignIn() {
        backend::ServiceClient account(host.Address());
        account.SignIn();
        auto player = std::make_unique<OnlinePlayer>();
        player->id = account.id;
        const ServiceCaller caller{.AppId = 47,
                                   .GameSessionToken = account.playerToken,
                                   .UserSessionToken = account.accountToken,
                                   .AppVersion = "1.0.0",
                                   .DeviceId = account.deviceId,
                                   .DeviceLanguage = "en-US"};
        EXPECT_EQ(Await(player->social->Init(caller, {})), ServiceError::OK);
        player->matches = std::make_shared<GameMatchManager>(player->social->Matches);
        return *players.emplace_back(std::move(player));
    }

    /// What the game asks for when it starts; requests are not signed, for the players without a window sign none.
    static backend::Settings Rules() {
        backend::Settings settings;
        settings.discovery = backend::ReadJson(platform::AssetsFolder() / "Environment/discovery.json");
        return settings;
    }
    backend::ServiceHost host{Rules()};
    std::vector<std::unique_ptr<OnlinePlayer>> players;
};

/// A whole turn, played as the computer would.
inline game::QuibbletGameState PlayTurn(const Match& match, game::QuibbletGameState state, Random& random) {
    const game::BotTurnRules rules{.player = match.OpponentId(),
                                   .bot = match.MyPlayerId,
                                   .fill = {.seed = game::GetFillTraySeed(match.UniqueId, match.TurnCount)}};
    game::PlayBotTurn(state, rules, 5, random);
    return state;
}

} // namespace client
