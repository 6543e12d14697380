#pragma once

#include <string_view>

namespace client {

/// Reports the end of a league season, with the player's next league, such as "Rookie2", and final position, from 1.
void LogSeasonResult(std::string_view league, int position);

} // namespace client
