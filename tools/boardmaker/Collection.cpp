#include "tools/boardmaker/Collection.h"

namespace boardmaker {

namespace {

constexpr double boardsPerWeek = 90; // of a very active player; words should not repeat within as many boards

} // namespace

bool IsInflected(std::string_view answer) {
    return answer.size() > 3 &&
           ((answer.ends_with('s') && !answer.ends_with("ss") && !answer.ends_with("us") && !answer.ends_with("is")) ||
            answer.ends_with("ed"));
}

void Collection::Add(const client::CrosswordLevel& board, int position) {
    for (const auto& word : board.words) boardsOf[word.answer].push_back(int(positions.size()));
    positions.push_back(position);
    totalWords += int(board.words.size());
}

double Collection::GetWeightedUseCount(const std::string& answer, int position) const {
    const auto boards = boardsOf.find(answer);
    if (boards == boardsOf.end()) return 0;
    auto overuse = double(boards->second.size());
    for (const int board : boards->second)
        overuse += 3 * std::max(0., 1 - std::abs(positions[board] - position) / boardsPerWeek);
    return overuse;
}

std::optional<double> Collection::Rate(const client::CrosswordLevel& board, int position) const {
    double rating = 0;
    const double average = boardsOf.empty() ? 1 : double(totalWords) / double(boardsOf.size());
    int inflectedCount = 0;
    // For each existing board: number of words that it has in common with the new one.
    std::vector<std::uint8_t> shared(positions.size());
    int maxShared = 0;
    for (const auto& word : board.words) {
        const double overuse = GetWeightedUseCount(word.answer, position) / average;
        rating += (word.answer.size() > 4 ? .3 : 0) - .3 * overuse * overuse;
        inflectedCount += IsInflected(word.answer);
        if (const auto boards = boardsOf.find(word.answer); boards != boardsOf.end())
            for (const int other : boards->second) maxShared = std::max<int>(maxShared, ++shared[other]);
    }
    if (maxShared > 3 + int(board.words.size()) / 13) return std::nullopt;
    return rating / double(board.words.size()) - .3 * inflectedCount - .2 * maxShared * maxShared;
}

} // namespace boardmaker
