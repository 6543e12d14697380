#include "services/social/leagues/LeagueManager.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Guid.h"
#include "platform/core/Log.h"
#include "protocol/Limits.h"
#include "services/social/Outbox.h"
#include "services/social/SocialManager.h"

namespace client {

using platform::Task;
using namespace std::chrono_literals;

namespace {

constexpr platform::Seconds standingsLifetime = 60s;

const PlayerProfile& Me() { return ServiceLocator::Social->Me(); }
Outbox& RequestQueue() { return *ServiceLocator::Social->RequestQueue; }

/// Returns the total points in this action's requests that the service has not confirmed yet. A request without points
/// counts as 1.
std::int64_t CountPending(std::string_view action) {
    std::int64_t pendingCount = 0;
    for (const OutboxRequest& request : RequestQueue().PendingRequests())
        if (request.Action == "League" && request.SubAction == action)
            pendingCount += std::max<std::int64_t>(request.Amount, 1);
    return pendingCount;
}

EventLeaderboard WithMyPoints(EventLeaderboard leaderboard, int points) {
    if (!leaderboard.Me || leaderboard.Me->Score == points) return leaderboard;
    auto& members = leaderboard.Members;
    std::erase_if(members, [&](const auto& member) { return member.PlayerId == leaderboard.Me->PlayerId; });
    leaderboard.Me->Score = points;
    const auto newPosition = std::ranges::find_if(members, [&](const auto& member) { return member.Score <= points; });
    leaderboard.Me->Rank = int(newPosition - members.begin());
    members.insert(newPosition, *leaderboard.Me);
    for (int i = 0; i < int(members.size()); ++i) members[size_t(i)].Rank = i;
    return leaderboard;
}

} // namespace

void LeagueManager::Init(const json::object& initResponse) {
    const json::object* raw = SafeGetDict(initResponse, "League");
    rules = raw ? LeagueConfiguration::Parse(*raw) : std::nullopt;
    if (!rules) return;
    leaderboardSeason = requestedSeason = Me().LeagueSeason;
    nextRefresh = platform::MainLoop::Get().RealTime() + standingsLifetime;
    if (const json::object* standings = SafeGetDict(initResponse, "LeagueLeaderboard"))
        leaderboard = EventLeaderboard::Parse(*standings, Me().PlayerId);
    RequestQueue().answered.Add(*this, &LeagueManager::OnAnswered);
    logger.Info(
        "Successfully parsed league configuration - current season is {} player current season is {} and tier {}",
        CurrentSeason(), Me().LeagueSeason, Me().CurrentLeague);
}

void LeagueManager::InitOffline(json::object lastRules) {
    isOffline = true;
    Init({{"League", std::move(lastRules)}});
}

// --- The player's league

bool LeagueManager::IsRegistered() const {
    return rules && (!Me().CurrentLeague.empty() || CountPending("Register") || CountPending("IncrementScore"));
}

int LeagueManager::CurrentSeason() const {
    return rules ? rules->SeasonAt(ServiceLocator::Time->GetGameTime(false)) : -1;
}

platform::Time LeagueManager::SeasonEnd() const { return rules ? rules->EndOf(CurrentSeason()) : platform::Time(); }

const LeagueTier* LeagueManager::CurrentTier() const { return rules ? rules->FindTier(Me().CurrentLeague) : nullptr; }

const std::vector<LeagueReward>& LeagueManager::Rewards() const { return Me().LeagueRewards; }

int LeagueManager::Points() const {
    if (!rules) return 0;
    const int confirmed = Me().LeagueSeason >= CurrentSeason() ? Me().LeaguePoints : 0;
    return confirmed + int(CountPending("IncrementScore"));
}

std::optional<EventLeaderboard> LeagueManager::Standings() const {
    if (!leaderboard || leaderboardSeason < CurrentSeason()) return std::nullopt;
    return WithMyPoints(*leaderboard, Points());
}

// --- Requests that are stored until they are answered

void LeagueManager::Register() {
    const auto now = platform::MainLoop::Get().RealTime();
    if (!rules || IsRegistered() || now < nextRegistration) return;
    // Limits how often the request is repeated if the service refuses it.
    nextRegistration = now + standingsLifetime;
    RequestQueue().Add({"League", "Register", {{"SkipAutoJoin", true}}});
}

void LeagueManager::AddPoints(int points) {
    if (!rules) return;
    Register();
    for (; points > 0; points -= game::Limits::MaxLeaguePointsPerRequest)
        RequestQueue().Add({"League", "IncrementScore", {}, std::min(points, game::Limits::MaxLeaguePointsPerRequest)});
}

void LeagueManager::OnAnswered(const OutboxRequest& request, const ServiceResponse& response) {
    if (request.Action != "League") return;
    ReadMyLeague(response);
    // The service assigns the player to a group when the first points of a season arrive. So the standings of the new
    // group are loaded now.
    if (request.SubAction == "IncrementScore" && !Standings()) nextRefresh = {};
}

/// Updates the player's league from a response that contains the player's profile. Error responses may contain it too.
void LeagueManager::ReadMyLeague(const ServiceResponse& response) {
    const json::value* profile = response.Members.if_contains("Player");
    const auto me = profile ? PlayerProfile::ParseValid(profile) : std::nullopt;
    if (!me) return;
    if (latestLeagueResponse.AcceptIfLatest(response.Members)) ServiceLocator::Social->UpdateMyLeague(*me);
    if (const json::object* raw = SafeGetDict(response.Members, "Leaderboard")) {
        leaderboard = EventLeaderboard::Parse(*raw, me->PlayerId);
        leaderboardSeason = me->LeagueSeason;
    }
    changed();
}

// --- Standings

bool LeagueManager::IsOutdated() const {
    return rules && !IsRefreshing() &&
           (platform::MainLoop::Get().RealTime() >= nextRefresh || requestedSeason < CurrentSeason());
}

Task<bool> LeagueManager::Refresh() {
    if (!IsRefreshing()) refreshing = LoadStandings();
    return *refreshing;
}

Task<bool> LeagueManager::LoadStandings() {
    if (!rules) co_return false;
    requestedSeason = CurrentSeason();
    // Set before the request, so that the game also waits this long before the next attempt if the request fails.
    nextRefresh = platform::MainLoop::Get().RealTime() + standingsLifetime;
    co_await RequestQueue().SendPending();
    co_return co_await SendAction("Refresh", {{"AdToken", NewGuid()}});
}

Task<bool> LeagueManager::AdminAction(std::string type) {
    nextRefresh = {};
    return SendAction("AdminAction", {{"AdminActionType", std::move(type)}});
}

Task<bool> LeagueManager::SendAction(std::string action, json::object members) {
    const ServiceResponse response =
        co_await ServiceLocator::Social->PostCommand("League", std::move(members), "LeagueAction", std::move(action));
    ReadMyLeague(response);
    co_return response.Successful;
}

} // namespace client
