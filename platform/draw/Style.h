#pragma once

#include "platform/draw/TextStyle.h"

#include <filesystem>
#include <map>

namespace platform {

/// Colours, fonts and other values that layouts refer to by name. Get() loads them from assets/style.xml on its first
/// call.
class Style {
public:
    static const Style& Get();
    /// Loads the values from an XML file. Logs invalid values and keeps the defaults instead.
    explicit Style(const std::filesystem::path& file);

    /// Returns a named value from the style file. Layouts refer to the value "teal" as "@teal".
    std::optional<std::string> Value(std::string_view name) const;
    const TextStyle* Text(std::string_view name) const;
    const FontLook* Look(std::string_view name) const;

private:
    template <class T> using Names = std::map<std::string, T, std::less<>>;

    Names<std::string> values;
    Names<TextStyle> texts;
    Names<FontLook> looks;
};

} // namespace platform
