#pragma once

namespace client {

/// Seasons of the pass as the service tells them, one every 30 days for 28. The first began so many days ago.
void RunSampleSeasons(int daysAgo);

} // namespace client
