#pragma once

namespace client {

/// Keeps what is counted for the developer's page; asked in every frame.
void ListenToAnalytics();

} // namespace client
