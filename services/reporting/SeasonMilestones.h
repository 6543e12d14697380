#pragma once

#include <string_view>

namespace client {

/// A league season is over: in which league the player goes on, such as "Rookie2", and which place he had, from 1 on.
void LogSeasonResult(std::string_view league, int position);

} // namespace client
