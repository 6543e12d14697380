#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace client {

/// Texts in the player's language: `Loc::alize(game::General, "level_up_body", {{"level", "7"}})`.
/// A text that is missing reads as its sheet and key, "General:level_up_body", and is logged.
struct Loc {
    using Substitutions = std::initializer_list<std::pair<std::string_view, std::string>>;

    static std::string alize(game::LocalizationSheet sheet, std::string_view key, Substitutions substitutions = {});
    /// From the General sheet.
    static std::string alize(std::string_view key, Substitutions substitutions = {});
    static std::string alize(const game::LocalizationKey& key, Substitutions substitutions = {});
    /// A text that somebody else sent, to be read here in our own language.
    static std::string alize(const game::LocalizationBlob& blob);
    static bool HasKey(game::LocalizationSheet sheet, std::string_view key);

    /// What a content record is called: "coin", or "coins" for every quantity but 1.
    static std::string GetFriendlyName(const game::EntityTemplate& record, int quantity = 1);
    static std::string GetDesc(const game::EntityTemplate& record);
    /// "1,250 coins"; one of something is just "coin", unless the quantity is asked for.
    static std::string Resource(const game::EntityTemplate& record, int quantity, bool forceQuantity = false);

    /// What a match of this difficulty ("Easy", "Medium", "Hard") is called; none for any other.
    static std::optional<game::LocalizationKey> GetDifficultyLocalizationKey(std::string_view difficulty);
    static std::string Difficulty(std::string_view difficulty);

    /// Shows every text as stars, to find those that do not come from here. Never in a release.
    static bool DebugLoc();
    static void SetDebugLoc(bool enabled);
};

} // namespace client
