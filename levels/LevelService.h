#pragma once

#include "app/net/ServiceClient.h"

namespace game {
class QuibbletGameState;
}

namespace client {

struct LevelRequest {
    std::string Locale = "en-US";
    std::string Difficulty;
    std::vector<std::string> RecentLevels; // ids of levels to avoid
    std::string Theme;
    bool IsSolo = false; // whether the crossword is for solo mode; `Theme` is then ignored
};

/// Requests a crossword from the service. If the request fails or the crossword cannot be played, returns none and logs
/// an error.
platform::Task<std::optional<game::QuibbletGameState>> RequestLevel(ServiceCaller caller, LevelRequest request);

/// Parses a crossword in the service's format: its size, and its words with their clues.
std::expected<game::QuibbletGameState, std::string> ReadServiceLevel(const json::object& level);

} // namespace client
