#pragma once

namespace client {

/// Creates seasons of 28 days that start every 30 days. The first one started `daysAgo` days ago.
void ScheduleSampleSeasons(int daysAgo);

} // namespace client
