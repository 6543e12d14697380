#pragma once

#include <string>

namespace client {

/// Starts a sample event with special rules. `mode` is the name of the rules, e.g. "bonus".
void RunSampleMode(const std::string& mode);

} // namespace client
