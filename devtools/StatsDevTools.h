#pragma once

namespace client {

/// Records analytics events for the developer page. Call this in every frame, since a restart of the game ends the
/// recording.
void ListenToAnalytics();

} // namespace client
