#include "app/ServiceLocator.h"
#include "lobby/home/LobbyScene.h"
#include "match/lobby/ChallengesGameModeView.h"
#include "match/lobby/ClassicGameModeView.h"
#include "match/lobby/CreateMatchView.h"
#include "match/lobby/DuelModePreMatchView.h"
#include "match/lobby/FindPlayerView.h"
#include "match/lobby/HighStakesView.h"
#include "match/lobby/MatchEndSummaryDialog.h"
#include "match/lobby/MatchLimitW2EDialog.h"
#include "match/lobby/MatchPrompts.h"
#include "match/lobby/SelectGameModeView.h"
#include "match/lobby/StakesBuyinPrompt.h"
#include "match/lobby/TablesTutorial.h"
#include "services/social/SocialManager.h"
#include "ui/Loc.h"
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

/// There is no service here that knows anybody.
std::vector<std::int64_t> MakePlayers() {
    std::vector<std::int64_t> players;
    for (const char* name : {"Amelia", "Henry#204", "Rosalind", "Konstantin", "Beatrice"}) {
        players.push_back(std::int64_t(1000 + players.size()));
        ServiceLocator::Social->CacheProfile(
            {{"PlayerId", players.back()}, {"ScreenName", name}, {"AvatarUrl", "Avatar:Fox"}, {"AppId", 47}});
    }
    return players;
}

platform::Task<void> OpenClassicMode() {
    co_await OpenScreen(ClassicGameModeView::ScreenId);
    ListItems rows;
    const auto add = [&](std::string kind, std::int64_t player) {
        const auto row = std::make_shared<CreateMatchCellData>();
        row->Kind = std::move(kind);
        row->PlayerId = player;
        row->Subtitle = player ? Loc::alize("player_row_bot_new") : "";
        rows.push_back(row);
    };
    add("random", 0);
    for (const std::int64_t player : MakePlayers()) add("player", player);
    add("practice", 0);
    add("invite", 0);
    const BaseScene& scene = *ServiceLocator::UI->ActiveScene();
    (*scene.GetActiveScreenView()->node->GetBelow<ScrollingListView>()).Populate(std::move(rows));
}

platform::Task<void> OpenFindPlayer() {
    co_await OpenScreen(FindPlayerView::ScreenId);
    ListItems rows;
    constexpr std::array sources{"friend", "friend", "recently-played", "bot", "bot"};
    for (const std::int64_t player : MakePlayers()) {
        const auto row = std::make_shared<PlayerSearchResultsData>();
        row->LoadedProfile = *ServiceLocator::Social->GetCachedProfile(player);
        row->Source = sources[rows.size()];
        rows.push_back(row);
    }
    const BaseScene& scene = *ServiceLocator::UI->ActiveScene();
    (*scene.GetActiveScreenView()->node->GetBelow<ScrollingListView>()).Populate(std::move(rows));
}

const Samples samples("matches",
                      {
                          {"Challenges", [] { return OpenScreen(ChallengesGameModeView::ScreenId); }},
                          {"ClassicMode", &OpenClassicMode},
                          {"CreateMatch", [] { return OpenScreen(CreateMatchView::ScreenId); }},
                          {"DuelSearch", [] { return OpenScreen(DuelModePreMatchView::ScreenId); }},
                          {"FindPlayer", &OpenFindPlayer},
                          {"HighStakes", [] { return OpenScreen(HighStakesView::ScreenId); }},
                          {"BoardSizes", [] { return BoardSizeReminderDialog::Display(); }},
                          {"BuyIn", [] { return StakesBuyinPrompt::Display(MakeMatch("a", "Easy", false)); }},
                          {"MatchLimit", [] { return MatchLimitW2EDialog::Display(); }},
                          {"NewGame", [] { return NewGamePromptDialog::Display(true); }},
                          {"SelectGameMode", [] { return OpenScreen(SelectGameModeView::ScreenId); }},
                          {"TablesRules", [] { return HighStakesTutorialView::Display(); }},
                          {"Summary",
                           [] {
                               return MatchEndSummaryDialog::Display({MakeMatch("a", "Easy", true),
                                                                      MakeMatch("b", "Easy", true),
                                                                      MakeMatch("c", "Hard", false)});
                           }},
                      });

} // namespace
} // namespace client
