#pragma once

#include <string_view>

namespace client {

/// Whether one name stands before the other in a list that people read: "anna", "Émile", "Zoe".
bool ReadsBefore(std::string_view name, std::string_view other);

} // namespace client
