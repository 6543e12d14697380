#include "levels/LevelTemplates.h"

namespace client {

std::string WriteTemplate(const QuibbletLevelTemplate& level) {
    std::string line = fmt::format("{} {} {} {}", level.LevelId, level.Rows, level.Cols, level.Words.size());
    for (const auto& word : level.Words)
        line += fmt::format(" {} {} {:d} {} {:d} {} {}", word.Row, word.Col, word.IsVertical, word.WordId,
                            word.IsThemed, word.Clues.size(), fmt::join(word.Clues, " "));
    return line + " " + level.ThemeName + "\n";
}

std::optional<QuibbletLevelTemplate> ReadTemplate(const std::string& line) {
    constexpr size_t maxCount = 1000; // limit for the words of a board, and for the clues of a word
    std::istringstream text(line);
    QuibbletLevelTemplate level;
    size_t count = 0;
    const auto make = [&](auto& list) { list.resize(text >> count && count < maxCount ? count : 0); };
    text >> level.LevelId >> level.Rows >> level.Cols;
    make(level.Words);
    for (auto& word : level.Words) {
        text >> word.Row >> word.Col >> word.IsVertical >> word.WordId >> word.IsThemed;
        make(word.Clues);
        for (int& clue : word.Clues) text >> clue;
        if (word.Clues.empty()) return std::nullopt;
    }
    if (!text || level.Words.empty()) return std::nullopt;
    text >> level.ThemeName; // empty for most levels
    return level;
}

} // namespace client
