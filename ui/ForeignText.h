#pragma once

#include <string>
#include <string_view>

namespace client {

// Cleans text from outside, such as other players' names and chat lines. Use it before the text is shown or stored.

/// Removes control characters and marks for the text direction, replaces line breaks with spaces, and truncates to
/// `maxLength` UTF-16 units.
std::string CleanForeignText(std::string_view text, int maxLength = 750);
/// Cleans a text for a label and escapes its markup.
std::string EscapeForeignText(std::string_view text, int maxLength = 750);
/// Escapes text for an HTML e-mail.
std::string EscapeHtml(std::string text);

/// Whether the name is safe in an asset path, so that it cannot leave its folder.
bool IsAssetName(std::string_view name);

} // namespace client
