#pragma once

namespace client {

/// Records the analytics events that the developer page shows. Called in every frame, since each restart of the game
/// creates a new AnalyticsManager.
void ListenToAnalytics();

} // namespace client
