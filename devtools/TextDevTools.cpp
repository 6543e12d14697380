// A developer page that shows the texts of the current language with their placeholders and markup.
#include "app/ServiceLocator.h"
#include "devtools/DeveloperTools.h"
#include "platform/draw/Markup.h"
#include "ui/localization/ILocalizationManager.h"

namespace client {
namespace {

/// Identifies the text that the page shows. Empty names select the first text.
struct TextEntry {
    std::string sheet, key;
};
TextEntry& ShownText() {
    static TextEntry shown;
    return shown;
}

/// Returns a row with two buttons that set `name` to the previous or the next key of the map. If the map does not
/// contain `name`, first sets it to the first key.
template <class Map> DeveloperRow MakeBrowsingRow(const Map& map, std::string& name) {
    std::vector<std::string> names;
    for (const auto& entry : map) names.push_back(entry.first);
    std::ranges::sort(names);
    auto current = std::ranges::find(names, name);
    if (current == names.end()) current = names.begin();
    name = *current;
    const size_t index = size_t(current - names.begin()), count = names.size();
    const auto select = [&name](std::string newName) {
        return [&name, newName = std::move(newName)] { name = newName; };
    };
    return {fmt::format("{} ({} of {})", name, index + 1, count),
            {{"<", select(names[(index + count - 1) % count])}, {">", select(names[(index + 1) % count])}}};
}

std::vector<DeveloperRow> Texts() {
    const auto& localization = ServiceLocator::LocalizationManager;
    const auto* texts = localization ? localization->GetActiveLocSet() : nullptr;
    if (!texts || texts->sheets().empty()) return {{"No texts are loaded.", {}}};
    auto& [sheet, key] = ShownText();
    std::vector<DeveloperRow> rows{MakeBrowsingRow(texts->sheets(), sheet)};
    const auto& phrases = texts->sheets().at(sheet).phrases();
    if (phrases.empty()) return rows;
    rows.push_back(MakeBrowsingRow(phrases, key));
    rows.push_back({platform::Markup::Escape(phrases.at(key)), {}});
    return rows;
}

const DeveloperTools textTools([](DeveloperTools& tools) { tools.Page("Texts", &Texts); });

} // namespace
} // namespace client
