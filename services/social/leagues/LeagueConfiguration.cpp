#include "services/social/leagues/LeagueConfiguration.h"

#include "platform/core/Dates.h"
#include "platform/core/Log.h"

namespace client {

namespace {

std::nullopt_t Fail(const char* why, const char* what = "configuration") {
    logger.Error("Failed to parse league {}, {}", what, why);
    return std::nullopt;
}

std::optional<LeagueScoringAction> ParseAction(const json::object& raw) {
    LeagueScoringAction action{.ScoringName = SafeGetString(raw, "ScoringName"),
                               .ScoringAmount = SafeGetInt(raw, "ScoringAmount"),
                               .IconName = SafeGetString(raw, "IconName"),
                               .HideInActionList = SafeGetBool(raw, "HideInActionList")};
    if (action.ScoringName.empty()) return Fail("no name present", "scoring action");
    if (action.ScoringAmount < 1) return Fail("no score was set", "scoring action");
    return action;
}

/// Error texts for an invalid list.
struct ListFaults {
    const char *empty, *noObject, *unreadable;
};
/// Parses all entries of a list. Returns none if the list is empty or an entry is invalid.
template <class T> std::optional<std::vector<T>>
ReadAll(const json::array* raw, std::optional<T> (*parse)(const json::object&), const ListFaults& faults) {
    if (!raw || raw->empty()) return Fail(faults.empty);
    std::vector<T> entries;
    for (const json::value& entry : *raw) {
        if (!entry.is_object()) return Fail(faults.noObject);
        auto parsed = parse(entry.get_object());
        if (!parsed) return Fail(faults.unreadable);
        entries.push_back(std::move(*parsed));
    }
    return entries;
}

} // namespace

int LeagueConfiguration::SeasonAt(platform::Time time) const {
    return int((std::int64_t(platform::ToUnixTime(time)) - RecurBaseTime) / RecurSeconds) + 1;
}

platform::Time LeagueConfiguration::EndOf(int season) const {
    return platform::FromUnixTime(RecurBaseTime + RecurSeconds * season);
}

const LeagueTier* LeagueConfiguration::FindTier(std::string_view id) const {
    const auto found = std::ranges::find(Tiers, id, &LeagueTier::Id);
    return found == Tiers.end() ? nullptr : &*found;
}

int LeagueConfiguration::IndexOf(std::string_view tier) const {
    const LeagueTier* found = FindTier(tier);
    return found ? int(found - Tiers.data()) : 0;
}

int LeagueConfiguration::PointsFor(std::string_view action) const {
    int points = 0;
    // No break: if an action is listed twice, the last entry applies.
    for (const auto& scoringAction : ScoringActions)
        if (scoringAction.ScoringName == action) points = scoringAction.ScoringAmount;
    return points;
}

std::optional<LeagueConfiguration> LeagueConfiguration::Parse(const json::object& raw) {
    LeagueConfiguration rules{.RecurSeconds = SafeGetLong(raw, "RecurSeconds"),
                              .RecurBaseTime = SafeGetLong(raw, "RecurBaseTime")};
    if (rules.RecurSeconds < 1) return Fail("no recur seconds");
    if (rules.RecurBaseTime < 1) return Fail("no recur base");
    auto tiers = ReadAll(SafeGetList(raw, "Tiers"), &LeagueTier::Parse,
                         {"empty or no tiers", "non dictionary tier", "league tier failed to parse"});
    if (!tiers) return std::nullopt;
    auto actions =
        ReadAll(SafeGetList(raw, "Actions"), &ParseAction,
                {"empty or no actions", "scoring action wasn't a dictionary", "scoring action couldn't be parsed"});
    if (!actions) return std::nullopt;
    rules.Tiers = std::move(*tiers);
    rules.ScoringActions = std::move(*actions);
    return rules;
}

} // namespace client
