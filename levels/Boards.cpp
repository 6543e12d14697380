#include "levels/Boards.h"

#include "platform/core/Files.h"

namespace client {

namespace fs = std::filesystem;

namespace {

constexpr char clueCell = '.';

/// Parses a board from its id and rows.
CrosswordLevel MakeBoard(std::span<const std::string> lines) {
    const auto rows = lines.subspan(1);
    CrosswordLevel board{.id = lines[0], .rows = int(rows.size()), .cols = rows.empty() ? 0 : int(rows[0].size())};
    const auto letterAt = [&](Cell cell) {
        const auto [row, col] = cell;
        const bool isInside = row >= 0 && col >= 0 && row < board.rows && col < int(rows[row].size());
        return isInside ? rows[row][col] : clueCell;
    };
    for (const bool isVertical : {false, true})
        for (int row = 0; row < board.rows; ++row)
            for (int col = 0; col < int(rows[row].size()); ++col) {
                LevelWord word{.isVertical = isVertical, .row = row, .col = col, .hintId = int(board.words.size()) + 1};
                if (letterAt(ClueCell(word)) != clueCell) continue; // this letter is inside a word, not at its start
                for (char letter; (letter = letterAt(LetterCell(word, int(word.answer.size())))) != clueCell;)
                    word.answer += letter;
                if (word.answer.size() > 1) board.words.push_back(std::move(word));
            }
    return board;
}

} // namespace

std::vector<CrosswordLevel> ReadBoards(std::string_view text) {
    std::vector<CrosswordLevel> boards;
    std::vector<std::string> lines;
    for (const auto part : std::views::split(text, '\n')) {
        if (!part.empty()) lines.emplace_back(std::string_view(part));
        if (lines.empty() || (!part.empty() && part.end() != text.end())) continue;
        boards.push_back(MakeBoard(lines));
        lines.clear();
    }
    return boards;
}

std::string WriteBoards(const std::vector<CrosswordLevel>& boards) {
    std::string text;
    for (const auto& board : boards) {
        std::vector<std::string> rows(board.rows, std::string(board.cols, clueCell));
        for (const auto& word : board.words)
            for (int i = 0; i < int(word.answer.size()); ++i) {
                const auto [row, col] = LetterCell(word, i);
                rows.at(row).at(col) = word.answer[i];
            }
        text += fmt::format("{}{}\n{}\n", text.empty() ? "" : "\n", board.id, fmt::join(rows, "\n"));
    }
    return text;
}

std::string ReadSource(const fs::path& file) {
    auto text = platform::ReadFile(file);
    return text ? std::move(*text) : throw std::runtime_error(text.error());
}

std::map<std::string, std::set<std::string>> ReadThemes(const fs::path& levels) {
    std::map<std::string, std::set<std::string>> themes;
    std::istringstream lines(ReadSource(levels / "themes.txt"));
    for (std::string theme, line; std::getline(lines, theme, ':') && std::getline(lines, line);) {
        std::istringstream words(line);
        themes[theme] = {std::istream_iterator<std::string>(words), {}};
    }
    return themes;
}

std::map<std::string, std::vector<CrosswordLevel>> ReadAllBoards(const fs::path& levels) {
    std::map<std::string, std::vector<CrosswordLevel>> boards;
    for (const std::string folder : {"", "themed/"})
        for (const auto* size : {"mini", "tutorial", "easy", "medium", "hard"}) {
            const auto file = levels / (folder + size + ".txt");
            if (fs::exists(file)) boards[folder + size] = ReadBoards(ReadSource(file));
        }
    const auto themes =
        fs::exists(levels / "themed") ? ReadThemes(levels) : std::map<std::string, std::set<std::string>>();
    for (auto& [name, list] : boards)
        for (auto& board : list) {
            if (!name.starts_with("themed/")) break;
            board.theme = board.id.substr(0, board.id.find('_'));
            const auto theme = themes.find(board.theme);
            for (auto& word : board.words) word.isThemed = theme != themes.end() && theme->second.contains(word.answer);
        }
    return boards;
}

} // namespace client
