#pragma once

#include <filesystem>
#include <map>
#include <span>
#include <string>
#include <string_view>

namespace client {

/// The texts of several languages, by language code.
struct LocalizationPackage {
    std::map<std::string, game::LocalizationSet, std::less<>> Locales;

    const game::LocalizationSet* Find(std::string_view locale) const {
        const auto entry = Locales.find(locale);
        return entry == Locales.end() ? nullptr : &entry->second;
    }
};

/// Reads one sheet of the English texts that are packed with the game; empty if the file is missing.
game::LocalizationSheetSet GetStringsFromBakedFile(game::LocalizationSheet sheet);
/// Parses the lines of a sheet. Invalid lines are logged and skipped.
game::LocalizationSheetSet ParseBakedSheet(std::string_view contents, std::string_view sheetName);

std::span<const game::LocalizationSheet> AllSheets();
/// Returns the English texts that are packed with the game.
LocalizationPackage GetLocPackageFromBakedFiles(std::span<const game::LocalizationSheet> sheets = AllSheets());

/// Adds the texts of another language that are packed with the game, if there are any.
void AddPackedTable(LocalizationPackage& package, const std::string& locale);

/// Copies the packed texts of a language to the folder for downloads, if they are up to date.
void InstallPackedTable(const std::string& asset, const std::filesystem::path& versionFile,
                        const std::filesystem::path& dataFile);

} // namespace client
