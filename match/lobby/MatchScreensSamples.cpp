#include "app/ServiceLocator.h"
#include "lobby/home/MatchLobbyView.h"
#include "match/lifecycle/MatchTimes.h"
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
#include "modes/ModeSamples.h"
#include "services/social/SocialManager.h"
#include "social/ranking/SampleRanking.h"
#include "ui/Loc.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

platform::Task<void> OpenScreen(std::string id) {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync(std::move(id));
}

/// Creates the final board of a match between players 1 and 2. `isWon` tells whether player 1 has won.
std::shared_ptr<const StoredBoard> MakeFinalBoard(bool isWon) {
    game::QuibbletGameState state;
    for (const auto& [player, score] : {std::pair(1, 71), {2, isWon ? 58 : 80}}) {
        auto& boardPlayer = *state.add_players();
        boardPlayer.set_player_id(player);
        boardPlayer.set_score(score);
    }
    game::QuibbletTurn& lastTurn = *state.add_history();
    lastTurn.set_player_id(2);
    lastTurn.set_total_score(12);
    return std::make_shared<StoredBoard>(state);
}

Match MakeMatch(const char* id, const char* difficulty, bool isWon) {
    Match match{.UniqueId = id, .Status = std::string(MatchStatus_Complete), .Difficulty = difficulty};
    match.Players = {1, 2};
    match.MyPlayerId = 1;
    match.TurnCount = 8;
    match.WinningPlayers = {isWon ? 1 : 2};
    match.StakesAmount = 12;
    match.Board = MakeFinalBoard(isWon);
    return match;
}

/// Creates profiles of players, since samples run without a service. Returns the ids of the players.
std::vector<std::int64_t> MakePlayers() {
    std::vector<std::int64_t> players;
    for (const auto& [name, avatar] : {std::pair("Amelia", "Cat"),
                                       {"Henry#204", "Bear"},
                                       {"Rosalind", "Owl"},
                                       {"Konstantin", "Rabbit"},
                                       {"Beatrice", "Panda"}}) {
        players.push_back(std::int64_t(1000 + players.size()));
        ServiceLocator::Social->CacheProfile({{"PlayerId", players.back()},
                                              {"ScreenName", name},
                                              {"AvatarUrl", std::string("Avatar:") + avatar},
                                              {"AppId", 47}});
    }
    return players;
}

platform::Task<void> ShowClassicMode() {
    co_await OpenScreen(ClassicGameModeView::ScreenId);
    ListItems rows;
    const auto addRow = [&](std::string kind, std::int64_t player) {
        const auto row = std::make_shared<CreateMatchCellData>();
        row->Kind = std::move(kind);
        row->PlayerId = player;
        row->Subtitle = player ? Loc::alize("player_row_bot_new") : "";
        rows.push_back(row);
    };
    addRow("random", 0);
    for (const std::int64_t player : MakePlayers()) addRow("player", player);
    addRow("practice", 0);
    addRow("invite", 0);
    const BaseScene& scene = *ServiceLocator::UI->ActiveScene();
    (*scene.GetActiveScreenView()->node->GetBelow<ScrollingListView>()).Populate(std::move(rows));
}

platform::Task<void> ShowFindPlayer() {
    co_await OpenScreen(FindPlayerView::ScreenId);
    ListItems rows;
    constexpr std::array sources{"facebook", "facebook", "recently-played", "bot", "bot"};
    for (const std::int64_t player : MakePlayers()) {
        const auto row = std::make_shared<PlayerSearchResultsData>();
        row->LoadedProfile = *ServiceLocator::Social->GetCachedProfile(player);
        row->Source = sources[rows.size()];
        rows.push_back(row);
    }
    const BaseScene& scene = *ServiceLocator::UI->ActiveScene();
    (*scene.GetActiveScreenView()->node->GetBelow<ScrollingListView>()).Populate(std::move(rows));
}

/// Shows the search for an opponent. Stops the search at once, since it would fail without a service.
platform::Task<void> ShowDuelSearch() {
    co_await OpenScreen(DuelModePreMatchView::ScreenId);
    ServiceLocator::UI->ActiveScene()->node->GetBelow<OpponentSearch>()->Stop();
}

/// Lists matches in many different states.
platform::Task<void> ShowMatchRows() {
    const std::vector<std::int64_t> players = MakePlayers();
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    ListItems rows;
    const auto addRow = [&](auto customize) {
        const auto row = std::make_shared<MatchItemData>();
        Match& match = row->MatchInfo;
        match.UniqueId = std::to_string(rows.size());
        match.Difficulty = "Easy";
        match.MyPlayerId = match.ActivePlayer = 1;
        match.Players = {1, players[rows.size() % players.size()]};
        match.TurnCount = 4;
        match.WinningPlayers = {1};
        match.LastMoveOn = UnixNow() - 3600;
        match.FormatConfiguration = {.FormatName = "Default", .EnableExpiry = true, .ExpirySeconds = 259'200};
        customize(match);
        rows.push_back(row);
    };
    addRow([](Match& match) { match.TurnCount = 1; });
    addRow([](Match& match) {
        match.CanBeExpired = true;
        match.ChatRoom.emplace();
        match.ChatMessages = {{"Hello", 1, match.OpponentId()}, {"Your turn", 2, match.OpponentId()}};
    });
    addRow([](Match& match) { // the result has not been seen yet
        match.Status = MatchStatus_Complete;
        match.ActivePlayer = match.OpponentId();
        match.Board = MakeFinalBoard(true);
    });
    addRow([](Match& match) { match.FormatName = "WackyWords"; });
    addRow([](Match& match) {
        match.StakesAmount = 60;
        match.DepositedStakes[match.MyPlayerId] = 60;
        match.Difficulty = "Hard";
        match.CanBeExpired = true;
        match.LastMoveOn -= 252'000;
        match.Board = MakeFinalBoard(true);
    });
    addRow([](Match& match) {
        match.ActivePlayer = match.OpponentId();
        match.FormatName = "Duel";
        match.ChatRoom.emplace();
        match.ChatMessages = {{"Hello", 1, match.MyPlayerId}};
    });
    addRow([](Match& match) {
        match.ActivePlayer = -1;
        match.Players.resize(1);
        match.FormatName = "Fast";
    });
    addRow([](Match& match) {
        match.Status = MatchStatus_Complete;
        match.Conceded = true;
        match.ConcededBy = match.OpponentId();
        match.StakesAmount = 600;
    });
    for (auto* list : ServiceLocator::UI->ActiveScene()->node->GetAllBelow<ScrollingListMultiView>())
        if (list->node->GetUpwards<MatchLobbyView>()) list->Populate(rows);
}

void MarkStakesTutorialSeen(game::LivePlayer& player) {
    (*player.record.mutable_flags())["HighStakesTutorialViewed"] = 1;
}

void SetWinStreak(game::LivePlayer& player) { (*player.record.mutable_player_stats())["Easy"].set_cur_win_streak(6); }

const Samples matchScreensSamples(
    "matches",
    {
        {"Challenges", [] { return OpenScreen(ChallengesGameModeView::ScreenId); }},
        {"ClassicMode", &ShowClassicMode},
        {"CreateMatch", [] { return OpenScreen(CreateMatchView::ScreenId); },
         [](game::LivePlayer& player) { game::SetCounter(player, "MatchesStarted", 5); }},
        {"CreateMatch-gem-week",
         [] {
             StartSampleEvent("stakes_week", 24, 369);
             return OpenScreen(CreateMatchView::ScreenId);
         },
         [](game::LivePlayer& player) {
             UnlockAllFeatures(player);
             game::SetCounter(player, "MatchesStarted", 10);
         }},
        {"DuelSearch", &ShowDuelSearch},
        {"FindPlayer", &ShowFindPlayer,
         [](game::LivePlayer& player) {
             player.record.set_invite_link("sample");
             *player.record.mutable_invite_link_expires() = game::ToTimestamp(GameTime::Now() + std::chrono::days(9));
         }},
        {"HighStakes", [] { return OpenScreen(HighStakesView::ScreenId); }, &MarkStakesTutorialSeen},
        {"HighStakes-gem-week",
         [] {
             StartSampleEvent("stakes_week", 24, 369);
             return OpenScreen(HighStakesView::ScreenId);
         },
         &MarkStakesTutorialSeen},
        {"BoardSizes", [] { return BoardSizeReminderDialog::Display(); }},
        {"BuyIn", [] { return StakesBuyinPrompt::Display(MakeMatch("a", "Easy", false)); }},
        {"MatchRows", &ShowMatchRows},
        {"MatchLimit", [] { return MatchLimitW2EDialog::Display(); }},
        {"NewGame", [] { return NewGamePromptDialog::Display(true); }},
        {"SelectGameMode", [] { return OpenScreen(SelectGameModeView::ScreenId); }},
        {"TablesRules", [] { return HighStakesTutorialView::Display(); }},
        {"Summary-one", [] { return MatchEndSummaryDialog::Display({MakeMatch("a", "Easy", false)}); }, &SetWinStreak},
        {"Summary",
         [] {
             return MatchEndSummaryDialog::Display(
                 {MakeMatch("a", "Easy", true), MakeMatch("b", "Easy", false), MakeMatch("c", "Hard", false)});
         },
         &SetWinStreak},
    });

} // namespace
} // namespace client
