#pragma once

#include <string>

namespace client {

/// Starts a sample event with the special rules `mode`, e.g. "bonus".
void RunSampleMode(const std::string& mode);

} // namespace client
