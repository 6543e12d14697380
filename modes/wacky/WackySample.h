#pragma once

#include <string>

namespace client {

/// For samples: lets a mode run since yesterday, with the player among twenty others.
void RunSampleMode(const std::string& mode);

} // namespace client
