#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

namespace client {

/// Names in braces and what takes their places, filled in one after the other.
using TextValues = std::span<const std::pair<std::string_view, std::string>>;

struct TextRequest {
    game::LocalizationSheet sheet;
    std::string_view key;
    TextValues values = {};
    /// Stands in for a missing text; without it that is "Sheet:key".
    std::optional<std::string_view> fallback = {};
    /// For those who only want to know whether there is a text.
    bool suppressErrors = false;

    std::string SheetKey() const;
    std::string Fallback() const { return fallback ? std::string(*fallback) : SheetKey(); }
    void LogError(std::string_view what, std::string_view where) const;
};

struct FoundText {
    std::string text;
    bool wasTranslated = false;
};

/// Tables hold their keys like this: "Shop Title" is "shop_title".
inline std::string FormatKey(std::string_view key) {
    std::string formatted(key);
    for (char& c : formatted) {
        if (c == ' ') c = '_';
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    }
    return formatted;
}

/// A text of one language, with its values filled in and its markup expanded.
FoundText Localize(const game::LocalizationSet& locSet, const TextRequest& request);

} // namespace client
