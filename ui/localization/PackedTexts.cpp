#include "ui/localization/PackedTexts.h"

#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "app/util/StringUtils.h"
#include "content/ContentFiles.h"
#include "content/ManifestManager.h"
#include "content/PackedContent.h"
#include "platform/core/Log.h"
#include "ui/localization/LocaleUtils.h"
#include "ui/localization/TextLookup.h"

namespace client {

namespace {
const platform::Log packedTextsLog("client.LocalizationManager");
}

game::LocalizationSheetSet ParseBakedSheet(std::string_view contents, std::string_view sheetName) {
    game::LocalizationSheetSet strings;
    while (!contents.empty()) {
        const std::string_view rawLine = contents.substr(0, contents.find('\n'));
        contents.remove_prefix(std::min(rawLine.size() + 1, contents.size()));
        const std::string_view line = Trim(rawLine);
        if (line.empty()) continue;
        const auto delimiter = line.find('=');
        if (delimiter == line.npos) {
            packedTextsLog.Error("Couldn't find = delim in localization sheet {} line was {}", sheetName, rawLine);
            continue;
        }
        const std::string key = FormatKey(Trim(line.substr(0, delimiter)));
        const bool isNew = strings.mutable_phrases()->insert({key, std::string(line.substr(delimiter + 1))}).second;
        if (!isNew) packedTextsLog.Error("Duplicate localization key detected {}", key);
    }
    return strings;
}

game::LocalizationSheetSet GetStringsFromBakedFile(game::LocalizationSheet sheet) {
    const std::string& name = game::LocalizationSheet_Name(sheet);
    return ParseBakedSheet(ReadAllText(PackedContentFolder() / "Localization" / (name + ".txt")).value_or(""), name);
}

std::span<const game::LocalizationSheet> AllSheets() {
    static const auto sheets = [] {
        std::vector<game::LocalizationSheet> all;
        for (int value = game::LocalizationSheet_MIN; value <= game::LocalizationSheet_MAX; ++value)
            if (game::LocalizationSheet_IsValid(value)) all.push_back(game::LocalizationSheet(value));
        return all;
    }();
    return sheets;
}

LocalizationPackage GetLocPackageFromBakedFiles(std::span<const game::LocalizationSheet> sheets) {
    LocalizationPackage package;
    game::LocalizationSet& english = package.Locales["en-US"];
    english.set_locale("en-US");
    int total = 0;
    for (const auto sheet : sheets) {
        auto& strings = (*english.mutable_sheets())[game::LocalizationSheet_Name(sheet)];
        strings = GetStringsFromBakedFile(sheet);
        total += strings.phrases_size();
    }
    packedTextsLog.Info("Loaded {} total loc strings from baked files", total);
    return package;
}

void AddPackedTable(LocalizationPackage& package, const std::string& locale) {
    const auto bytes = ReadAllText(PackedContentFolder() / "CompiledLocalization" / GetManifestKey(locale));
    if (game::LocalizationSet set; bytes && set.ParseFromString(*bytes)) package.Locales.try_emplace(locale, set);
}

void InstallPackedTable(const std::string& asset, const std::filesystem::path& versionFile,
                        const std::filesystem::path& dataFile) {
    const std::string required = ServiceLocator::Manifest ? ServiceLocator::Manifest->GetRequiredVersion(asset) : "";
    game::AssetManifest packed;
    const auto manifest = ReadAllText(PackedContentFolder() / ContentFiles::ManifestFileName);
    if (required.empty() || !manifest || !packed.ParseFromString(*manifest)) return;
    const auto details = packed.contents().find(asset);
    if (details == packed.contents().end() || details->second.version() != required) return;
    const auto table = ReadAllText(PackedContentFolder() / asset);
    if (!table || (ReadAllText(dataFile) == table && ReadAllText(versionFile) == required)) return;
    // The version is written last, so that the version file exists only if the texts are complete.
    if (WriteAllText(dataFile, *table)) (void)WriteAllText(versionFile, required);
}

} // namespace client
