#pragma once

#include <string>
#include <string_view>

namespace client {

// Names, chat lines and all else that somebody outside wrote. Before it is shown or stored it goes through here.

/// Without control characters, line breaks and what hides or turns the rest of a row; at most so many UTF-16 units.
std::string CleanForeignText(std::string_view text, int longest = 750);
/// A cleaned text for a label: markup in it is shown as it was typed.
std::string ShowForeignText(std::string_view text, int longest = 750);
/// For an HTML mail.
std::string EscapeHtml(std::string text);

/// Whether it can name one of a folder's pictures or layouts, and nothing outside that folder.
bool IsAssetName(std::string_view name);

} // namespace client
