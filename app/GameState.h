#pragma once

#include "platform/core/Time.h"

#include <memory>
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
    static inline platform::Time ApplicationStartTime;
    static inline std::string SessionId;
    static inline bool LoadComplete = false; // the start-up has ended, well or not
    static inline bool IsRestarting = false;
    static inline bool DidSeeTurnExpired = false;
    static inline std::string LoadDebugBuffer; // a line per finished start-up step

    static inline std::weak_ptr<QuibbletsGameboard> Gameboard; // the board that is laid out now
    static inline std::string GameStartTrigger;                // what started the match, for analytics
};

} // namespace client
