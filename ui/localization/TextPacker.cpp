#include "ui/localization/TextPacker.h"

#include "app/util/GameFile.h"
#include "app/util/SerializeDeterministically.h"
#include "ui/localization/TextLookup.h"

namespace client {

namespace {

namespace fs = std::filesystem;
using Sheet = std::map<std::string, std::string, std::less<>>;
using Sheets = std::map<std::string, Sheet, std::less<>>; // key: name of the sheet

std::expected<Sheet, std::string> ReadSheet(const fs::path& file) {
    const auto contents = ReadAllText(file);
    if (!contents) return std::unexpected(contents.error());
    Sheet sheet;
    std::istringstream lines(*contents);
    int lineNumber = 0;
    for (std::string line; std::getline(lines, line);) {
        ++lineNumber;
        if (line.ends_with('\r')) line.pop_back(); // the line has a Windows line ending
        if (line.empty()) continue;
        const auto makeError = [&](std::string_view what) {
            return std::unexpected(fmt::format("{}:{}: {}", file.string(), lineNumber, what));
        };
        const auto tab = line.find('\t');
        const std::string key = FormatKey(line.substr(0, tab));
        if (tab == line.npos || key.empty()) return makeError("a line must consist of a key, a tab and the text");
        if (key.contains('=')) return makeError("a key must not contain \"=\"");
        if (!sheet.emplace(key, line.substr(tab + 1)).second) return makeError("there is already a text for " + key);
    }
    return sheet;
}

std::expected<Sheets, std::string> ReadSheets(const fs::path& folder) {
    Sheets sheets;
    for (const auto& entry : fs::directory_iterator(folder)) {
        if (entry.path().extension() != ".tsv") continue;
        const std::string name = entry.path().stem();
        game::LocalizationSheet sheetId;
        if (!game::LocalizationSheet_Parse(name, &sheetId))
            return std::unexpected(fmt::format("{}: there is no sheet of that name", entry.path().string()));
        auto sheet = ReadSheet(entry.path());
        if (!sheet) return std::unexpected(sheet.error());
        sheets.emplace(name, std::move(*sheet));
    }
    return sheets;
}

game::LocalizationSet MakeTable(const std::string& locale, const Sheets& english, const Sheets& translated) {
    game::LocalizationSet set;
    set.set_locale(locale);
    for (const auto& [name, sheet] : english) {
        const auto translatedSheet = translated.find(name);
        auto& phrases = *(*set.mutable_sheets())[name].mutable_phrases();
        for (const auto& [key, text] : sheet) {
            const bool isTranslated = translatedSheet != translated.end() && translatedSheet->second.contains(key);
            phrases[key] = isTranslated ? translatedSheet->second.find(key)->second : text;
            set.set_total_phrases(set.total_phrases() + 1);
            set.set_translated_phrases(set.translated_phrases() + isTranslated);
        }
    }
    return set;
}

std::string MakeBakedSheet(const Sheet& sheet) {
    std::string contents;
    for (const auto& [key, text] : sheet) contents += fmt::format("{}={}\n", key, text);
    return contents;
}

FileResult Write(const fs::path& file, std::string_view contents) {
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    return WriteAllText(file, contents);
}

} // namespace

std::expected<void, std::string> PackTexts(const fs::path& sources, const fs::path& output) {
    const auto english = ReadSheets(sources);
    if (!english) return std::unexpected(english.error());
    std::map<std::string, Sheets> languages{{"en-US", *english}};
    for (const auto& entry : fs::directory_iterator(sources)) {
        if (!entry.is_directory()) continue;
        auto sheets = ReadSheets(entry.path());
        if (!sheets) return std::unexpected(sheets.error());
        languages.emplace(entry.path().filename(), std::move(*sheets));
    }

    for (const auto* stale : {"Localization", "CompiledLocalization"}) fs::remove_all(output / stale);
    for (const auto& [name, sheet] : *english)
        if (auto written = Write(output / "Localization" / (name + ".txt"), MakeBakedSheet(sheet)); !written)
            return written;
    for (const auto& [locale, sheets] : languages) {
        const auto file = output / "CompiledLocalization" / fmt::format("Localization-{}.bin", locale);
        if (auto written = Write(file, SerializeDeterministically(MakeTable(locale, *english, sheets))); !written)
            return written;
    }
    return {};
}

} // namespace client
