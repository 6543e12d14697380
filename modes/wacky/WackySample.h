#pragma once

#include <string>

namespace client {

/// Starts a sample event with the special rules `mode`, e.g. "bonus", as if it had begun yesterday. Its ranking
/// contains the player and 19 others.
void RunSampleMode(const std::string& mode);

} // namespace client
