#include "match/practice/PracticeStarter.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/Guid.h"
#include "levels/LevelCreatorManager.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/practice/PracticeCommands.h"
#include "platform/core/Log.h"
#include "services/reporting/AdjustManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerStats.h"
#include "ui/Loc.h"

namespace client::PracticeStarter {

namespace {

const platform::Log starterLog("client.PracticeStarter");

const google::protobuf::Map<std::string, game::PracticeMatch>& PracticeRecords() {
    return GameState::Player->record.practice_matches();
}

} // namespace

std::vector<Match> FindAll() {
    std::vector<Match> matches;
    for (const auto& [id, record] : PracticeRecords())
        if (record.has_save_state() && record.local_match_type() == game::LocalMatchType::Practice)
            matches.push_back(ToMatch(record, GameState::Player->record.id()));
    std::ranges::sort(matches, std::greater(), [](const Match& m) { return std::pair(m.LastMoveOn, m.UniqueId); });
    return matches;
}

std::optional<Match> FindTutorialMatch() {
    if (game::HasCompletedTutorial(*GameState::Player)) return {};
    for (Match& match : FindAll())
        if (!match.IsComplete()) return std::move(match);
    return {};
}

std::optional<Match> FindUnplayed() {
    for (Match& match : FindAll())
        if (!match.IsComplete() && match.TurnCount == 0 && match.Difficulty == ChosenDifficulty())
            return std::move(match);
    return {};
}

std::string ChosenDifficulty() {
    const bool isMiniDue = game::GetExperimentVariant(ExperimentNames::MiniFTUEBoard) > 0 &&
                           game::GetCounterValue(*GameState::Player, "MiniMatchesStarted") == 0 &&
                           ServiceLocator::Preferences && ServiceLocator::Preferences->IsEnglishPlayer();
    return isMiniDue ? std::string(PuzzleDifficulty_Mini) : GameState::CurrentGameDifficulty();
}

namespace {

platform::Task<std::optional<Match>> BeginOnBoard(std::optional<game::QuibbletGameState> state, std::string difficulty,
                                                  std::string source, std::string rematchId) {
    if (!state) {
        starterLog.Error("There is no board of difficulty {}", difficulty);
        co_return std::nullopt;
    }
    const std::string id = NewGuid();
    co_await Enqueue(
        game::CreateBeginPracticeMatchCommand({.board = std::move(*state),
                                               .id = id,
                                               .difficulty = difficulty,
                                               .source = source,
                                               .turnDescription = Loc::alize(game::General, "practice_match_start"),
                                               .rematchOf = rematchId}));
    const auto record = PracticeRecords().find(id);
    if (record == PracticeRecords().end()) co_return std::nullopt;
    LogMatchInitiated();
    co_return ToMatch(record->second, GameState::Player->record.id());
}

} // namespace

platform::Task<std::optional<Match>> Begin(std::string difficulty, std::string source, std::string rematchId) {
    const auto levels = ServiceLocator::LevelCreator;
    const game::BoardSetup setup{.player = GameState::Player->record.id(), .difficulty = difficulty};
    auto state = levels ? co_await levels->CreatePracticeLevel(setup, "en-US", "") : std::nullopt;
    co_return co_await BeginOnBoard(std::move(state), std::move(difficulty), std::move(source), std::move(rematchId));
}

platform::Task<std::optional<Match>> BeginLevel(std::string levelId, Clues clues, std::string difficulty,
                                                std::string source, std::string rematchId) {
    const auto& levels = ServiceLocator::LevelTemplates;
    const game::BoardSetup setup{.player = GameState::Player->record.id(), .difficulty = difficulty};
    auto state = levels->CreateGameFromBakedLevel(levelId, setup);
    if (!state) state = levels->CreateGameWithLevel(levelId, setup);
    if (state)
        for (auto& hint : *state->mutable_hints())
            if (const auto clue = clues.find(hint.answer()); clue != clues.end()) hint.set_hint(clue->second);
    co_return co_await BeginOnBoard(std::move(state), std::move(difficulty), std::move(source), std::move(rematchId));
}

} // namespace client::PracticeStarter
