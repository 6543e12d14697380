#pragma once

#include <functional>
#include <optional>
#include <string>

namespace client {

/// The action that the error popup offers when the game cannot continue.
enum class PanicSolution { Unknown = 0, None = 1, Update = 2, Restart = 3, AppDown = 4 };

struct PanicReport {
    std::string header, body; // shown to the player; if empty, the popup shows its default text
    std::string message;      // for analytics and the log
    PanicSolution solution = PanicSolution::Restart;
};

/// Stops the game because of a severe error. In the next frame, MainGame shows the report to the player.
void Panic(PanicReport report);

/// Returns the pending report and clears it.
std::optional<PanicReport> TakePanic();

} // namespace client
