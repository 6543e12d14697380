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

/// Expands what texts are written with: <strong>, <br> and %APP_NAME%.
std::string ApplyWildCards(std::string text);
/// Line breaks only.
std::string ReverseApplyWildCards(std::string text);
std::string WrapWithRichTextBoldTag(std::string_view body);
std::string WrapWithRichTextItalicsTag(std::string_view body);
std::string WrapWithRichTextColorTag(std::string_view body, std::string_view color);
std::string WrapWithRichTextSizeTag(std::string_view body, int size);

// --- Changing texts.

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to);
using platform::Trim;
/// Joins with one "/" between the parts, whatever slashes they bring along.
std::string UriCombine(std::initializer_list<std::string_view> parts);
/// Typographic quotes become plain ones.
std::string ReplaceSmartQuotes(std::string text);
/// Typographic quotes become plain ones in JSON that a person typed.
std::string ScrubJsonString(std::string rawJson);
/// Clues mark with "#" where a word may break.
std::string ReplaceSoftHyphens(std::string text);
/// Drops the marks that choose between two looks of a character, which our text labels would show as boxes.
std::string PreparePossibleEmojiText(std::string_view text);

/// Cuts to a length in UTF-16 units, the message included where it fits. Never leaves half a character.
std::string TruncateString(std::string_view text, int maxLength, std::string_view message);
/// Keeps both ends, with the message between them.
std::string TruncateStringMiddle(std::string_view text, int maxLength, std::string_view message);

/// What people see as single characters: with their accents, joined emojis as one.
std::vector<std::string> GraphemeClusters(std::string_view text);
std::string Reverse(std::string_view text);

// --- Reading texts.

/// A whole number with optional sign and surrounding blanks; none when anything else is there or it does not fit.
template <std::integral Number> std::optional<Number> ParseNumber(std::string_view text);

/// "True" or "False" in any letter case.
std::optional<bool> ParseBool(std::string_view text);

bool IsValidEmail(std::string_view email);
/// Insertions, deletions and replacements of UTF-16 units that lead from one text to the other.
int LevenshteinDistance(std::string_view from, std::string_view to);

std::string Base64Encode(std::string_view bytes);
std::optional<std::string> Base64Decode(std::string_view text);

// --- Values as text, the same in every language.

/// "name=value" and the separator for each field.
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
