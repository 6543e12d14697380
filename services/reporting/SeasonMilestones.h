#pragma once

#include <string_view>

namespace client {

/// Reports the result of a league season to analytics. `league` is the player's league in the next season, such as
/// "Rookie2". `position` is the final position, counted from 1.
void LogSeasonResult(std::string_view league, int position);

} // namespace client
