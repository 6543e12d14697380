#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <fmt/format.h>

#include "platform/core/Time.h"
#include "platform/core/Trim.h"

namespace client {

// --- Markup.

/// Replaces <strong> with a colour tag, <br> with a line break, and %APP_NAME% with the name of the game.
std::string ApplyWildCards(std::string text);
/// Replaces line breaks with <br>. This is not a complete reversal of ApplyWildCards, since <strong> and %APP_NAME% are
/// not restored.
std::string ReverseApplyWildCards(std::string text);
std::string WrapWithRichTextBoldTag(std::string_view body);
std::string WrapWithRichTextItalicsTag(std::string_view body);
std::string WrapWithRichTextColorTag(std::string_view body, std::string_view color);
std::string WrapWithRichTextSizeTag(std::string_view body, int size);

// --- Changing texts.

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to);
using platform::Trim;
/// Joins the parts with exactly one "/" between them.
std::string UriCombine(std::initializer_list<std::string_view> parts);
/// Replaces typographic quotes with the ASCII quotes ' and ".
std::string ReplaceSmartQuotes(std::string text);
/// Replaces typographic quotes in JSON that was typed by hand.
std::string ScrubJsonString(std::string rawJson);
/// Replaces "#", which marks a possible word break in clues, with a soft hyphen.
std::string ReplaceSoftHyphens(std::string text);
/// Removes variation selectors, which text labels would show as boxes.
std::string PreparePossibleEmojiText(std::string_view text);

/// Truncates a text to `maxLength` UTF-16 units. `message` replaces its end, if there is room for it. Never splits a
/// surrogate pair.
std::string TruncateString(std::string_view text, int maxLength, std::string_view message);
/// Like TruncateString, but `message` replaces the middle of the text.
std::string TruncateStringMiddle(std::string_view text, int maxLength, std::string_view message);

/// Splits a text into the characters that a reader sees. An accent stays with its letter, and a joined emoji is one
/// character.
std::vector<std::string> GraphemeClusters(std::string_view text);
std::string Reverse(std::string_view text);

// --- Reading texts.

/// Parses an integer with optional sign and surrounding blanks. Returns none for any other text or on overflow.
template <std::integral Number> std::optional<Number> ParseNumber(std::string_view text);

/// Parses "true" or "false" in any letter case.
std::optional<bool> ParseBool(std::string_view text);

bool IsValidEmail(std::string_view email);
/// Returns the edit distance, counted in UTF-16 units.
int LevenshteinDistance(std::string_view from, std::string_view to);

std::string Base64Encode(std::string_view bytes);
std::optional<std::string> Base64Decode(std::string_view text);

// --- Values as text, the same in every language.

/// Writes each field as "name=value", followed by the separator.
std::string ObjectToString(std::initializer_list<std::pair<std::string_view, std::string>> fields,
                           std::string_view separator);

std::string GetAnalyticsValueString(platform::Time value);
template <class Value> std::string GetAnalyticsValueString(const Value& value) {
    if constexpr (std::same_as<Value, bool>)
        return value ? "True" : "False";
    else if constexpr (std::is_arithmetic_v<Value>)
        return fmt::to_string(value);
    else
        return std::string(value);
}
template <class Value> std::string GetAnalyticsValueString(const std::optional<Value>& value, std::string_view none) {
    return value ? GetAnalyticsValueString(*value) : std::string(none);
}

} // namespace client
