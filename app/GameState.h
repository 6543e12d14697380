#pragma once

#include "platform/core/Time.h"

#include <memory>
#include <optional>
#include <string>

namespace game {
class LivePlayer;
}

namespace client {

class QuibbletsGameboard;

/// Global state of the game, apart from its services. Most values survive a restart of the game.
struct GameState {
    static inline std::shared_ptr<game::LivePlayer> Player; // empty until the player is known
    static inline std::int64_t GameAccountId = 0;           // id of the current player; 0 until it is known
    static inline std::string TemporaryScreenName;          // name to suggest to a new player; nothing sets it yet

    // --- The current start of the game
    static inline platform::Time ApplicationStartTime;
    static inline std::string SessionId;
    static inline int TraceMode = 0;         // which sessions send a trace log: 0 none, 1 a player's first, 2 all
    static inline bool LoadComplete = false; // the start-up has ended, successfully or not
    static inline bool IsRestarting = false;
    static inline bool DidSeeTurnExpired = false; // whether the player has used up today's free turns
    static inline std::string LoadDebugBuffer;    // log with the duration of each start-up step

    // --- Received from the backend at start-up
    static inline game::ServiceDiscoveryResponse ProductConfiguration;
    static inline std::optional<game::GeoIpInformation> GeoIp;
    static inline std::string RawAdConfiguration, RawAdPlatformConfiguration, RawInstrumentationConfiguration;

    // --- Matches
    static inline std::weak_ptr<QuibbletsGameboard> Gameboard; // the current board
    static inline std::string GameStartTrigger;                // what started the match, for analytics
    static inline int ContextGameStakes = 0;
    static inline bool DidInstantBotCreate = false;
    static inline int BotMatchesActivatedThisSession = 0;
    static inline bool HasSubmittedTurnSinceLastAd = false;
    static inline bool DidJustUnlockLevel = false;
    static inline int LastLevelBeat = -1;
    static inline bool IsBeginningAd = false;

    // --- From a password reset link
    static inline std::string ResetPasswordHash, ResetPasswordToken;
    static inline bool GoToResetPassword = false;

    /// Returns the difficulty that the player chose last. The default is "Easy", or higher in an experiment.
    static std::string CurrentGameDifficulty();
    static void SetCurrentGameDifficulty(std::string_view difficulty);
    static std::string CurrentChallengesDifficulty();
    static void SetCurrentChallengesDifficulty(std::string_view difficulty);

    /// Whether ads are known to break the game on this device.
    static bool IsAdRestrictedDevice();
    /// Whether to request no ads, because they are known to break the game on this device. Only in an experiment.
    static bool ShouldAdRestrictDevice();
    static bool IsMainThread();
};

} // namespace client
