#pragma once

#include "app/net/ServiceClient.h"

namespace game {
class QuibbletGameState;
}

namespace client {

/// What somebody wants to play on.
struct LevelWish {
    std::string Locale = "en-US";
    std::string Difficulty;
    std::vector<std::string> RecentLevels; // rather not these
    std::string Theme;
    bool IsForOne = false; // a match needs the rest of it as well
};

/// Asks the service for a crossword. Nothing, and logged, when it has none, or one that cannot be played.
platform::Task<std::optional<game::QuibbletGameState>> AskForLevel(ServiceCaller caller, LevelWish wish);

/// A crossword as the service writes it: its size and its words with their clues. The error says what is wrong with it.
std::expected<game::QuibbletGameState, std::string> ReadServiceLevel(const json::object& level);

} // namespace client
