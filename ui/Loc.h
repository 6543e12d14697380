#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

namespace client {

/// Texts in the player's language: `Loc::alize(game::General, "level_up_body", {{"level", "7"}})`.
/// A text that exists nowhere reads as its key.
struct Loc {
    using Substitutions = std::initializer_list<std::pair<std::string_view, std::string>>;

    static std::string alize(game::LocalizationSheet sheet, std::string_view key, Substitutions substitutions = {});
    static bool HasKey(game::LocalizationSheet sheet, std::string_view key);
};

} // namespace client
