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

/// What the whole session shares besides its services. Everything survives a restart until its owner writes it again;
/// the boot component resets what belongs to one start.
struct GameState {
    static inline std::shared_ptr<game::LivePlayer> Player; // empty until the player is known
    static inline std::int64_t GameAccountId = 0;           // who is signed in on this device; 0 before
    static inline std::string TemporaryScreenName;          // chosen before there is a profile that could hold it

    // --- This start
    static inline platform::Time ApplicationStartTime;
    static inline std::string SessionId;
    static inline int TraceMode = 0;         // 0 never, 1 in a player's first session, 2 always
    static inline bool LoadComplete = false; // the start-up has ended, well or not
    static inline bool IsRestarting = false;
    static inline bool DidSeeTurnExpired = false;
    static inline std::string LoadDebugBuffer; // a line per finished start-up step

    // --- What the backend told at the start
    static inline game::ServiceDiscoveryResponse ProductConfiguration;
    static inline std::optional<game::GeoIpInformation> GeoIp;
    static inline std::string RawAdConfiguration, RawAdPlatformConfiguration, RawInstrumentationConfiguration;

    // --- Matches
    static inline std::weak_ptr<QuibbletsGameboard> Gameboard; // the board that is laid out now
    static inline std::string GameStartTrigger;                // what started the match, for analytics
    static inline int ContextGameStakes = 0;                   // of the match that is being set up
    static inline bool DidInstantBotCreate = false;
    static inline int BotMatchesActivatedThisSession = 0;
    static inline bool HasSubmittedTurnSinceLastAd = false;
    static inline bool DidJustUnlockLevel = false;
    static inline int LastLevelBeat = -1;
    static inline bool IsBeginningAd = false;

    // --- From a link that resets the password
    static inline std::string ResetPasswordHash, ResetPasswordToken;
    static inline bool GoToResetPassword = false;

    /// What the player chose last. At first "Easy", unless an experiment begins with more.
    static std::string CurrentGameDifficulty();
    static void SetCurrentGameDifficulty(std::string_view difficulty);
    static std::string CurrentChallengesDifficulty();
    static void SetCurrentChallengesDifficulty(std::string_view difficulty);

    /// Devices on which advertisements are known to break the game.
    static bool IsAdRestrictedDevice();
    /// Whether they are kept off this one.
    static bool ShouldAdRestrictDevice();
    /// Whether this is the thread that everything runs on.
    static bool IsMainThread();
};

} // namespace client
