#include "social/teams/GameTeamManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/Devices.h"
#include "services/social/chat/GameChatManager.h"
#include "services/social/SocialManager.h"
#include "social/teams/HelpRewards.h"
#include "social/teams/TeamRules.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Levels.h"
#include "state/PlayerNames.h"
#include "state/Resources.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/UntrustedText.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using namespace std::chrono_literals;
using platform::Task;

namespace {

constexpr std::int64_t claimPeriodSeconds = 14 * 24 * 60 * 60;
constexpr int minStreakToPost = 11;

std::int64_t Now() { return std::int64_t(platform::ToUnixTime(GameTime::Now())); }
std::int64_t MyId() { return GameState::Player->record.id(); }
int LevelIndex() { return game::PlayerLevel(*GameState::Player) - 1; }
int ProgressionScore() {
    return game::GetResourceValue(*GameState::Player, game::KnownETs::ScoreCurrency, GameTime::Now());
}

TeamMemberState::History GetRequestHistory(const TeamManager& service, const std::string& type) {
    const auto& state = service.MyState();
    return state && state->StateByType.contains(type) ? state->StateByType.at(type) : TeamMemberState::History();
}

/// Returns the Unix time from which an action is allowed again; the maximum value if it never is.
std::int64_t NextAllowedTime(std::vector<std::int64_t> times, int limit, int seconds) {
    if (int(times.size()) < limit || limit < 1) return limit < 1 ? std::numeric_limits<std::int64_t>::max() : 0;
    std::ranges::sort(times, std::ranges::greater());
    return times[std::size_t(limit) - 1] + seconds + 1;
}

std::string LastTeamKey() { return fmt::format("team_of_{}", MyId()); }
std::optional<std::pair<std::int64_t, std::string>> ReadLastTeam() {
    std::istringstream storedTeam(platform::Devices::Get().store.preferences.GetString(LastTeamKey()));
    std::pair<std::int64_t, std::string> team;
    if (!(storedTeam >> team.first)) return {};
    std::getline(storedTeam >> std::ws, team.second);
    return team;
}
void SaveLastTeam(std::int64_t id, const std::string& name) {
    auto& preferences = platform::Devices::Get().store.preferences;
    preferences.SetString(LastTeamKey(), fmt::format("{} {}", id, name));
    preferences.Save();
}

void LogHelpAction(StatsAction action, const std::string& type) {
    Stats::Count(action, {{StatsProp::request_type, type}});
}

} // namespace

void GameTeamManager::Init() {
    service = ServiceLocator::Social->Teams;
    GameState::Player->events.On(*this, &GameTeamManager::OnLevelUp);
    GameState::Player->events.On(*this, &GameTeamManager::OnWinStreakIncreased);
    GameState::Player->events.On(*this, &GameTeamManager::OnDuelJourneyBossDefeated);
    service->changed.Add(*this, [this] {
        WrapErrors(ChargeForNewTeam());
        WrapErrors(ClaimFormerTeamRewards());
        PostLevelUp();
        DetectTeamChange();
    });
    DetectTeamChange();
}

Task<void> GameTeamManager::OnSessionStart(bool) {
    if (service->Enabled()) co_await ChargeForNewTeam();
}

bool GameTeamManager::IsAvailable() {
    return ServiceLocator::Teams && ServiceLocator::Teams->service->Enabled() &&
           Feature::IsUnlocked(game::KnownETs::FeatureTeams);
}

/// Registers the player for teams if necessary. Then reloads the team at regular intervals, since players without a
/// chat connection are not told of changes.
void GameTeamManager::Update() {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    const bool isRegistered = service->MyState().has_value();
    const platform::Seconds refreshInterval = !isRegistered ? 60s : MyTeam() && !MyTeam()->IsNewbieGuild ? 120s : 600s;
    if (lastRefresh && now - *lastRefresh < refreshInterval) return;
    if (!isRegistered && !IsAvailable()) {
        lastRefresh = now - refreshInterval + 1s;
        return;
    }
    lastRefresh = now;
    WrapErrors(isRegistered ? service->RefreshMyTeam() : service->DoRegistration(ProgressionScore()));
}

TeamRole GameTeamManager::MyRole() const { return MyTeam() ? MyTeam()->GetRole(MyId()) : TeamRole::NotAMember; }

bool GameTeamManager::CanJoinTeam(const TeamSummary& team) const {
    return !MyTeam() && LevelIndex() >= team.MinLevel && !team.IsAwaiting &&
           team.JoinPolicy != TeamJoinPolicy::TeamPolicyClosed && team.TeamMemberCount < team.TeamMemberCapacity;
}

void GameTeamManager::DetectTeamChange() {
    if (!service->MyState()) return; // the player's team is not loaded yet
    const Team* team = MyTeam();
    const std::int64_t teamId = team ? team->TeamId : 0;
    const std::string name = team ? EscapeUntrustedText(TeamNameWithoutSuffix(team->TeamName), 40) : "";
    auto previousTeam = std::exchange(knownTeam, std::pair(teamId, name));
    if (!previousTeam) previousTeam = ReadLastTeam();
    if (previousTeam && previousTeam->first == teamId) return;
    SaveLastTeam(teamId, name);
    if (!previousTeam || isCreatingTeam || isJoining) return;
    WrapErrors(ShowTextAfterMatch(team ? Loc::alize("guild_join_splash", {{"guildName", name}})
                                       : Loc::alize("team_left", {{"guildName", previousTeam->second}})));
}

Task<void> GameTeamManager::ShowTextAfterMatch(std::string text) {
    while (!GameState::LoadComplete || HomeEntries::Get().isMatchShown()) co_await platform::Wait(1s);
    co_await FlyUpText::PlayGeneric(std::move(text));
}

// --- Teams

Task<int> GameTeamManager::CreateTeam(TeamForm form) {
    // If the game is closed before the response arrives, this flag lets the next session charge the price.
    co_await Enqueue(game::CreateSetFlagCommand(game::Flag_TeamIsBeingFounded, 1));
    co_await WhenSaved();
    int error = 0;
    {
        const ReentrancyGuard guard(isCreatingTeam);
        error = co_await service->CreateTeam(form, ProgressionScore(), LevelIndex());
    }
    const bool hasResponse =
        error != ServiceError::RequestTimedOutErrorCode && error != ServiceError::ResponseParseError;
    // Charges the player if the team exists, even after an error. If the first response was lost, the repeated request
    // reports an error, although the team was created.
    if (hasResponse && (MyTeam() || co_await service->RefreshMyTeam())) co_await ChargeForNewTeam();
    if (error) co_return error;
    const int level = form.MinLevel > 0 ? form.MinLevel + 1 : 0;
    Stats::Count(StatsAction::create_team, {{StatsProp::team_policy, NameOf(form.Policy)},
                                            {StatsProp::team_required_level, level},
                                            {StatsProp::team_name, form.Name},
                                            {StatsProp::team_emblem, form.Emblem}});
    co_return 0;
}

/// Charges the price of the team that the player has asked the service to create, if the team exists. Call this only
/// after the service has sent the player's team.
Task<void> GameTeamManager::ChargeForNewTeam() {
    const ReentrancyGuard guard(isCharging);
    if (isCreatingTeam || !guard || !game::CheckFlag(*GameState::Player, game::Flag_TeamIsBeingFounded)) co_return;
    std::vector<game::PlayerCommand> commands{game::CreateSetFlagCommand(game::Flag_TeamIsBeingFounded, 0)};
    if (MyRole() == TeamRole::Admin) commands.push_back(game::CreateRecordTeamCreatedCommand());
    co_await EnqueueTogether(std::move(commands));
}

Task<int> GameTeamManager::EditTeam(TeamForm form) { return service->EditTeam(std::move(form), LevelIndex()); }

Task<int> GameTeamManager::JoinTeam(TeamSummary team, std::string source) {
    const ReentrancyGuard guard(isJoining);
    const int error = co_await service->JoinTeam(team.TeamId, LevelIndex(), ProgressionScore());
    if (team.JoinPolicy == TeamJoinPolicy::TeamPolicyApproval)
        Stats::Count(StatsAction::teams_join_request,
                     {{StatsProp::team_type, team.IsNewbieGuild ? "newbie" : "regular"},
                      {StatsProp::team_policy, NameOf(team.JoinPolicy)},
                      {StatsProp::source, source}});
    co_return error;
}

Task<int> GameTeamManager::LeaveTeam() { return service->LeaveTeam(ProgressionScore()); }

/// Claims the rewards of the player's help requests in former teams. No screen shows these requests any more.
Task<void> GameTeamManager::ClaimFormerTeamRewards() {
    for (const TeamMemberRequest& request : std::vector(service->FormerTeamRequests()))
        if (FindClickerToClaim(request) && claimedFormerRequests.insert(request.UniqueId).second)
            co_await ClaimRequest(request);
}

Task<TeamManager::Summaries> GameTeamManager::Recommend() { return service->DoRecommend(LevelIndex()); }

Task<std::optional<TeamSummary>> GameTeamManager::GetTeamSummary(std::int64_t teamId) {
    const auto summaries = co_await service->GetTeamSummaries({teamId});
    co_return summaries && !summaries->empty() ? std::optional(summaries->front()) : std::nullopt;
}

// --- Requests for help

std::int64_t GameTeamManager::NextRequestTime(const std::string& type) const {
    const auto* rules = service->GetRequestConfiguration(type);
    return rules ? NextAllowedTime(GetRequestHistory(*service, type).RecentSends, rules->ReceiverLimitCount,
                                   rules->ReceiverLimitFreq)
                 : std::numeric_limits<std::int64_t>::max();
}

int GameTeamManager::CountRemainingHelps(const std::string& type) const {
    const auto* rules = service->GetRequestConfiguration(type);
    if (!rules) return 0;
    const auto isRecent = [&](std::int64_t clickTime) { return clickTime + rules->ClickerLimitFreq >= Now(); };
    return std::max(0, rules->ClickerLimitCount -
                           int(std::ranges::count_if(GetRequestHistory(*service, type).RecentClicks, isRecent)));
}

Task<int> GameTeamManager::PostTeamRequest(std::string type) {
    LogHelpAction(StatsAction::request_send, type);
    const int error = co_await service->CreateRequest(type);
    if (!error) LogHelpAction(StatsAction::teams_request_create, type);
    co_return error;
}

bool GameTeamManager::CanClickRequest(const TeamMemberRequest& request) const {
    return MyTeam() && request.PlayerId != MyId() && MyTeam()->GetMember(request.PlayerId) && !request.IsFull() &&
           !request.Clickers.contains(MyId()) && request.ExpiresOn > Now() && !IsRequestInProgress(request) &&
           !game::HasReceivedHelpReward(*GameState::Player, request.UniqueId, request.PlayerId) &&
           CountRemainingHelps(request.Type) > 0;
}

std::int64_t GameTeamManager::FindClickerToClaim(const TeamMemberRequest& request) const {
    if (request.PlayerId != MyId() || !request.IsFull()) return 0;
    if (game::HasClaimedHelpReward(*GameState::Player, request.UniqueId)) return 0;
    TeamMemberRequest::Clicker latestClicker;
    for (const auto& [id, clicker] : request.Clickers) {
        // The service has recorded the claim, but its response was lost. Claim the reward again to receive it.
        if (clicker.Claimed) return id;
        if (Now() - clicker.ClickedOn < claimPeriodSeconds && clicker.ClickedOn > latestClicker.ClickedOn)
            latestClicker = clicker;
    }
    return latestClicker.PlayerId;
}

Task<GameTeamManager::Rewards> GameTeamManager::RequestHelpRewards(TeamMemberRequest request,
                                                                   std::int64_t otherPlayer) {
    const bool isMine = request.PlayerId == MyId();
    if (!requestsInProgress.insert(request.UniqueId).second) co_return std::nullopt;
    auto response = isMine ? ClaimHelpReward(request.UniqueId, otherPlayer) : SendHelp(request.UniqueId, otherPlayer);
    const auto rewards = co_await response;
    requestsInProgress.erase(request.UniqueId);
    WrapErrors(service->RefreshMyTeam());
    if (rewards)
        LogHelpAction(isMine ? StatsAction::teams_request_claim : StatsAction::teams_request_donate, request.Type);
    co_return rewards;
}

Task<GameTeamManager::Rewards> GameTeamManager::ClickRequest(TeamMemberRequest request) {
    LogHelpAction(StatsAction::request_click, request.Type);
    return RequestHelpRewards(request, request.PlayerId);
}

Task<GameTeamManager::Rewards> GameTeamManager::ClaimRequest(TeamMemberRequest request) {
    return RequestHelpRewards(request, FindClickerToClaim(request));
}

int GameTeamManager::CountPendingTeamActions() const {
    if (!MyTeam()) return 0;
    int pendingActions = CurrentPlayerIsAtLeastOfficer() ? int(MyTeam()->PendingRequests.size()) : 0;
    std::map<std::string, int> requestsToHelpWith;
    for (const TeamMember& member : MyTeam()->Roster)
        for (const TeamMemberRequest& request : member.OutstandingRequests)
            if (CanClickRequest(request))
                ++requestsToHelpWith[request.Type];
            else if (FindClickerToClaim(request))
                ++pendingActions; // the player can claim the reward for this request
    for (const auto& [type, requests] : requestsToHelpWith)
        pendingActions += std::min(requests, CountRemainingHelps(type));
    return pendingActions;
}

// --- News that the game posts to the team's chat

void GameTeamManager::PostToChat(const char* key,
                                 std::initializer_list<std::pair<const char*, std::string>> substitutionValues,
                                 ChatMessageSubType subType,
                                 const std::optional<game::LocalizationKey>& difficulty) const {
    const auto room = service->TeamChat();
    if (!room || !IsAvailable()) return;
    game::LocalizationBlob text;
    text.mutable_key()->set_sheet(game::General);
    text.mutable_key()->set_key(key);
    auto& substitutions = *text.mutable_substitutions();
    substitutions["player"].set_literal(ServiceLocator::Social->Me().ScreenNameWithoutSuffix());
    for (const auto& [name, value] : substitutionValues) substitutions[name].set_literal(value);
    if (difficulty) *substitutions["difficulty"].mutable_blob()->mutable_key() = *difficulty;
    room->SendLocalizedTypedUserMessage(text, subType);
}

void GameTeamManager::OnLevelUp(const game::LevelUpModelEvent& event) {
    hasUnpostedLevelUp = hasUnpostedLevelUp || event.level_config_etid() == game::KnownETs::FeaturePlayerLevel;
    PostLevelUp();
}

void GameTeamManager::PostLevelUp() {
    if (service->MyState() && !MyTeam()) hasUnpostedLevelUp = false;
    if (!service->TeamChat() || !IsAvailable() || !std::exchange(hasUnpostedLevelUp, false)) return;
    const int level = game::PlayerLevel(*GameState::Player);
    // A single reward may raise the player by several levels. Post only the last one.
    if (std::exchange(postedLevel, level) != level)
        PostToChat("guild_message_level_up", {{"levelNum", FormatNumber(level)}},
                   ChatMessageSubType::TeamsAchievementsLevelUp);
}

void GameTeamManager::OnWinStreakIncreased(const game::IncreasedWinStreakModelEvent& event) {
    if (event.new_win_streak() >= minStreakToPost)
        PostToChat("guild_message_win_streak", {{"wins", FormatNumber(event.new_win_streak())}},
                   ChatMessageSubType::TeamsWinStreak, Loc::GetDifficultyLocalizationKey(event.difficulty()));
}

void GameTeamManager::OnDuelJourneyBossDefeated(const game::DuelJourneyBossDefeatedModelEvent& event) {
    PostToChat("guild_message_duels_journey_boss_complete", {{"bossName", event.boss_name()}},
               ChatMessageSubType::TeamsBeatDuelsJourneyBoss);
}

} // namespace client
