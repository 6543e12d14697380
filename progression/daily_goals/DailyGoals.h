#pragma once

namespace client {

struct Features;
/// A goal each day: at home, after turns, and in the evening as a reminder.
void RegisterDailyGoals(Features& features);

} // namespace client
