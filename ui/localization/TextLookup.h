#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

namespace client {

/// The names of placeholders, without braces, and their values. The placeholders are replaced in this order, so a value
/// may itself contain placeholders that come later in the list.
using TextValues = std::span<const std::pair<std::string_view, std::string>>;

struct TextRequest {
    game::LocalizationSheet sheet;
    std::string_view key;
    TextValues values = {};
    /// Returned if the text is missing. Without a fallback, "Sheet:key" is returned.
    std::optional<std::string_view> fallback = {};
    /// If true, a missing text is not logged as an error.
    bool suppressErrors = false;

    std::string SheetKey() const;
    std::string Fallback() const { return fallback ? std::string(*fallback) : SheetKey(); }
    void LogError(std::string_view what, std::string_view where) const;
};

struct FoundText {
    std::string text;
    bool wasTranslated = false;
};

/// Converts a key to its form in the tables: "Shop Title" becomes "shop_title".
inline std::string FormatKey(std::string_view key) {
    std::string formatted(key);
    for (char& c : formatted) {
        if (c == ' ') c = '_';
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    }
    return formatted;
}

/// Returns a text with its values filled in and its markup expanded.
FoundText Localize(const game::LocalizationSet& locSet, const TextRequest& request);

} // namespace client
