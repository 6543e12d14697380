#include "services/social/events/EventManager.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

using platform::Task;

namespace {

/// Returns the requests that the service has not answered yet.
const std::deque<OutboxRequest>& PendingRequests() {
    static const std::deque<OutboxRequest> none;
    const auto& social = ServiceLocator::Social;
    return social && social->RequestQueue ? social->RequestQueue->PendingRequests() : none;
}
bool ConcernsEvent(const OutboxRequest& request, std::int64_t eventId) {
    return request.Action == "Event" && SafeGetLong(request.Members, "EventId") == eventId;
}

json::object MakeEventMembers(const EventInstance& event) { return {{"EventId", event.UniqueId}}; }

Task<ServiceResponse> Post(json::object members, const char* subAction) {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (!social || social->IsOffline()) co_return ServiceResponse();
    co_return co_await social->PostCommand("Event", std::move(members), "EventAction", subAction);
}

} // namespace

void EventManager::Init(const json::object& initResponse) {
    if (const auto& social = ServiceLocator::Social; social && social->RequestQueue)
        social->RequestQueue->answered.Add(*this, &EventManager::OnAnswered);
    const json::object* eventData = SafeGetDict(initResponse, "EventInit");
    if (!eventData) return;
    const auto forEach = [](const json::object* parent, const char* name, auto call) {
        const json::array* list = parent ? SafeGetList(*parent, name) : nullptr;
        for (const json::value& entry : list ? *list : json::array())
            if (entry.is_object()) call(entry.get_object());
    };
    const json::object* participant = SafeGetDict(*eventData, "MyEventState");
    if (!participant || SafeGetLong(*participant, "PlayerId") < 0)
        return logger.Error("No events: the response lacks the player's event state");
    ReadStates(*participant);
    forEach(SafeGetDict(*eventData, "Catalog"), "ActiveEvents", [this](const json::object& entry) {
        if (auto event = EventInstance::Parse(entry)) catalog.push_back(std::move(*event));
    });
    forEach(eventData, "Leaderboards",
            [this](const json::object& entry) { AddLoadedLeaderboard(entry, leaderboards); });
    forEach(eventData, "TeamLeaderboards",
            [this](const json::object& entry) { AddLoadedLeaderboard(entry, teamLeaderboards); });
    std::ranges::sort(catalog, {}, &EventInstance::EndsOn);
}

std::vector<EventInstance> EventManager::GetCurrentActiveEvents() const {
    const platform::Time now = GameTime::Now();
    std::vector<EventInstance> active;
    for (const EventInstance& event : catalog)
        if (event.StartsOn <= now && now < event.EndsOn) active.push_back(event);
    return active;
}

bool EventManager::HasRegistered(std::int64_t eventId) const {
    return states.contains(eventId) || std::ranges::any_of(PendingRequests(), [&](const OutboxRequest& request) {
               return ConcernsEvent(request, eventId);
           });
}

void EventManager::AddPoints(const EventInstance& event, int points, std::string name) {
    const auto& outbox = ServiceLocator::Social->RequestQueue;
    if (!HasRegistered(event.UniqueId)) {
        json::object members = MakeEventMembers(event);
        members["UseAvgTurnsPerDay"] =
            event.Type != EventType::League && game::GetExperimentVariant(ExperimentNames::WptIteration) > 0;
        outbox->Add({"Event", "EventRegister", std::move(members)});
    }
    if (points < 1) return;
    json::object members = MakeEventMembers(event);
    members["ScoreName"] = event.PrimaryScoreName;
    // Always false, since the service computes the leaderboards of teams itself.
    members["IsTeamScoreLimitLeaderboard"] = false;
    outbox->Add({"Event", "IncrementScore", std::move(members), points, std::move(name)});
}

void EventManager::ReportClaimed(const EventInstance& event, int prizes) {
    json::object members = MakeEventMembers(event);
    members["ThresholdClaimed"] = prizes;
    ServiceLocator::Social->RequestQueue->Add({"Event", "ClaimThresholdRewards", std::move(members)});
}

void EventManager::UpdateCatalog(const ServiceResponse& response) {
    const json::object* raw = SafeGetDict(response.Members, "FullConfiguration");
    auto updated = raw ? EventInstance::Parse(*raw) : std::nullopt;
    const auto current =
        updated ? std::ranges::find(catalog, updated->UniqueId, &EventInstance::UniqueId) : catalog.end();
    if (current == catalog.end() || *current == *updated) return;
    *current = std::move(*updated);
    std::ranges::sort(catalog, {}, &EventInstance::EndsOn);
    changed();
}

void EventManager::OnAnswered(const OutboxRequest& request, const ServiceResponse& response) {
    if (request.Action == "Event") UpdateCatalog(response);
    if (const json::object* leaderboard = SafeGetDict(response.Members, "UpdatedLeaderboard");
        leaderboard && request.Action == "Event")
        AddLoadedLeaderboard(*leaderboard, leaderboards);
    if (const json::object* updatedState = SafeGetDict(response.Members, "UpdatedState"))
        ReadStates(*updatedState);
    else if (request.Action == "Event" && request.Amount > 0 && response.Successful)
        states[SafeGetLong(request.Members, "EventId")].Scores[SafeGetString(request.Members, "ScoreName")] +=
            int(request.Amount);
}

void EventManager::ReadStates(const json::object& participant) {
    hasRegistered = SafeGetBool(participant, "Registered");
    const json::array* activeStates = SafeGetList(participant, "ActiveEventState");
    for (const json::value& entry : activeStates ? *activeStates : json::array()) {
        if (!entry.is_object()) continue;
        const json::object& raw = entry.get_object();
        EventState state{.HighestThresholdClaimed = SafeGetInt(raw, "HighestThresholdClaimed")};
        const json::object* scores = SafeGetDict(raw, "Scores");
        for (const auto& [name, score] : scores ? *scores : json::object())
            if (score.is_int64()) state.Scores[name] = int(score.get_int64());
        states.insert_or_assign(SafeGetLong(raw, "EventId"), std::move(state));
    }
}

const EventManager::EventState* EventManager::GetEventState(std::int64_t eventId) const {
    const auto state = states.find(eventId);
    return state == states.end() ? nullptr : &state->second;
}

int EventManager::GetScore(const EventInstance& event) const {
    std::int64_t score = 0;
    if (const EventState* state = GetEventState(event.UniqueId))
        if (const auto knownScore = state->Scores.find(event.PrimaryScoreName); knownScore != state->Scores.end())
            score = knownScore->second;
    for (const OutboxRequest& request : PendingRequests())
        if (ConcernsEvent(request, event.UniqueId)) score += request.Amount;
    return int(score);
}

Task<std::optional<EventManager::Claim>> EventManager::ClaimPlace(EventInstance event) {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->RequestQueue) co_return std::nullopt;
    co_await social->RequestQueue->SendPending();
    if (std::ranges::any_of(PendingRequests(),
                            [&](const OutboxRequest& request) { return ConcernsEvent(request, event.UniqueId); }))
        co_return std::nullopt; // the player's last points have not reached the service yet
    const ServiceResponse response = co_await Post(MakeEventMembers(event), "ClaimRewards");
    // If the response does not contain the event, it does not contain the prize either. Returns no claim then, so that
    // the player can claim the prize later.
    if (!response.Successful || !SafeGetDict(response.Members, "FullConfiguration")) co_return std::nullopt;
    Claim claim{.Rank = SafeGetInt(response.Members, "Rank")};
    if (const json::object* tier = SafeGetDict(response.Members, "PrizeTier")) {
        claim.Prize = EventRewardTier::Parse(-1, *tier);
        // If the prize cannot be parsed, this version of the game does not support it. Returns no claim, so that a
        // newer version can give the prize.
        if (!claim.Prize) co_return std::nullopt;
    }
    co_return claim;
}

bool EventManager::IsFresh(const EventInstance& event) const {
    const auto found = leaderboards.find(event.UniqueId);
    if (found == leaderboards.end()) return false;
    const EventLeaderboard& leaderboard = *found->second;
    const platform::Time now = GameTime::Now();
    if (!leaderboard.Me && HasRegistered(event.UniqueId)) return false;
    const int myScore = leaderboard.Me ? leaderboard.Me->Score : 0;
    return now - leaderboard.LoadedOn < std::chrono::minutes(1) &&
           (leaderboard.LoadedOn >= event.EndsOn || now < event.EndsOn) && GetScore(event) <= myScore;
}

Task<EventManager::LeaderboardPtr> EventManager::GetLeaderboardForEvent(EventInstance event) {
    const std::int64_t id = event.UniqueId;
    if (!IsFresh(event)) {
        auto running = refreshes.find(id);
        if (running == refreshes.end() || running->second.IsReady())
            running = refreshes.insert_or_assign(id, Refresh(std::move(event))).first;
        const Task<void> refresh = running->second; // simultaneous callers share one request
        co_await refresh;
    }
    const auto found = leaderboards.find(id);
    co_return found == leaderboards.end() ? nullptr : found->second;
}

Task<void> EventManager::Refresh(EventInstance event) {
    if (const auto& social = ServiceLocator::Social; social && social->RequestQueue)
        co_await social->RequestQueue->SendPending();
    const ServiceResponse response = co_await Post(MakeEventMembers(event), "RefreshEventLeaderboard");
    UpdateCatalog(response);
    const auto isSameEvent = [&](const EventInstance& other) { return other.UniqueId == event.UniqueId; };
    // The service remembers every event that has begun. If it does not know this one, the event was cancelled before it
    // began, so it is removed here too.
    if (!response.Members.empty() && response.ErrorCode == int(game::Refusal::Unknown) &&
        std::erase_if(catalog, isSameEvent))
        changed();
    if (const json::object* leaderboard = SafeGetDict(response.Members, "UpdatedLeaderboard"))
        AddLoadedLeaderboard(*leaderboard, leaderboards);
    if (const json::object* teams = SafeGetDict(response.Members, "UpdatedTeamLeaderboard"))
        AddLoadedLeaderboard(*teams, teamLeaderboards);
    const auto leaderboard = leaderboards.find(event.UniqueId);
    const auto state = states.find(event.UniqueId);
    if (leaderboard == leaderboards.end() || !leaderboard->second->Me || state == states.end()) co_return;
    int& score = state->second.Scores[event.PrimaryScoreName];
    score = std::max(score, int(leaderboard->second->Me->Score)); // the player may have earned points on another device
}

bool EventManager::HasLeaderboard(const EventInstance& event) const {
    const auto found = leaderboards.find(event.UniqueId);
    return found != leaderboards.end() && found->second->LoadedOn >= event.StartsOn;
}

EventManager::LeaderboardPtr EventManager::FindTeamLeaderboard(std::int64_t eventId) const {
    const auto found = teamLeaderboards.find(eventId);
    return found == teamLeaderboards.end() ? nullptr : found->second;
}

std::optional<int> EventManager::GetKnownPlace(const EventInstance& event) const {
    const auto found = leaderboards.find(event.UniqueId);
    if (found == leaderboards.end() || !found->second->Me) return std::nullopt;
    return found->second->Me->Rank + 1;
}

void EventManager::RegisterIfRequired() {
    if (!std::exchange(hasRegistered, true)) ServiceLocator::Social->RequestQueue->Add({"Event", "GlobalRegister", {}});
}

StatsProps EventManager::GetEventProperties(const EventInstance& event) const {
    StatsProps properties{{StatsProp::id, event.UniqueId}, {StatsProp::event_template, event.TemplateName}};
    if (const std::string& kind = event.PrimaryScoreName.empty() && !event.Registration.empty()
                                      ? event.Registration.front().ActionType
                                      : event.PrimaryScoreName;
        !kind.empty())
        properties[StatsProp::event_type] = kind;
    const auto ranking = leaderboards.find(event.UniqueId);
    const auto me = ranking == leaderboards.end() ? std::nullopt : ranking->second->Me;
    if (me) properties[StatsProp::position] = me->Rank;
    properties[StatsProp::points] = me ? int(me->Score) : 0;
    return properties;
}

void EventManager::AddLoadedLeaderboard(const json::object& raw, LeaderboardsById& target) {
    const std::int64_t me = ServiceLocator::Social ? ServiceLocator::Social->Me().PlayerId : 0;
    if (auto leaderboard = EventLeaderboard::Parse(raw, me); leaderboard && raw.contains("EventId"))
        target[SafeGetLong(raw, "EventId")] = std::make_shared<EventLeaderboard>(std::move(*leaderboard));
}

} // namespace client
