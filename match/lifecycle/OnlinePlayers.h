#pragma once

#include "backend/Community.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/rules/BotTurn.h"
#include "platform/core/Files.h"
#include "platform/core/Unwatched.h"
#include "platform/net/HttpClient.h"
#include "platform/scene/Engine.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/SocialManager.h"

namespace client {

/// Somebody who plays through the service without a window of his own, for tests and measurements.
struct OnlinePlayer {
    std::shared_ptr<SocialManager> social = std::make_shared<SocialManager>();
    std::shared_ptr<GameMatchManager> matches;
    std::int64_t id = 0;

    const Match* Find(const std::string& matchId) const { return matches->Service().Find(matchId); }
};

/// Runs the program until somebody has his answer.
template <class T> T AwaitAnswer(platform::Engine& engine, platform::Task<T> task) {
    for (int frames = 0; !task.IsReady() && frames < 100'000; ++frames) {
        engine.Step();
        platform::WaitForThreads();
    }
    return task.Result();
}

/// The account's player, as often as his line is gone: with a restart of the game that runs here, for one.
inline std::unique_ptr<OnlinePlayer> ConnectPlayer(platform::Engine& engine, const backend::ServiceClient& account) {
    auto player = std::make_unique<OnlinePlayer>();
    player->id = account.id;
    const ServiceCaller caller{.AppId = 47,
                               .GameSessionToken = account.playerToken,
                               .UserSessionToken = account.accountToken,
                               .AppVersion = "1.0.0",
                               .DeviceId = account.deviceId,
                               .DeviceLanguage = "en-US"};
    if (AwaitAnswer(engine, player->social->Init(caller, {})) != ServiceError::OK)
        throw std::runtime_error("a player cannot sign in");
    player->matches = std::make_shared<GameMatchManager>(player->social->Matches);
    return player;
}

inline std::unique_ptr<OnlinePlayer> SignInPlayer(platform::Engine& engine, const std::string& address) {
    backend::ServiceClient account(address);
    account.SignIn();
    return ConnectPlayer(engine, account);
}

/// What the game asks for when it starts; requests are not signed, for the players without a window sign none.
inline backend::Settings RulesOfTrials() {
    backend::Settings settings;
    settings.discovery = backend::ReadJson(platform::AssetsFolder() / "Environment/discovery.json");
    return settings;
}

/// A whole turn, played as the computer would.
inline game::QuibbletGameState PlayTurn(const Match& match, game::QuibbletGameState state, Random& random,
                                        int letters = 5) {
    const game::BotTurnRules rules{.player = match.OpponentId(),
                                   .bot = match.MyPlayerId,
                                   .fill = {.seed = game::GetFillTraySeed(match.UniqueId, match.TurnCount)}};
    game::PlayBotTurn(state, rules, letters, random);
    return state;
}

} // namespace client
