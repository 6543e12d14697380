#pragma once

#include <string>
#include <string_view>

namespace client {

// Cleans untrusted text, such as other players' names and chat messages. Call these functions before such text is shown
// or stored.

/// Removes control characters and invisible characters that change the text direction, replaces line breaks with
/// spaces, and truncates the text to `maxLength` UTF-16 units.
std::string CleanUntrustedText(std::string_view text, int maxLength = 750);
/// Cleans the text and escapes its markup, so that a label shows it literally.
std::string EscapeUntrustedText(std::string_view text, int maxLength = 750);
/// Escapes text for an HTML e-mail.
std::string EscapeHtml(std::string text);

/// Whether the untrusted name can be used in an asset path without leaving the folder.
bool IsAssetName(std::string_view name);

} // namespace client
