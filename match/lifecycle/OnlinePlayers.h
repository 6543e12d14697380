#pragma once

#include "backend/Community.h"
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/rules/BotTurn.h"
#include "platform/core/Files.h"
#include "platform/core/Headless.h"
#include "platform/net/HttpClient.h"
#include "platform/scene/Engine.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/SocialManager.h"

namespace client {

/// A simulated player with a connection to the service, but without a user interface. For tests and benchmarks.
struct OnlinePlayer {
    std::shared_ptr<SocialManager> social = std::make_shared<SocialManager>();
    std::shared_ptr<GameMatchManager> matches;
    std::int64_t id = 0;

    const Match* Find(const std::string& matchId) const { return matches->Service().Find(matchId); }
};

/// Runs frames of the engine until the task is done. Returns the task's result.
template <class T> T AwaitResult(platform::Engine& engine, platform::Task<T> task) {
    for (int frames = 0; !task.IsReady() && frames < 100'000; ++frames) {
        engine.Step();
        platform::WaitForBackgroundThreads();
    }
    return task.Result();
}

/// Creates a simulated player who is signed in to this account. The player runs in the same process as the game under
/// test, and loses the connection when that game restarts. Create a new player after each restart.
inline std::unique_ptr<OnlinePlayer> ConnectPlayer(platform::Engine& engine, const backend::ServiceClient& account) {
    auto player = std::make_unique<OnlinePlayer>();
    player->id = account.id;
    const ServiceCaller caller{.AppId = 47,
                               .GameSessionToken = account.playerToken,
                               .UserSessionToken = account.accountToken,
                               .AppVersion = "1.0.0",
                               .DeviceId = account.deviceId,
                               .DeviceLanguage = "en-US"};
    if (AwaitResult(engine, player->social->Init(caller, {})) != ServiceError::OK)
        throw std::runtime_error("a player cannot sign in");
    player->matches = std::make_shared<GameMatchManager>(player->social->Matches);
    return player;
}

inline std::unique_ptr<OnlinePlayer> SignInPlayer(platform::Engine& engine, const std::string& address) {
    backend::ServiceClient account(address);
    account.SignIn();
    return ConnectPlayer(engine, account);
}

/// Returns settings without a signing salt, since simulated players do not sign their requests.
inline backend::Settings TestServiceSettings() {
    backend::Settings settings;
    settings.discovery = backend::ReadJson(platform::AssetsFolder() / "Environment/discovery.json");
    return settings;
}

/// Plays a whole turn in the same way as a bot.
inline game::QuibbletGameState PlayTurn(const Match& match, game::QuibbletGameState state, Random& random,
                                        int letterCount = 5) {
    const game::BotTurnRules rules{.player = match.OpponentId(),
                                   .bot = match.MyPlayerId,
                                   .fill = {.seed = game::GetFillTraySeed(match.UniqueId, match.TurnCount)}};
    game::PlayBotTurn(state, rules, letterCount, random);
    return state;
}

} // namespace client
