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

bool Contains(const json::value* list, const std::string& text) {
    return list && list->is_array() &&
           std::ranges::find(list->get_array(), json::value(text)) != list->get_array().end();
}

/// Any that fits, rather one that the players have not had lately.
Answer CreateLevel(const Call& call, Id) {
    auto files = FilesOf(call, call.Text("Difficulty"));
    static std::mt19937 dice{std::random_device()()};
    std::ranges::shuffle(files, dice);
    const json::value* recent = call.body.if_contains("RecentLevels");
    std::ranges::stable_partition(files, [&](const auto& file) { return !Contains(recent, file.stem()); });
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
