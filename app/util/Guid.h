#pragma once

#include <string>

namespace client {

/// "3f2504e0-4f89-41d3-9a0c-0305e82c3301", a new one each time.
std::string NewGuid();

} // namespace client
