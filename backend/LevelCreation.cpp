// Boards for whoever wants them from here instead of from those that came with the game.
#include "backend/Api.h"
#include "backend/Community.h"

#include <random>

namespace backend {

namespace {

/// The files of one difficulty. What was asked for is only compared, never made part of a path.
std::vector<std::filesystem::path> FilesOf(const Call& call, std::string difficulty) {
    std::ranges::transform(difficulty, difficulty.begin(), [](unsigned char c) { return std::tolower(c); });
    std::vector<std::filesystem::path> files;
    std::error_code isMissing;
    for (const auto& folder : std::filesystem::directory_iterator(call.world.settings.levels, isMissing))
        if (folder.is_directory() && folder.path().filename() == difficulty)
            for (const auto& level : std::filesystem::directory_iterator(folder.path())) files.push_back(level.path());
    return files;
}

/// Any that fits: one that the players have never had, else the one that they had longest ago.
Answer CreateLevel(const Call& call, Id) {
    auto files = FilesOf(call, call.Text("Difficulty"));
    static std::mt19937 dice{std::random_device()()};
    std::ranges::shuffle(files, dice);
    std::map<std::string, std::size_t> had; // the last one first
    if (const json::value* recent = call.body.if_contains("RecentLevels"); recent && recent->is_array())
        for (const json::value& level : recent->get_array())
            if (level.is_string()) had.try_emplace(std::string(level.get_string()), had.size());
    std::ranges::stable_sort(files, std::greater(), [&](const auto& file) {
        const auto known = had.find(file.stem());
        return known == had.end() ? had.size() : known->second;
    });
    const std::string theme = call.Text("Theme"), wanted = call.Text("ForceLevelId");
    for (const auto& file : files) {
        if (!wanted.empty() && file.stem() != wanted) continue;
        json::object level = ReadJson(file);
        if (theme.empty() || TextOf(level, "Theme") == theme) return json::object{{"Level", std::move(level)}};
    }
    return Refuse(Refusal::Unknown);
}

} // namespace

void AddLevelActions(Actions& actions) {
    actions["LevelCreate/LevelCreator/CreateLevel"] = {Needs::Player, {}, CreateLevel};
}

} // namespace backend
