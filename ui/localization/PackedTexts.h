#pragma once

#include <filesystem>
#include <map>
#include <span>
#include <string>
#include <string_view>

namespace client {

/// Tables of several languages.
struct LocalizationPackage {
    std::map<std::string, game::LocalizationSet, std::less<>> Locales;

    const game::LocalizationSet* Find(std::string_view locale) const {
        const auto entry = Locales.find(locale);
        return entry == Locales.end() ? nullptr : &entry->second;
    }
};

/// Reads a packed sheet of lines "key=text". A missing sheet is empty.
game::LocalizationSheetSet GetStringsFromBakedFile(game::LocalizationSheet sheet);
/// Parses the lines of a sheet. Invalid lines are logged and skipped.
game::LocalizationSheetSet ParseBakedSheet(std::string_view contents, std::string_view sheetName);

std::span<const game::LocalizationSheet> AllSheets();
/// Returns the packed English texts.
LocalizationPackage GetLocPackageFromBakedFiles(std::span<const game::LocalizationSheet> sheets = AllSheets());

/// Adds the packed table of another language, if there is one.
void AddPackedTable(LocalizationPackage& package, const std::string& locale);

/// Installs the packed table of a language if it has the version that the manifest requires. This saves the download.
void InstallPackedTable(const std::string& asset, const std::filesystem::path& versionFile,
                        const std::filesystem::path& dataFile);

} // namespace client
