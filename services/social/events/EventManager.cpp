#include "services/social/events/EventManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"
#include "state/RequirementsJson.h"

namespace client {

using platform::Task;

namespace {

const platform::Log logger("client.EventManager");

/// A kind of event is an object with an optional type of its own: {"Global": {"Type": "WordlyGlobalDaily"}}.
std::string ScopeOf(const json::object& scope) {
    std::string kind = "League";
    for (const char* name : {"Solo", "League", "Global", "Journey", "RewardPass"})
        if (const json::object* found = SafeGetDict(scope, name)) kind = SafeGetString(*found, "Type", name);
    return kind;
}

/// Rules travel as a text of their own.
json::object RulesOf(const json::object& members) {
    json::error_code broken;
    json::value ruleset = json::parse(SafeGetString(members, "Ruleset", "{}"), broken);
    return !broken && ruleset.is_object() ? std::move(ruleset.get_object()) : json::object();
}

game::RequirementList RequirementsIn(const json::object& rules) {
    const json::array* raw = SafeGetList(rules, "Requirements");
    return raw ? game::ParseRequirements(*raw, GameState::Player.get()) : game::RequirementList();
}

std::vector<EventAction> ActionsIn(const json::object& rules) {
    std::vector<EventAction> actions;
    for (std::string& name : SafeGetStringList(rules, "Actions", {}, false).value_or(std::vector<std::string>()))
        actions.push_back({std::move(name), {}});
    if (const json::array* more = SafeGetList(rules, "EventActions"))
        for (const json::value& action : *more)
            if (action.is_object())
                actions.push_back(
                    {SafeGetString(action.get_object(), "ActionType"), RequirementsIn(action.get_object())});
    return actions;
}

void ReadRegistration(const json::object& rules, EventInstance& event) {
    event.Registration = ActionsIn(rules);
    event.Requirements = RequirementsIn(rules);
}

/// What the service has not heard yet.
const std::deque<Letter>& Letters() {
    static const std::deque<Letter> none;
    const auto& social = ServiceLocator::Social;
    return social && social->Letters ? social->Letters->Waiting() : none;
}
bool IsAbout(const Letter& letter, std::int64_t eventId) {
    return letter.Action == "Event" && SafeGetLong(letter.Members, "EventId") == eventId;
}

json::object Naming(const EventInstance& event) { return {{"EventId", event.UniqueId}}; }

Task<ServiceAnswer> Post(json::object members, const char* subAction) {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (!social || social->IsOffline()) co_return ServiceAnswer();
    co_return co_await social->PostCommand("Event", std::move(members), "EventAction", subAction);
}

} // namespace

std::optional<EventInstance> EventInstance::Parse(const json::object& members) {
    const json::object* rules = SafeGetDict(members, "Configuration");
    EventInstance event{.UniqueId = SafeGetLong(members, "UniqueId"),
                        .StartsOn = platform::FromUnixTime(SafeGetLong(members, "StartsOn")),
                        .EndsOn = platform::FromUnixTime(SafeGetLong(members, "EndsOn")),
                        .TemplateName = SafeGetString(members, "TemplateName")};
    if (event.UniqueId <= 0 || !rules) return std::nullopt;
    event.Configuration = *rules;
    if (const json::object* scope = SafeGetDict(*rules, "Scope")) event.Scope = ScopeOf(*scope);
    if (const json::object* registration = SafeGetDict(*rules, "Registration"))
        ReadRegistration(RulesOf(*registration), event);
    if (const json::object* scoring = SafeGetDict(*rules, "Scoring")) {
        event.PrimaryScoreName = SafeGetString(*scoring, "PrimaryScoreName");
        event.Scoring = ActionsIn(RulesOf(*scoring));
    }
    return event;
}

std::vector<EventRewardTier> EventInstance::PrizeTiers() const {
    std::vector<EventRewardTier> tiers;
    const json::object* rewards = SafeGetDict(Configuration, "RewardStructure");
    const json::array* raw = rewards ? SafeGetList(*rewards, "Tiers") : nullptr;
    for (const json::value& entry : raw ? *raw : json::array())
        if (entry.is_object())
            if (auto tier = EventRewardTier::Parse(int(tiers.size()), entry.get_object()))
                tiers.push_back(std::move(*tier));
    return tiers;
}

void EventManager::Init(const json::object& initAnswer) {
    if (const auto& social = ServiceLocator::Social; social && social->Letters)
        social->Letters->answered.Add(*this, &EventManager::OnAnswered);
    const json::object* told = SafeGetDict(initAnswer, "EventInit");
    if (!told) return;
    const auto forEach = [](const json::object* parent, const char* name, auto call) {
        const json::array* list = parent ? SafeGetList(*parent, name) : nullptr;
        for (const json::value& entry : list ? *list : json::array())
            if (entry.is_object()) call(entry.get_object());
    };
    forEach(SafeGetDict(*told, "Catalog"), "ActiveEvents", [this](const json::object& entry) {
        if (auto event = EventInstance::Parse(entry))
            catalog.push_back(std::move(*event));
        else
            logger.Error("Skipped an event that cannot be read");
    });
    if (const json::object* participant = SafeGetDict(*told, "MyEventState")) ReadStates(*participant);
    forEach(told, "Leaderboards", [this](const json::object& entry) { AddLoadedLeaderboard(entry); });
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
    return states.contains(eventId) ||
           std::ranges::any_of(Letters(), [&](const Letter& letter) { return IsAbout(letter, eventId); });
}

void EventManager::Earn(const EventInstance& event, int points, std::string name) {
    const auto& outbox = ServiceLocator::Social->Letters;
    if (!HasRegistered(event.UniqueId)) outbox->Add({"Event", "EventRegister", Naming(event)});
    if (points < 1) return;
    json::object members = Naming(event);
    members["ScoreName"] = event.PrimaryScoreName;
    outbox->Add({"Event", "IncrementScore", std::move(members), points, std::move(name)});
}

void EventManager::OnAnswered(const Letter& letter, const ServiceAnswer& answer) {
    if (const json::object* now = SafeGetDict(answer.Members, "UpdatedState"))
        ReadStates(*now);
    else if (letter.Action == "Event" && answer.Successful)
        states[SafeGetLong(letter.Members, "EventId")].Scores[SafeGetString(letter.Members, "ScoreName")] +=
            int(letter.Amount);
}

void EventManager::ReadStates(const json::object& participant) {
    const json::array* told = SafeGetList(participant, "ActiveEventState");
    for (const json::value& entry : told ? *told : json::array()) {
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
        if (const auto told = state->Scores.find(event.PrimaryScoreName); told != state->Scores.end())
            score = told->second;
    for (const Letter& letter : Letters())
        if (IsAbout(letter, event.UniqueId)) score += letter.Amount;
    return int(score);
}

Task<std::optional<EventManager::Claim>> EventManager::ClaimPlace(EventInstance event) {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Letters || !co_await social->Letters->Deliver())
        co_return std::nullopt; // his last points count
    const ServiceAnswer answer = co_await Post(Naming(event), "ClaimRewards");
    if (!answer.Successful) co_return std::nullopt;
    Claim claim{.Rank = SafeGetInt(answer.Members, "Rank")};
    if (const json::object* tier = SafeGetDict(answer.Members, "PrizeTier")) {
        claim.Prize = EventRewardTier::Parse(-1, *tier);
        if (!claim.Prize) co_return std::nullopt; // a newer game may know it
    }
    co_return claim;
}

Task<std::shared_ptr<const EventLeaderboard>> EventManager::GetLeaderboardForEvent(EventInstance event) {
    if (const auto& social = ServiceLocator::Social; social && social->Letters) co_await social->Letters->Deliver();
    const ServiceAnswer answer = co_await Post(Naming(event), "RefreshEventLeaderboard");
    if (answer.Successful)
        if (const json::object* board = SafeGetDict(answer.Members, "UpdatedLeaderboard")) AddLoadedLeaderboard(*board);
    const auto known = leaderboards.find(event.UniqueId);
    co_return known == leaderboards.end() ? nullptr : known->second;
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
    properties[StatsProp::points] = me ? me->Score : 0;
    return properties;
}

void EventManager::AddLoadedLeaderboard(const json::object& raw) {
    const std::int64_t me = ServiceLocator::Social ? ServiceLocator::Social->Me().PlayerId : 0;
    if (auto board = EventLeaderboard::Parse(raw, me))
        leaderboards[SafeGetLong(raw, "EventId")] = std::make_shared<EventLeaderboard>(std::move(*board));
}

} // namespace client
