#pragma once

#include <functional>
#include <optional>
#include <string>

namespace client {

/// What the player can do about a game that cannot go on.
enum class PanicSolution { Unknown = 0, None = 1, Update = 2, Restart = 3, AppDown = 4 };

struct PanicReport {
    std::string header, body; // shown to the player; where nothing better is known, the popup has its own words
    std::string message;      // for analytics and the log
    PanicSolution solution = PanicSolution::Restart;
};

/// Stops the game: the boot component shows the latest report with the next frame.
void Panic(PanicReport report);

/// The report that waits to be shown, taken once.
std::optional<PanicReport> TakePanic();

} // namespace client
