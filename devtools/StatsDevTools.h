#pragma once

namespace client {

/// Records the events for the developer page. Called in every frame, since each restart of the game creates a new
/// AnalyticsManager.
void ListenToAnalytics();

} // namespace client
