#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

namespace client {

/// Returns texts in the player's language: `Loc::alize(game::General, "level_up_body", {{"level", "7"}})`.
struct Loc {
    using Substitutions = std::initializer_list<std::pair<std::string_view, std::string>>;

    static std::string alize(game::LocalizationSheet sheet, std::string_view key, Substitutions substitutions = {});
    /// Like the function above, for a text in the General sheet.
    static std::string alize(std::string_view key, Substitutions substitutions = {});
    static std::string alize(const game::LocalizationKey& key, Substitutions substitutions = {});
    /// Localises a text that another player or the service has sent as a key with values.
    static std::string alize(const game::LocalizationBlob& blob);
    static bool HasKey(game::LocalizationSheet sheet, std::string_view key);

    /// Returns the name of a content record: "coin", or "coins" for every quantity but 1.
    static std::string GetFriendlyName(const game::EntityTemplate& record, int quantity = 1);
    static std::string GetDesc(const game::EntityTemplate& record);
    /// Returns an amount with its name, such as "1,250 coins". For a quantity of 1, returns just "coin", unless
    /// `forceQuantity` is set.
    static std::string Resource(const game::EntityTemplate& record, int quantity, bool forceQuantity = false);

    /// `difficulty` is "Easy", "Medium" or "Hard". Returns the text key of its name; none for any other text.
    static std::optional<game::LocalizationKey> GetDifficultyLocalizationKey(std::string_view difficulty);
    static std::string Difficulty(std::string_view difficulty);
    /// Returns the difficulty whose name has this text key; empty for any other key. Each difficulty has two names,
    /// since an experiment changes them. The keys of both are accepted.
    static std::string_view FindDifficulty(std::string_view key);

    /// Whether every localised text is shown as asterisks, so that the remaining readable texts are those that are
    /// hard-coded. Always false in releases.
    static bool DebugLoc();
    static void SetDebugLoc(bool enabled);
};

} // namespace client
