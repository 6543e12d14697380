#pragma once

namespace client {

struct Features;
/// Registers the daily goal: its card, its progress after turns, and its notifications.
void RegisterDailyGoals(Features& features);

} // namespace client
