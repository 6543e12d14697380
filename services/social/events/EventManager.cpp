#include "services/social/events/EventManager.h"

#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"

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
std::vector<std::string> ActionsOf(const json::object& rules) {
    json::error_code broken;
    const json::value ruleset = json::parse(SafeGetString(rules, "Ruleset", "{}"), broken);
    if (broken || !ruleset.is_object()) return {};
    return SafeGetStringList(ruleset.get_object(), "Actions", {}, false).value_or(std::vector<std::string>());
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
        event.RegistrationActions = ActionsOf(*registration);
    if (const json::object* scoring = SafeGetDict(*rules, "Scoring"))
        event.PrimaryScoreName = SafeGetString(*scoring, "PrimaryScoreName");
    return event;
}

void EventManager::Init(const json::object& initAnswer) {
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
    forEach(SafeGetDict(*told, "MyEventState"), "ActiveEventState",
            [this](const json::object& entry) { registered.insert(SafeGetLong(entry, "EventId")); });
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

Task<bool> EventManager::Register(EventInstance event) {
    const ServiceAnswer answer = co_await Post(Naming(event), "EventRegister");
    if (answer.Successful) registered.insert(event.UniqueId);
    co_return answer.Successful;
}

Task<bool> EventManager::AddScore(EventInstance event, int points, std::string name) {
    if (!HasRegistered(event.UniqueId) && !co_await Register(event)) co_return false;
    json::object members = Naming(event);
    members["ScoreName"] = event.PrimaryScoreName;
    members["Amount"] = points;
    members["AdToken"] = name;
    const ServiceAnswer answer = co_await Post(std::move(members), "IncrementScore");
    co_return answer.Successful;
}

Task<std::shared_ptr<const EventLeaderboard>> EventManager::GetLeaderboardForEvent(EventInstance event) {
    const ServiceAnswer answer = co_await Post(Naming(event), "RefreshEventLeaderboard");
    if (answer.Successful)
        if (const json::object* board = SafeGetDict(answer.Members, "UpdatedLeaderboard")) AddLoadedLeaderboard(*board);
    const auto known = leaderboards.find(event.UniqueId);
    co_return known == leaderboards.end() ? nullptr : known->second;
}

StatsProps EventManager::GetEventProperties(const EventInstance& event) const {
    StatsProps properties{{StatsProp::id, event.UniqueId}, {StatsProp::event_template, event.TemplateName}};
    if (const std::string& kind = event.PrimaryScoreName.empty() && !event.RegistrationActions.empty()
                                      ? event.RegistrationActions.front()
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
