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
        const auto found = Locales.find(locale);
        return found == Locales.end() ? nullptr : &found->second;
    }
};

/// One sheet that came with the app, a line "key=text" each. A sheet that is not there is empty.
game::LocalizationSheetSet GetStringsFromBakedFile(game::LocalizationSheet sheet);
/// Reads the lines of a sheet; what is wrong in them is logged and skipped.
game::LocalizationSheetSet ParseBakedSheet(std::string_view contents, std::string_view sheetName);

std::span<const game::LocalizationSheet> AllSheets();
/// The English texts that came with the app.
LocalizationPackage GetLocPackageFromBakedFiles(std::span<const game::LocalizationSheet> sheets = AllSheets());

/// Adds the table of another language, if one came with the app.
void AddPackedTable(LocalizationPackage& package, const std::string& locale);

/// Takes the table of a language from what came with the app, if that is the version which the manifest asks for. It
/// then need not be downloaded.
void InstallPackedTable(const std::string& asset, const std::filesystem::path& versionFile,
                        const std::filesystem::path& dataFile);

} // namespace client
