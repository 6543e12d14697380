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
    std::istringstream stream(line);
    QuibbletLevelTemplate level;
    size_t count = 0;
    const auto readSize = [&](auto& list) { list.resize(stream >> count && count < maxCount ? count : 0); };
    stream >> level.LevelId >> level.Rows >> level.Cols;
    readSize(level.Words);
    for (auto& word : level.Words) {
        stream >> word.Row >> word.Col >> word.IsVertical >> word.WordId >> word.IsThemed;
        readSize(word.Clues);
        for (int& clue : word.Clues) stream >> clue;
        if (word.Clues.empty()) return std::nullopt;
    }
    if (!stream || level.Words.empty()) return std::nullopt;
    stream >> level.ThemeName; // empty for most levels
    return level;
}

} // namespace client
