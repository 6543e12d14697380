#pragma once

#include <string_view>

namespace client {

/// Whether `name` comes before `other` in a list that people read: "anna", "Émile", "Zoe".
bool SortsBefore(std::string_view name, std::string_view other);

} // namespace client
