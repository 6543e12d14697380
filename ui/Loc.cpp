#include "ui/Loc.h"

#include "app/util/GameFile.h"
#include "platform/core/Files.h"

namespace client {

namespace {

using Table = std::map<std::string, std::string, std::less<>>;

/// A sheet is a file of lines "key <tab> text".
const Table& Sheet(game::LocalizationSheet sheet) {
    static std::map<game::LocalizationSheet, Table> sheets;
    const auto [found, isNew] = sheets.try_emplace(sheet);
    if (!isNew) return found->second;
    const auto text = ReadAllText(platform::AssetsFolder() / "Texts" / (game::LocalizationSheet_Name(sheet) + ".tsv"));
    std::istringstream lines(text.value_or(""));
    for (std::string line; std::getline(lines, line);)
        if (const auto tab = line.find('\t'); tab != line.npos)
            found->second[line.substr(0, tab)] = line.substr(tab + 1);
    return found->second;
}

} // namespace

bool Loc::HasKey(game::LocalizationSheet sheet, std::string_view key) { return Sheet(sheet).contains(key); }

std::string Loc::alize(game::LocalizationSheet sheet, std::string_view key, Substitutions substitutions) {
    const Table& table = Sheet(sheet);
    const auto found = table.find(key);
    std::string text = found == table.end() ? std::string(key) : found->second;
    for (const auto& [name, value] : substitutions) {
        const std::string mark = "{" + std::string(name) + "}";
        for (auto at = text.find(mark); at != text.npos; at = text.find(mark, at + value.size()))
            text.replace(at, mark.size(), value);
    }
    return text;
}

} // namespace client
