// Gives boards to clients that request them from the service, instead of using the boards that are packed with the
// game.
#include "backend/LevelCreation.h"

#include "backend/Community.h"

#include <random>

namespace backend {

namespace {

/// Returns the index file for the boards of a difficulty; none if there is no such file. The difficulty comes from the
/// client, so it is only compared with file names, and never becomes part of a path.
std::optional<std::filesystem::path> FindBoardIndex(const Call& call, std::string difficulty) {
    std::ranges::transform(difficulty, difficulty.begin(), [](unsigned char c) { return std::tolower(c); });
    std::error_code error;
    for (const auto& file : std::filesystem::directory_iterator(call.context.settings.levels, error))
        if (file.path().extension() == ".json" && file.path().stem() == difficulty) return file.path();
    return {};
}

json::value ReadBoard(std::filesystem::path boardsFile, Int offset) {
    std::ifstream file(boardsFile.replace_extension(".txt"), std::ios::binary);
    std::string line;
    if (!file.seekg(offset) || !std::getline(file, line))
        throw std::runtime_error(boardsFile.string() + " is incomplete");
    return json::parse(line);
}

/// Returns a random board that matches the request and that the players have not played recently. If they have played
/// all matching boards recently, returns the one that was played longest ago.
Answer CreateLevel(const Call& call, Id) {
    const auto boardIndex = FindBoardIndex(call, call.Text("Difficulty"));
    if (!boardIndex) return Refuse(Refusal::Unknown);
    std::map<std::string_view, std::size_t>
        recentBoards; // the players' recent boards, each with its position in the request
    if (const json::value* recent = call.body.if_contains("RecentLevels"); recent && recent->is_array())
        for (const json::value& level : recent->get_array())
            if (level.is_string()) recentBoards.try_emplace(level.get_string(), recentBoards.size());

    const std::string theme = call.Text("Theme"), forcedLevelId = call.Text("ForceLevelId");
    static std::mt19937 random{std::random_device()()};
    std::optional<std::pair<std::size_t, std::uint64_t>> bestRank;
    Int offset = 0;
    for (const auto& [boardTheme, themeBoards] : ReadJson(*boardIndex))
        for (const json::value& board : themeBoards.as_array()) {
            const std::string_view id = board.at(0).as_string();
            if ((!theme.empty() && theme != std::string_view(boardTheme)) ||
                (!forcedLevelId.empty() && forcedLevelId != id))
                continue;
            const auto recentBoard = recentBoards.find(id);
            const std::pair rank(recentBoard == recentBoards.end() ? recentBoards.size() : recentBoard->second,
                                 std::uint64_t(random()));
            if (bestRank && rank <= *bestRank) continue;
            bestRank = rank;
            offset = board.at(1).as_int64();
        }
    if (!bestRank) return Refuse(Refusal::Unknown);
    return json::object{{"Level", ReadBoard(*boardIndex, offset)}};
}

} // namespace

void AddLevelActions(Actions& actions) {
    actions["LevelCreate/LevelCreator/CreateLevel"] = {Needs::Player, {}, CreateLevel};
}

} // namespace backend
