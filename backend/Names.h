#pragma once

#include <boost/json.hpp>

#include <string>
#include <string_view>

namespace backend {

/// Removes line breaks, invisible characters, those that change the text direction, and spaces at both ends.
std::string CleanName(std::string_view text);
/// Whether one of the text's words is among the "RudeWords" of the community's rules.
bool IsRude(std::string_view text, const boost::json::object& rules);
/// Replaces rude words by asterisks.
std::string Censor(std::string text, const boost::json::object& rules);
/// Folds case in any script, to find and compare names.
std::string FoldCase(std::string_view text);
/// Returns the length in UTF-16 units, as clients count it.
int Utf16Length(std::string_view text);

} // namespace backend
