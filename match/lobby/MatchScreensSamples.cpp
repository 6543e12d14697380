#include "app/ServiceLocator.h"
#include "lobby/home/LobbyScene.h"
#include "match/lobby/CreateMatchView.h"
#include "match/lobby/FindPlayerView.h"
#include "match/lobby/HighStakesView.h"
#include "match/lobby/MatchEndSummaryDialog.h"
#include "match/lobby/MatchLimitW2EDialog.h"
#include "match/lobby/MatchPrompts.h"
#include "match/lobby/StakesBuyinPrompt.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

platform::Task<void> OpenScreen(std::string id) {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync(std::move(id));
}

Match MakeMatch(const char* id, const char* difficulty, bool isWon) {
    Match match{.UniqueId = id, .Status = std::string(MatchStatus_Complete), .Difficulty = difficulty};
    match.Players = {1, 2};
    match.MyPlayerId = 1;
    match.TurnCount = 8;
    match.WinningPlayers = {isWon ? 1 : 2};
    match.StakesAmount = 12;
    return match;
}

const Samples samples("matches",
                      {
                          {"CreateMatch", [] { return OpenScreen(CreateMatchView::ScreenId); }},
                          {"FindPlayer", [] { return OpenScreen(FindPlayerView::ScreenId); }},
                          {"HighStakes", [] { return OpenScreen(HighStakesView::ScreenId); }},
                          {"BoardSizes", [] { return BoardSizeReminderDialog::Display(); }},
                          {"BuyIn", [] { return StakesBuyinPrompt::Display(MakeMatch("a", "Easy", false)); }},
                          {"MatchLimit", [] { return MatchLimitW2EDialog::Display(); }},
                          {"NewGame", [] { return NewGamePromptDialog::Display(true); }},
                          {"Summary",
                           [] {
                               return MatchEndSummaryDialog::Display({MakeMatch("a", "Easy", true),
                                                                      MakeMatch("b", "Easy", true),
                                                                      MakeMatch("c", "Hard", false)});
                           }},
                      });

} // namespace
} // namespace client
