#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "modes/wordly/WordlyBoardStatsDialog.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyGameKeepPlayingDialog.h"
#include "modes/wordly/WordlyGameOverDialog.h"
#include "modes/wordly/WordlyLeaderboardView.h"
#include "modes/wordly/WordlyLobbyItem.h"
#include "platform/core/Dates.h"
#include "services/social/events/EventManager.h"
#include "services/social/SocialManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Tuning.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using game::KnownETs::WordlyGameBoardLocEasy, game::KnownETs::WordlyGameBoardLocHard;
using platform::Task;
using Guesses = std::vector<std::string>;

const Guesses wrongGuesses{"slate", "crony", "plumb", "fight", "dwarf", "jumpy"};

/// Submits these guesses on a board. "." stands for the correct word. If `ends` is true, also ends the game on this
/// board.
Task<WordlyActiveBoardWord> PlayWordly(int boardLoc, Guesses guesses, bool ends = false) {
    auto& manager = *ServiceLocator::WordlyManager;
    const auto word = co_await manager.GetActiveWord(manager.BoardOf(boardLoc));
    co_await Enqueue(game::CreateWordlyBoardEnterCommand(word.gameBoardEtid, word.dateOffset));
    for (const auto& guess : guesses)
        co_await Enqueue(
            game::CreateWordlySubmitWordCommand(word.gameBoardEtid, guess == "." ? word.word : guess, word.dateOffset));
    if (ends) co_await manager.FinishBoard(word, false);
    co_return word;
}

void SkipWordlyTutorial(game::LivePlayer& player) {
    player.record.mutable_flags()->insert({"has_seen_wordly_tutorial", 1});
    // Power-up counts are hidden until the player has started some matches.
    game::SetCounter(player, "MatchesStarted", 5);
}

Task<void> OpenBoard(int boardLoc, Guesses guesses) {
    const auto word = co_await PlayWordly(boardLoc, std::move(guesses));
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await BeginWordlyGame(word.gameBoardEtid, "sample");
}
Sample BoardSample(std::string name, int boardLoc, Guesses guesses) {
    return {"WordlyGameScreen" + name, [=] { return OpenBoard(boardLoc, guesses); }, &SkipWordlyTutorial};
}

Task<void> OpenStats(int boardLoc) {
    const auto word = co_await PlayWordly(boardLoc, {"slate", "crony", "."}, true);
    auto& stats =
        *GameState::Player->record.mutable_wordly_board_states()->at(word.gameBoardEtid).mutable_board_stats();
    stats.clear_completed_guess_counts();
    for (const int count : {1, 4, 11, 19, 12, 6, 2}) stats.add_completed_guess_counts(count);
    stats.set_words_played(58);
    stats.set_words_completed(55);
    stats.set_win_streak_best(24);
    co_await WordlyBoardStatsDialog::Display(word);
}

Task<void> OpenKeepPlaying(Guesses guesses) {
    const auto word = co_await PlayWordly(WordlyGameBoardLocEasy, std::move(guesses), true);
    if (const auto next = co_await ServiceLocator::WordlyManager->GetNextBoard())
        co_await WordlyGameKeepPlayingDialog::Display(*next, word);
}

Task<void> OpenGameOver() {
    co_await WordlyGameOverDialog::Display(co_await PlayWordly(WordlyGameBoardLocEasy, wrongGuesses, true));
}

/// Starts a sample leaderboard event that began half a day ago.
void StartSampleLeaderboard() {
    const auto now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    json::array scores;
    const char *names[] = {"Wilhelmina", "Max", "Ana Clara Pereira", "Jo", "Oksana"},
               *avatars[] = {"Owl", "Bear", "Cat", "Frog", "Panda"};
    for (int i = 0; i < 30; ++i) {
        scores.push_back({{"PlayerId", i + 900}, {"Score", 320 - 11 * i}});
        ServiceLocator::Social->CacheProfile(json::object{{"PlayerId", i + 900},
                                                          {"AppId", 1},
                                                          {"ScreenName", names[i % 5]},
                                                          {"AvatarUrl", fmt::format("Avatar:{}", avatars[i % 5])}});
    }
    const json::object rules{{"Scope", {{"Global", {{"Type", "WordlyGlobalDaily"}}}}},
                             {"Registration", {{"Ruleset", R"({"Actions": ["WordlyPointsEarned"]})"}}},
                             {"Scoring", json::object()},
                             {"Presentation", json::object()},
                             {"RewardStructure", json::object()}};
    const json::object event{{"UniqueId", 1},
                             {"StartsOn", now - 43'200},
                             {"EndsOn", now + 43'200},
                             {"TemplateName", "wordly_day"},
                             {"Configuration", rules}};
    GameState::Player->record.set_id(ServiceLocator::Social->Me().PlayerId);
    ServiceLocator::Social->Events->Init(
        {{"EventInit",
          {{"Catalog", {{"ActiveEvents", json::array{event}}}},
           {"MyEventState", json::object()},
           {"Leaderboards", json::array{json::object{{"EventId", 1}, {"Scores", std::move(scores)}}}}}}});
}

Task<void> OpenLeaderboard() {
    StartSampleLeaderboard();
    co_await PlayWordly(WordlyGameBoardLocEasy, {"slate", "crony", "."}, true);
    co_await PlayWordly(WordlyGameBoardLocHard, wrongGuesses, true);
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("WordlyLeaderboardView");
}

void EnableWordlyLeaderboard(game::LivePlayer& player) {
    (*player.record.mutable_experiment_overrides())["wordly_variant"] = 1;
}

const Samples wordlySamples("modes/wordly",
                            {
                                BoardSample("", WordlyGameBoardLocEasy, {"slate", "crony", "plumb"}),
                                BoardSample("-hard", WordlyGameBoardLocHard, {"slate", "crony"}),
                                BoardSample("-found", WordlyGameBoardLocEasy, {"slate", "."}),
                                BoardSample("-last-guess", WordlyGameBoardLocEasy, wrongGuesses),
                                {"WordlyBoardStatsDialog", [] { return OpenStats(WordlyGameBoardLocEasy); }},
                                {"WordlyBoardStatsDialog-hard", [] { return OpenStats(WordlyGameBoardLocHard); }},
                                {"WordlyGameKeepPlayingDialog", [] { return OpenKeepPlaying({"."}); }},
                                {"WordlyGameKeepPlayingDialog-lost", [] { return OpenKeepPlaying(wrongGuesses); }},
                                {"WordlyGameKeepPlayingDialog-competing",
                                 [] {
                                     StartSampleLeaderboard();
                                     return OpenKeepPlaying({"slate", "."});
                                 },
                                 &EnableWordlyLeaderboard},
                                {"WordlyGameOverDialog", &OpenGameOver},
                                {"WordlyLeaderboardHelpDialog", [] { return WordlyLeaderboardHelpDialog::Display(); }},
                                {"WordlyLeaderboardView", &OpenLeaderboard, &EnableWordlyLeaderboard},
                                {"WordlyRewardDialog",
                                 [] {
                                     const auto& rewards = game::Tuning(*GameState::Player).wordly_daily_win_rewards();
                                     return ChestOpenedDialog::DisplayAsWordlyReward({rewards.begin(), rewards.end()},
                                                                                     "slate");
                                 }},
                                {"WordlyTutorialDialog",
                                 [] { return HowToPlayDialog::Display("UI/Wordly/WordlyTutorialDialog"); }},
                            });

} // namespace
} // namespace client
