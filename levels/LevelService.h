#pragma once

#include "app/net/ServiceClient.h"

namespace game {
class QuibbletGameState;
}

namespace client {

/// A request for a level.
struct LevelRequest {
    std::string Locale = "en-US";
    std::string Difficulty;
    std::vector<std::string> RecentLevels; // levels to avoid
    std::string Theme;
    bool IsSolo = false; // a solo crossword, which has no theme
};

/// Requests a crossword from the service. Logs an error and returns none if there is none, or if it cannot be played.
platform::Task<std::optional<game::QuibbletGameState>> RequestLevel(ServiceCaller caller, LevelRequest request);

/// Parses a crossword of the service: its size, and its words with their clues.
std::expected<game::QuibbletGameState, std::string> ReadServiceLevel(const json::object& level);

} // namespace client
