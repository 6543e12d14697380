#include "app/logging/LogSources.h"

#include "app/GameState.h"
#include "state/LivePlayer.h"

namespace client {

LogSources& LogSources::Get() {
    static LogSources sources;
    return sources;
}

std::optional<std::int64_t> LogSources::PlayerOfGameState() {
    if (!GameState::Player) return {};
    return GameState::Player->record.id();
}

} // namespace client
