#pragma once

#include <string_view>

namespace client {

/// Whether `name` sorts before `other` for a reader: "anna", "Émile", "Zoe".
bool SortsBefore(std::string_view name, std::string_view other);

} // namespace client
