#include "match/practice/PracticeStarter.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Guid.h"
#include "levels/LevelCreatorManager.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/practice/PracticeCommands.h"
#include "platform/core/Log.h"
#include "services/reporting/AdjustManager.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client::PracticeStarter {

namespace {

const platform::Log starterLog("client.PracticeStarter");

const google::protobuf::Map<std::string, game::PracticeMatch>& Records() {
    return GameState::Player->record.practice_matches();
}

} // namespace

std::vector<Match> FindAll() {
    std::vector<Match> matches;
    for (const auto& [id, record] : Records())
        if (record.has_save_state() && record.local_match_type() == game::LocalMatchType::Practice)
            matches.push_back(ToMatch(record, GameState::Player->record.id()));
    std::ranges::sort(matches, std::greater(), [](const Match& m) { return std::pair(m.LastMoveOn, m.UniqueId); });
    return matches;
}

std::string ChooseDifficulty() {
    static constexpr std::array sizes{PuzzleDifficulty_Easy, PuzzleDifficulty_Medium, PuzzleDifficulty_Hard};
    return Records().empty() ? GameState::CurrentGameDifficulty() : std::string(PickRandom(sizes));
}

platform::Task<std::optional<Match>> Begin(std::string difficulty, std::string source, std::string rematchId) {
    const std::int64_t me = GameState::Player->record.id();
    const auto levels = ServiceLocator::LevelCreator;
    auto state = levels ? co_await levels->CreatePracticeLevel({.player = me, .difficulty = difficulty}, "en-US", "")
                        : std::nullopt;
    if (!state) {
        starterLog.Error("There is no board of difficulty {}", difficulty);
        co_return std::nullopt;
    }
    const std::string id = NewGuid();
    co_await Enqueue(game::CreateBeginPracticeMatchCommand(game::LocalMatchType::Practice, std::move(*state), id,
                                                           Loc::alize(game::General, "practice_match_start"),
                                                           difficulty, source, rematchId));
    const auto record = Records().find(id);
    if (record == Records().end()) co_return std::nullopt;
    LogMatchInitiated();
    co_return ToMatch(record->second, me);
}

} // namespace client::PracticeStarter
