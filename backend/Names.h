#pragma once

#include <string>
#include <string_view>

namespace backend {

/// A name as all others will read it: without line breaks, marks that turn a row of text, and letters that nobody sees.
std::string CleanName(std::string_view text);
/// Counted as games count it.
int LengthOf(std::string_view text);

} // namespace backend
