#include "ui/Loc.h"

#include "app/GameConstants.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Markup.h"
#include "state/BoardSizes.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "ui/localization/LocalizationManager.h"

namespace client {

namespace {

constexpr std::string_view DebugLocPreference = "Loc.DEBUG_LOC";

platform::Preferences& Preferences() { return platform::Devices::Get().store.preferences; }

const ILocalizationManager& Texts() {
    if (ServiceLocator::LocalizationManager) return *ServiceLocator::LocalizationManager;
    // Tools, tests and the first screens have no LocalizationManager. They use the texts that are packed with the game.
    static std::string language;
    static std::shared_ptr<EditorLocalizationManager> packedTexts;
    if (std::string stored = PlayerPreferencesManager().Locale(); !packedTexts || language != stored) {
        packedTexts = std::make_shared<EditorLocalizationManager>(stored);
        language = std::move(stored);
    }
    return *packedTexts;
}

/// Returns the value as text, to be inserted into another text; empty if it is longer than 1000 bytes. Removes opening
/// braces, since a value from another player could otherwise contain placeholders.
std::string Localize(const game::LocalizationRealizedString& value) {
    constexpr std::size_t maxLength = 1000;
    std::string text = value.has_blob() ? Loc::alize(value.blob()) : platform::Markup::Escape(value.literal());
    std::erase(text, '{');
    return text.size() <= maxLength ? text : "";
}

} // namespace

std::string Loc::alize(game::LocalizationSheet sheet, std::string_view key, Substitutions substitutions) {
    return Texts().Localize({.sheet = sheet, .key = key, .values = substitutions});
}

std::string Loc::alize(std::string_view key, Substitutions substitutions) {
    return alize(game::General, key, substitutions);
}

std::string Loc::alize(const game::LocalizationKey& key, Substitutions substitutions) {
    return alize(key.sheet(), key.key(), substitutions);
}

std::string Loc::alize(const game::LocalizationBlob& blob) {
    std::vector<std::pair<std::string_view, std::string>> values;
    for (const auto& [name, value] : blob.substitutions()) values.emplace_back(name, Localize(value));
    return Texts().Localize({.sheet = blob.key().sheet(), .key = blob.key().key(), .values = values});
}

bool Loc::HasKey(game::LocalizationSheet sheet, std::string_view key) { return Texts().HasKey(sheet, key); }

std::string Loc::GetFriendlyName(const game::EntityTemplate& record, int quantity) {
    const auto sheet = record.components().has_iap()        ? game::IAPLocalizationSheet
                       : record.components().has_resource() ? game::Resources
                                                            : game::General;
    return alize(sheet, ET::GetName(record) + (quantity == 1 ? "" : "_plural"));
}

std::string Loc::GetDesc(const game::EntityTemplate& record) {
    return alize(record.components().has_resource() ? game::Resources : game::General, ET::GetName(record) + "_desc");
}

std::string Loc::Resource(const game::EntityTemplate& record, int quantity, bool forceQuantity) {
    std::string name = GetFriendlyName(record, quantity);
    if (quantity == 1 && !forceQuantity) return name;
    return alize(game::General, "resource_amount",
                 {{"quantity", FormatNumber(quantity)}, {"resourceName", std::move(name)}});
}

/// An experiment decides which of the two names of a difficulty is shown.
static constexpr struct {
    const char *asMood, *asSize;
} sizeNames[] = {{"casual", "mini"}, {"classic", "medium"}, {"standard", "large"}};
static_assert(std::size(sizeNames) == game::BoardSizes.size());

std::optional<game::LocalizationKey> Loc::GetDifficultyLocalizationKey(std::string_view difficulty) {
    const auto size = std::size_t(std::ranges::find(game::BoardSizes, difficulty) - game::BoardSizes.begin());
    if (size == game::BoardSizes.size()) return std::nullopt;
    game::LocalizationKey key;
    key.set_sheet(game::Embedded);
    key.set_key(game::GetExperimentVariant(ExperimentNames::UiNewGame) ? sizeNames[size].asSize
                                                                       : sizeNames[size].asMood);
    return key;
}

std::string_view Loc::FindDifficulty(std::string_view key) {
    for (std::size_t i = 0; i < game::BoardSizes.size(); ++i)
        if (key == sizeNames[i].asMood || key == sizeNames[i].asSize) return game::BoardSizes[i];
    return {};
}

std::string Loc::Difficulty(std::string_view difficulty) {
    const auto key = GetDifficultyLocalizationKey(difficulty);
    return key ? alize(*key) : std::string();
}

bool Loc::DebugLoc() { return !GameConstants::IsReleaseBuild && Preferences().GetInt(DebugLocPreference) == 1; }
void Loc::SetDebugLoc(bool enabled) { Preferences().SetInt(DebugLocPreference, enabled); }

} // namespace client
