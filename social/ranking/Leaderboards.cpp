#include "social/ranking/Leaderboards.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/rules/MatchHooks.h"
#include "services/social/LeaderboardManager.h"
#include "services/social/SocialManager.h"
#include "social/account/ConnectDialogs.h"
#include "social/account/NetworkConnect.h"
#include "social/friends/InviteFriends.h"
#include "social/profile/PlayerStatsGenerator.h"
#include "state/Feature.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Task;

namespace {

constexpr int maxRows = 100, maxSpenderRows = 1000;
constexpr const char *ratingBoard = "elo", *gemsHeldBoard = "gems", *gemsWonBoard = "gems_earned_real",
                     *recentStageBoard = "recent_stage";

/// Each level and each stage has a separate leaderboard, which the service finds by these parameters.
BoardParams LevelParams(int level) { return {{"LEVEL_NAME", std::to_string(level)}}; }
BoardParams StageParams(int stage) { return {{"STAGE_NAME", std::to_string(stage)}}; }

LeaderboardUpdate GetMyUpdate(const char* board) { return {board, GetMyScore(board).value_or(0)}; }

std::vector<LeaderboardUpdate> GetGemUpdates() {
    return {GetMyUpdate("gems_earned"), GetMyUpdate(gemsWonBoard), GetMyUpdate("gems_purchased"),
            GetMyUpdate(gemsHeldBoard)};
}

Task<std::optional<ListItems>> LoadRankingRows(std::string board) {
    auto members = co_await Leaderboards::QueryTop(board, board == "ltv" ? maxSpenderRows : maxRows);
    if (!members) co_return std::nullopt;
    co_return co_await CreateRankingRows(std::move(*members), board);
}

/// Loads the player and the friends, sorted by rating, the highest first. Players with equal ratings share a rank.
Task<std::optional<ListItems>> LoadFriendsRanking() {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    std::vector<EventLeaderboardMember> members;
    for (const auto& [id, profile] : co_await social->LoadPlayerProfiles(social->Friends())) {
        // A bot's profile has no rating, so use the generated one.
        const int elo = profile.IsBot ? PlayerStatsGenerator::LoadStats(profile)->Elo : profile.ELOScore;
        members.push_back({.PlayerId = id, .Score = std::max(0, elo)});
    }
    if (members.empty()) co_return ListItems();
    members.push_back({.PlayerId = social->Me().PlayerId, .Score = GetMyScore(ratingBoard).value_or(0)});
    std::ranges::stable_sort(members, std::greater(), &EventLeaderboardMember::Score);
    for (std::size_t i = 0; i < members.size(); ++i)
        members[i].Rank = i > 0 && members[i].Score == members[i - 1].Score ? members[i - 1].Rank : int(i);
    co_return co_await CreateRankingRows(std::move(members), ratingBoard);
}

} // namespace

// --- Sending scores to the service

void GameLeaderboardManager::Init() {
    MatchHooks::MatchOver.Add(*this, [this](const MatchResult& result) {
        if (!result.Match.IsPractice) WrapErrors(RecordMatchCompleted(result.Match.IsStakesMatch()));
    });
    GameState::Player->events.On<game::ConsumablePurchasedModelEvent>(
        *this, [this](const auto&) { WrapErrors(SyncAllScores()); });
}

Task<void> GameLeaderboardManager::OnSessionStart(bool) {
    WrapErrors(SyncAllScores());
    co_return;
}

Task<bool> GameLeaderboardManager::SyncAllScores() {
    co_await platform::EndOfFrame(); // wait until the purchases of this frame are in the player's record
    std::vector<LeaderboardUpdate> updates{GetMyUpdate("ltv"), GetMyUpdate("interstitials"), GetMyUpdate("rvs"),
                                           GetMyUpdate("turns")};
    std::ranges::move(GetGemUpdates(), std::back_inserter(updates));
    co_return co_await Leaderboards::UpdateScores(std::move(updates));
}

Task<bool> GameLeaderboardManager::RecordMatchCompleted(bool hadStakes) {
    co_await platform::EndOfFrame();
    std::vector<LeaderboardUpdate> updates{GetMyUpdate(ratingBoard)};
    if (hadStakes)
        std::ranges::move(GetGemUpdates(), std::back_inserter(updates));
    else
        updates.push_back(GetMyUpdate(gemsHeldBoard));
    co_return co_await Leaderboards::UpdateScores(std::move(updates));
}

Task<bool> GameLeaderboardManager::RecordLevelBegan(int level) {
    return Leaderboards::UpdateScores({{"level_attempt", 0, LevelParams(level)}});
}

Task<bool> GameLeaderboardManager::RecordLevelCompleted(int level, std::chrono::milliseconds duration) {
    return Leaderboards::UpdateScores({GetMyUpdate("highest_level"),
                                       {"recent_level_global", 0},
                                       {"recent_level", 0, LevelParams(level)},
                                       {"level_complete_speed", duration.count(), LevelParams(level)}});
}

Task<bool> GameLeaderboardManager::RecordStageCompleted(int stage) {
    return Leaderboards::UpdateScores({{recentStageBoard, 0, StageParams(stage)}});
}

Task<std::map<int, std::vector<PlayerProfile>>> GameLeaderboardManager::FetchWorldMapAroundStage(int stage) {
    constexpr int stageRadius = 10, playersPerStage = 5;
    std::vector<int> stages;
    std::vector<LeaderboardQuery> queries;
    for (int nearbyStage = std::max(1, stage - stageRadius); nearbyStage <= stage + stageRadius; ++nearbyStage) {
        if (nearbyStage == stage) continue;
        stages.push_back(nearbyStage);
        queries.push_back({.LeaderboardName = recentStageBoard,
                           .QuerySize = playersPerStage,
                           .LeaderboardParams = StageParams(nearbyStage)});
    }
    std::map<int, std::vector<PlayerProfile>> map;
    const auto boards = co_await Leaderboards::PerformQuery(std::move(queries));
    if (!boards) co_return map;
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    // Keeps only the highest completed stage of each player.
    std::map<std::int64_t, int> lastStageByPlayer;
    for (std::size_t i = 0; i < stages.size(); ++i)
        for (const auto& member : (*boards)[i])
            if (member.PlayerId != social->Me().PlayerId) lastStageByPlayer[member.PlayerId] = stages[i];
    std::vector<std::int64_t> players;
    for (const auto& [player, lastStage] : lastStageByPlayer) players.push_back(player);
    for (auto& [player, profile] : co_await social->LoadPlayerProfiles(std::move(players)))
        map[lastStageByPlayer[player] + 1].push_back(std::move(profile));
    co_return map;
}

// --- Screens

void LeaderboardView::Describe(platform::Description& d) {
    d.Bind<&LeaderboardView::LeaderboardName, &LeaderboardView::ListView, &LeaderboardView::RelevantButton>();
    d.Optional<&LeaderboardView::eventName, &LeaderboardView::rulesText, &LeaderboardView::endsIn,
               &LeaderboardView::scopeSwitch, &LeaderboardView::ShowEveryone, &LeaderboardView::ShowFriends,
               &LeaderboardView::OnInviteClicked, &LeaderboardView::OnConnectClicked, &LeaderboardView::ConnectButton,
               &LeaderboardView::OnTutorialClicked>();
}

static bool HasJoined(const EventInstance& event) {
    return ServiceLocator::Social->Events->HasRegistered(event.UniqueId);
}

static std::optional<EventInstance> FindRunningEvent(EventType type) {
    const auto& social = ServiceLocator::Social;
    std::optional<EventInstance> joinableEvent;
    for (const EventInstance& event :
         social && social->Events ? social->Events->Catalog() : std::vector<EventInstance>()) {
        if (event.Type != type || !event.HasStarted() || event.HasEnded() || event.PrizeTiers.empty()) continue;
        if (type == EventType::Global || HasJoined(event)) return event;
        if (!joinableEvent && Feature::IsUnlocked(game::KnownETs::FeatureWeekendPointsTourney) &&
            game::CheckRequirements(event.Requirements, *GameState::Player, GameTime::Now()))
            joinableEvent = event;
    }
    return joinableEvent;
}

void LeaderboardView::Init(std::optional<EventInstance> requestedEvent) {
    if (LeaderboardName == "event")
        event = requestedEvent ? std::move(requestedEvent) : FindRunningEvent(EventType::Global);
    if (LeaderboardName == "league_event") event = FindRunningEvent(EventType::League);
    if (LeaderboardName == "event" && event)
        RelevantButton->SetLabel(Loc::alize(game::Events, event->Presentation.FullNameKey));
    RelevantButton->SetVisible(CanBeRendered());
}

bool LeaderboardView::CanBeRendered() const {
    return !LeaderboardName.ends_with("event") || (event && event->HasStarted());
}

/// Shows the ranking of friends first if the player has any.
void LeaderboardView::Render() {
    if (std::exchange(isRendered, true)) return;
    if (scopeSwitch && !ServiceLocator::Social->Friends().empty())
        ShowFriends();
    else
        ShowEveryone();
}

void LeaderboardView::ShowEveryone() {
    SafeSetState(scopeSwitch, "everyone");
    if (event) {
        SafeSetText(eventName, game::Events, event->Presentation.FullNameKey);
        SafeSetText(rulesText, HasJoined(*event) || event->Type != EventType::League
                                   ? Loc::alize(game::Events, event->Presentation.ShortRulesKey)
                                   : Loc::alize("ranking_not_joined"));
        endsIn->Show(
            {.End = event->EndsOn,
             .TextKey = "event_ends_in",
             .Format = &TimeLeftLabel::TwoParts,
             .AtEnd = TimeLeftLabel::EndText::LastText,
             .OnEnd = [this] { endsIn->node->GetBelow<platform::Text>()->SetText(Loc::alize("event_finished")); }});
        return ListView->Setup(event);
    }
    Ranking ranking{.Load = [board = LeaderboardName] { return LoadRankingRows(board); }};
    ranking.Mine.emplace();
    ranking.Mine->Player = ServiceLocator::Social->Me();
    ranking.Mine->Board = LeaderboardName;
    ListView->Show(std::move(ranking));
}

void LeaderboardView::ShowFriends() {
    SafeSetState(scopeSwitch, "friends");
    SafeSetActive(ConnectButton, IncentivizedFacebookConnect::IsAvailable());
    ListView->Show({.Load = &LoadFriendsRanking});
}

platform::DetachedTask<void> LeaderboardView::BeginConnect() {
    if (!co_await ConnectForReward()) co_return;
    co_await AlertDialog::Display(Loc::alize("fb_connect_success_title"), Loc::alize("fb_connect_success_body"));
    if (node) ShowFriends();
}

void LeaderboardView::OnInviteClicked() { WrapErrors(InviteFriends("leaderboard")); }

void LeaderboardView::OnTutorialClicked() {
    if (event && ShowRules)
        WrapErrors([](EventInstance event) -> Task<void> {
            if (!co_await ShowRules(event)) co_return;
            // Matches for gems begin on the home screen, which the open dialogs would cover.
            ServiceLocator::UI->CloseAllDialogs();
            HomeEntries::Get().OpenFeature(game::KnownETs::FeatureHighStakes, "event");
        }(*event));
}

Task<bool> LeaderboardDialog::Display(std::string board, std::optional<EventInstance> event) {
    return ShowForAnswer<bool>("UI/Dialogs/LeaderboardDialog", LeaderboardRequest{std::move(board), std::move(event)});
}

Task<bool> LeaderboardDialog::DisplayBoard(std::string board) {
    return ShowForAnswer<bool>("UI/Dialogs/LeaderboardDialog", LeaderboardRequest{std::move(board), {}, true});
}

void LeaderboardDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&LeaderboardDialog::Views, &LeaderboardDialog::tabs>();
}

void LeaderboardDialog::Show() {
    const LeaderboardRequest& request = GetSubject<LeaderboardRequest>();
    tabs->node->SetActive(!request.HidesTabs);
    if (request.HidesTabs) {
        for (const auto& view : Views) view->node->SetActive(view == Views.front());
        Views.front()->LeaderboardName = request.Board;
        return Views.front()->Render();
    }
    std::string initialBoard = ratingBoard; // also shown if the requested leaderboard is unavailable
    for (const auto& view : Views) {
        view->Init(request.Event);
        if (view->CanBeRendered() && view->LeaderboardName == request.Board) initialBoard = request.Board;
    }
    tabs->OnActiveTabChanged = [this](TabButton& tab) {
        for (const auto& view : Views) {
            view->node->SetActive(view->LeaderboardName == tab.TabName);
            if (view->LeaderboardName == tab.TabName) view->Render();
        }
    };
    tabs->Init(initialBoard, "");
}

void RegisterLeaderboards(Features& features) {
    features.SocialManager(ServiceLocator::GameLeaderboard);
    features.AtSessionStart(ServiceLocator::GameLeaderboard, &GameLeaderboardManager::OnSessionStart);
    features.Widget<LeaderboardView>();
    features.Layout<LeaderboardDialog>("UI/Dialogs/LeaderboardDialog");
    HomeEntries::Get().AddButton(HomeShortcut::Leaderboards,
                                 {"Art/Icons/Trophy", "home_leaderboards",
                                  [] { WrapErrors(LeaderboardDialog::Display(ratingBoard)); },
                                  [] {
                                      return ServiceLocator::Social && !ServiceLocator::Social->IsOffline() &&
                                             Feature::IsUnlocked(game::KnownETs::FeatureLeaderboard);
                                  }});
    HomeEntries::Get().AddDestination(game::KnownETs::FeatureLeaderboard,
                                      [](const std::string& board) { WrapErrors(LeaderboardDialog::Display(board)); });
}

} // namespace client
