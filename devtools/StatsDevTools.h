#pragma once

namespace client {

/// Call this in every frame, since a restart of the game ends the recording.
void ListenToAnalytics();

} // namespace client
