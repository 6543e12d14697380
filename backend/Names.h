#pragma once

#include <boost/json.hpp>

#include <string>
#include <string_view>

namespace backend {

/// A name as all others will read it: without line breaks, marks that turn a row of text, and letters that nobody sees.
std::string CleanName(std::string_view text);
/// Whether one of its words is among the "RudeWords" of the community's rules.
bool IsRude(std::string_view text, const boost::json::object& rules);
/// With stars in the place of such words.
std::string Censor(std::string text, const boost::json::object& rules);
/// Gives one text for "Anna" and "ANNA", in any script: for finding and comparing names.
std::string FoldCase(std::string_view text);
/// Counted as games count it.
int LengthOf(std::string_view text);

} // namespace backend
