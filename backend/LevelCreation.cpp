// Hands out boards to clients that do not use their own.
#include "backend/LevelCreation.h"

#include "backend/Community.h"

#include <random>

namespace backend {

namespace {

/// Finds the index of a difficulty: `easy.json` lists each theme's boards and their offsets in `easy.txt`. The client's
/// text is only compared, never made part of a path.
std::optional<std::filesystem::path> FindBoards(const Call& call, std::string difficulty) {
    std::ranges::transform(difficulty, difficulty.begin(), [](unsigned char c) { return std::tolower(c); });
    std::error_code isMissing;
    for (const auto& file : std::filesystem::directory_iterator(call.context.settings.levels, isMissing))
        if (file.path().extension() == ".json" && file.path().stem() == difficulty) return file.path();
    return {};
}

json::value ReadBoard(std::filesystem::path boards, Int begin) {
    std::ifstream file(boards.replace_extension(".txt"), std::ios::binary);
    std::string line;
    if (!file.seekg(begin) || !std::getline(file, line)) throw std::runtime_error(boards.string() + " is incomplete");
    return json::parse(line);
}

/// Picks a random board that fits: one that the players have never had, or else the one played longest ago.
Answer CreateLevel(const Call& call, Id) {
    const auto boards = FindBoards(call, call.Text("Difficulty"));
    if (!boards) return Refuse(Refusal::Unknown);
    std::map<std::string_view, std::size_t> had; // the players' recent boards, each with its age: 0 for the latest
    if (const json::value* recent = call.body.if_contains("RecentLevels"); recent && recent->is_array())
        for (const json::value& level : recent->get_array())
            if (level.is_string()) had.try_emplace(level.get_string(), had.size());

    const std::string theme = call.Text("Theme"), wanted = call.Text("ForceLevelId");
    static std::mt19937 dice{std::random_device()()};
    std::optional<std::pair<std::size_t, std::uint64_t>> bestRank;
    Int begin = 0;
    for (const auto& [name, list] : ReadJson(*boards))
        for (const json::value& board : list.as_array()) {
            const std::string_view id = board.at(0).as_string();
            if ((!theme.empty() && theme != std::string_view(name)) || (!wanted.empty() && wanted != id)) continue;
            const auto known = had.find(id);
            const std::pair rank(known == had.end() ? had.size() : known->second, std::uint64_t(dice()));
            if (bestRank && rank <= *bestRank) continue;
            bestRank = rank;
            begin = board.at(1).as_int64();
        }
    if (!bestRank) return Refuse(Refusal::Unknown);
    return json::object{{"Level", ReadBoard(*boards, begin)}};
}

} // namespace

void AddLevelActions(Actions& actions) {
    actions["LevelCreate/LevelCreator/CreateLevel"] = {Needs::Player, {}, CreateLevel};
}

} // namespace backend
