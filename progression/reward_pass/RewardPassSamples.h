#pragma once

namespace client {

/// Creates three seasons of the reward pass. Each lasts 28 days, and starts 30 days after the previous one. The first
/// one started `daysAgo` days ago.
void ScheduleSampleSeasons(int daysAgo);

} // namespace client
