#include "services/social/events/EventInstance.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "state/RequirementsJson.h"
#include "ui/Loc.h"

namespace client {

namespace {

/// Actions of players that events can count. The rules from the service contain an action's name or its index in this
/// list.
constexpr auto actionTypes = std::to_array<std::string_view>({
    "Auto",
    "PlayWord",
    "CompleteLevel",
    "PlayBonusWord",
    "TeamEventBest",
    "TeamEventTotal",
    "EventStarsWon",
    "PerfectTurn",
    "BonusTiles",
    "BigScore",
    "EventPointsEarned",
    "JourneyCompleted",
    "SeasonalPointsEarned",
    "WordlyPointsEarned",
    "SurvivorPointsEarned",
    "WackyModePointsEarned",
    "DuelJourneyDraft",
});

std::string_view FindActionType(const std::string& name) {
    if (const auto found = std::ranges::find(actionTypes, name); found != actionTypes.end()) return *found;
    const auto number = ParseNumber<std::int32_t>(name);
    return number && *number >= 0 && *number < std::ssize(actionTypes) ? actionTypes[std::size_t(*number)]
                                                                       : std::string_view();
}

/// Reads the conditions of an event or action. Returns none if one of them is unknown. Ignoring it would open the event
/// to everybody, or count every action.
std::optional<game::RequirementList> ParseRequirementsOf(const json::object& rules) {
    const json::array* raw = SafeGetList(rules, "Requirements");
    if (!raw) return game::RequirementList();
    auto requirements = game::ParseRequirements(*raw, GameState::Player.get());
    const bool areAllKnown =
        std::size_t(requirements.size()) == raw->size() &&
        std::ranges::none_of(requirements, [](const game::Requirement& requirement) {
            return requirement.check_subject().starts_with("e_") && requirement.check_subject_id() == 0;
        });
    return areAllKnown ? std::optional(std::move(requirements)) : std::nullopt;
}

/// Parses the rules of an event, which are sent as a separate JSON text. Returns the error, or an empty text if the
/// rules are valid.
std::string ReadRules(const std::string& text, std::vector<EventAction>& actions, game::RequirementList& requirements) {
    const auto rules = ParseJsonObject(text);
    if (!rules) return "invalid rules";
    const auto add = [&](const std::string& name,
                         std::optional<game::RequirementList> actionRequirements) -> std::string {
        const std::string_view type = FindActionType(name);
        if (type.empty()) return "unknown action " + name;
        if (!actionRequirements) return name + " has a condition that the game does not know";
        actions.push_back({std::string(type), std::move(*actionRequirements)});
        return "";
    };
    std::string fault;
    const json::array *actionNames = SafeGetList(*rules, "Actions"),
                      *actionObjects = SafeGetList(*rules, "EventActions");
    for (const json::value& action : actionNames ? *actionNames : json::array())
        if (fault.empty())
            fault = action.is_string() ? add(std::string(action.get_string()), game::RequirementList())
                                       : "an action without a name";
    for (const json::value& action : actionObjects ? *actionObjects : json::array())
        if (fault.empty() && action.is_object())
            fault = add(SafeGetString(action.get_object(), "ActionType"), ParseRequirementsOf(action.get_object()));
    auto conditions = ParseRequirementsOf(*rules);
    if (!conditions && fault.empty()) fault = "unknown requirement";
    if (conditions) requirements = std::move(*conditions);
    return fault;
}

/// Returns the event type that `part` names. `part` is a section of the event's rules: {"Type": "WordlyGlobalDaily"}.
/// Returns `fallback` if it names no type that the game knows.
EventType TypeIn(const json::object& part, EventType fallback) {
    const auto row = std::ranges::find(eventTypes, SafeGetString(part, "Type"), &EventTypeRules::Name);
    return row == eventTypes.end() ? fallback : row->Type;
}

} // namespace

bool EventInstance::HasStarted() const { return StartsOn <= GameTime::Now(); }
bool EventInstance::HasEnded() const { return EndsOn <= GameTime::Now(); }
bool EventInstance::HasRecentlyEnded() const { return HasEnded() && GameTime::Now() - EndsOn < std::chrono::hours(12); }

std::optional<EventInstance> EventInstance::Parse(const json::object& members) {
    EventInstance event;
    const std::string fault = event.Read(members);
    if (fault.empty()) return event;
    logger.Error("Left out event {} {}: {}", event.UniqueId, event.TemplateName, fault);
    return std::nullopt;
}

std::string EventInstance::Read(const json::object& members) {
    UniqueId = SafeGetLong(members, "UniqueId");
    StartsOn = platform::FromUnixTime(SafeGetLong(members, "StartsOn"));
    EndsOn = platform::FromUnixTime(SafeGetLong(members, "EndsOn"));
    TemplateName = SafeGetString(members, "TemplateName");
    const json::object* rules = SafeGetDict(members, "Configuration");
    if (UniqueId < 1 || TemplateName.empty() || !rules) return "the ID, template or rules are missing";
    if (StartsOn >= EndsOn) return "the event ends before it starts";
    Configuration = *rules;

    const auto part = [&](const char* name) { return SafeGetDict(*rules, name); };
    const json::object *registration = part("Registration"), *scope = part("Scope"), *scoring = part("Scoring"),
                       *presentation = part("Presentation"), *rewards = part("RewardStructure");
    if (!registration || !scope || !scoring || !presentation || !rewards) return "a section of the rules is missing";
    game::RequirementList unused;
    std::string fault = ReadRules(SafeGetString(*registration, "Ruleset"), Registration, Requirements);
    if (fault.empty()) fault = ReadType(*scope);
    PrimaryScoreName = SafeGetString(*scoring, "PrimaryScoreName");
    if (const std::string ruleset = SafeGetString(*scoring, "Ruleset"); fault.empty() && !ruleset.empty()) {
        fault = ReadRules(ruleset, Scoring, unused);
        if (fault.empty() && Scoring.empty()) fault = "no action scores points";
    }
    if (fault.empty()) fault = ReadPresentation(*presentation);
    const json::array* tiers = SafeGetList(*rewards, "Tiers");
    for (const json::value& raw : tiers ? *tiers : json::array()) {
        if (!fault.empty()) break;
        auto tier = raw.is_object() ? EventRewardTier::Parse(int(PrizeTiers.size()), raw.get_object()) : std::nullopt;
        if (!tier) return "unknown reward";
        PrizeTiers.push_back(std::move(*tier));
    }
    return fault;
}

std::string EventInstance::ReadType(const json::object& scope) {
    Type = EventType::League;
    if (const json::object* solo = SafeGetDict(scope, "Solo"))
        Type = SafeGetString(*solo, "Ruleset") == "DuelsJourneyDraft" ? EventType::Draft : EventType::Solo;
    if (const json::object* league = SafeGetDict(scope, "League")) Type = TypeIn(*league, Type);
    if (const json::object* global = SafeGetDict(scope, "Global")) Type = TypeIn(*global, EventType::Global);
    if (SafeGetDict(scope, "Journey")) Type = EventType::Journey;
    if (SafeGetDict(scope, "RewardPass")) Type = EventType::RewardPass;
    if (Type == EventType::None) return "unknown event type";
    if (Type == EventType::WackyMode &&
        !ParseJsonObject(SafeGetString(scope, "MetaData", SafeGetString(scope, "Metadata"))))
        return "the event has no modes";
    return "";
}

/// Reads the names of texts and layouts. Returns an error if the game does not contain one of them.
std::string EventInstance::ReadPresentation(const json::object& presentation) {
    auto& parsed = Presentation;
    std::string fault;
    const auto text = [&](const char* member) {
        std::string key = SafeGetString(presentation, member);
        if (!key.empty() && !Loc::HasKey(game::Events, key)) fault = "missing text " + key;
        return key;
    };
    const auto asset = [&](const char* member) {
        std::string path = SafeGetString(presentation, member);
        if (!path.empty() && !platform::Assets::Get().Find(path, {".xml", ".svg"})) fault = "missing picture " + path;
        return path;
    };
    parsed.FullNameKey = text("FullNameKey");
    parsed.ShortNameKey = text("ShortNameKey");
    parsed.ShortRulesKey = text("RulesShortKey");
    parsed.SplashPrefab = asset("SplashPrefab");
    parsed.HudIconPrefab = asset("HudIconPrefab");
    parsed.ScoreIconPrefab = asset("ScoreIconPrefab");
    if (parsed.ScoreIconPrefab.empty()) parsed.ScoreIconPrefab = "Art/Icons/Star";
    parsed.TutorialPrefab = asset("TutorialPrefab");
    parsed.DialogPrefab = asset("DialogPrefab");
    parsed.UseLeaderboardHybrid = SafeGetBool(presentation, "UseLeaderboardHybrid");
    return fault;
}

} // namespace client
