#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace game {

class QuibbletGameState;

/// What the check reads of an unfinished turn that was saved on the device.
struct SavedTurnFacts {
    struct Letter {
        std::string letter;
        bool isInTray = false;
        int trayIndex = 0;
    };
    std::string matchId;
    int turnNumber = 0;
    std::vector<Letter> letters; // wherever they lie
};

/// Why a saved turn cannot go on, for the log. One that no longer fits the match is thrown away: its letters would
/// appear twice or be lost.
std::optional<std::string> FindSavedTurnFault(const SavedTurnFacts& saved, const QuibbletGameState& state,
                                              std::int64_t player, std::string_view matchId, int turnCount);

/// Lines for the log when the letters shown at the start of a turn are not those that were saved, or when the board has
/// no cells for them. `match` names the match, at the end of each line.
std::vector<std::string> DescribeLetterMismatches(const SavedTurnFacts& saved, std::span<const std::string> shown,
                                                  const QuibbletGameState& state, std::string_view match);

} // namespace game
