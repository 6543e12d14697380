#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

namespace client {

/// Placeholders in braces and their values, filled in one after the other.
using TextValues = std::span<const std::pair<std::string_view, std::string>>;

struct TextRequest {
    game::LocalizationSheet sheet;
    std::string_view key;
    TextValues values = {};
    /// Replaces a missing text. The default is "Sheet:key".
    std::optional<std::string_view> fallback = {};
    /// Set it to check only whether a text exists.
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
