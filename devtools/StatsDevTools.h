#pragma once

namespace client {

/// Records analytics events for the developer page. Called in every frame, since a restart replaces the manager.
void ListenToAnalytics();

} // namespace client
