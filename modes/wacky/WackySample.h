#pragma once

#include <string>

namespace client {

/// Starts a mode as of yesterday, with the player among twenty others. For samples.
void RunSampleMode(const std::string& mode);

} // namespace client
