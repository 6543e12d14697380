#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace game {

class QuibbletGameState;

/// The data of a saved, unfinished turn that the functions below compare with the match.
struct SavedTurnFacts {
    struct Letter {
        std::string letter;
        bool isInTray = false;
        int trayIndex = 0;
    };
    std::string matchId;
    int turnNumber = 0;
    std::vector<Letter> letters; // in the tray, in the trash or on the board
};

/// Returns a log message that says why a saved turn no longer fits the match; none if it fits.
std::optional<std::string> FindSavedTurnFault(const SavedTurnFacts& saved, const QuibbletGameState& state,
                                              std::int64_t player, std::string_view matchId, int turnCount);

/// Compares the player's saved letters with the letters on the screen and with the board. Returns a log line for each
/// letter whose number does not fit.
std::vector<std::string> DescribeLetterMismatches(const SavedTurnFacts& saved,
                                                  std::span<const std::string> shownLetters,
                                                  const QuibbletGameState& state, std::string_view matchDescription);

} // namespace game
