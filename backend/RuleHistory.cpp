#include "backend/RuleHistory.h"

#include "backend/Api.h"

namespace backend {

namespace {

/// When the runs of an event or the seasons of the leagues begin, and how long they last.
struct Schedule {
    Int first, repeat, length;
    bool hasPauses;

    explicit Schedule(const json::object& rules)
        : first(NumberOf(rules, "FirstStart")), repeat(NumberOf(rules, "RepeatSeconds")),
          length(NumberOf(rules, "LengthSeconds")), hasPauses(!rules.contains("RecurSeconds")) {
        if (!hasPauses) {
            first = NumberOf(rules, "RecurBaseTime");
            repeat = length = NumberOf(rules, "RecurSeconds");
        }
        repeat = std::max(repeat, Int(1)); // without a schedule, a run lasts one second, so changes apply at once
        length = std::max(length, Int(1));
    }
    /// Returns the position in the schedule, counted from 0, of the first run to which these rules apply. The rules are
    /// valid from the time `since`.
    Int FirstCycleFrom(Int since) const {
        return std::max(Int(0), (since - first + (hasPauses ? repeat - 1 : 0)) / repeat);
    }
};

} // namespace

std::optional<Run> Recurring::LastRun(Int now) const {
    Int lastNumber = std::numeric_limits<Int>::max();
    for (const RuleVersion& version : ruleVersions | std::views::reverse) {
        if (version.rules && now >= version.validFrom) {
            const Schedule schedule(*version.rules);
            const Int number = version.firstRun + (now - schedule.first) / schedule.repeat -
                               schedule.FirstCycleFrom(version.validFrom);
            if (now >= schedule.first && number >= version.firstRun) return FindRun(std::min(number, lastNumber));
        }
        lastNumber = version.firstRun - 1;
    }
    return {};
}

std::optional<Run> Recurring::FindRun(Int number) const {
    const auto later = std::ranges::upper_bound(ruleVersions, number, {}, &RuleVersion::firstRun);
    if (later == ruleVersions.begin() || !std::prev(later)->rules) return {};
    const RuleVersion& version = *std::prev(later);
    const Schedule schedule(*version.rules);
    const Int cycle = schedule.FirstCycleFrom(version.validFrom) + number - version.firstRun,
              starts = schedule.first + cycle * schedule.repeat;
    return Run{number, cycle, std::max(starts, version.validFrom), starts + schedule.length, version.rules};
}

RuleHistory::RuleHistory(Database& data) {
    for (const auto& [kind, number, firstRun, validFrom, text] : data.All<std::string, Int, Int, Int, std::string>(
             "SELECT kind, number, first, since, rules FROM programme ORDER BY kind, number, first"))
        recurringByKind[kind][number].ruleVersions.push_back(
            {firstRun, validFrom,
             text.empty() ? nullptr : std::make_shared<const json::object>(ParseStoredJson(data, text).as_object())});
}

const std::map<Int, Recurring>& RuleHistory::All(const std::string& kind) const {
    static const std::map<Int, Recurring> none;
    const auto found = recurringByKind.find(kind);
    return found == recurringByKind.end() ? none : found->second;
}

const Recurring& RuleHistory::Find(const std::string& kind, Int number) const {
    static const Recurring none;
    const auto& ofKind = All(kind);
    const auto found = ofKind.find(number);
    return found == ofKind.end() ? none : found->second;
}

std::shared_ptr<const json::object> RuleHistory::At(const std::string& kind, Int time) const {
    const auto run = Find(kind).LastRun(time);
    return run && time < run->ends ? run->rules : nullptr;
}

void RuleHistory::Adopt(const Settings& settings, Database& data, Int now) {
    std::map<std::pair<std::string, Int>, const json::object*> newRules;
    for (const auto& [kind, recurring] : recurringByKind)
        for (const auto& [number, terms] : recurring) newRules[{kind, number}] = nullptr;
    for (const char* kind : {"Events", "LiveOps"})
        if (const json::value* list = settings.community.if_contains(kind); list && list->is_array())
            for (const json::value& rules : list->get_array())
                newRules[{kind, NumberOf(rules.as_object(), "Number")}] = &rules.as_object();
    for (const char* kind : {"League", "HelpRequests"})
        if (const json::value* rules = settings.community.if_contains(kind)) newRules[{kind, 0}] = &rules->as_object();
    if (!settings.rewarded.empty()) newRules[{"Rewarded", 0}] = &settings.rewarded;
    Database::Transaction transaction(data);
    for (const auto& [key, rules] : newRules) UpdateRules(key.first, key.second, rules, data, now);
    transaction.Commit();
}

void RuleHistory::UpdateRules(const std::string& kind, Int number, const json::object* rules, Database& data, Int now) {
    Recurring& recurring = recurringByKind[kind][number];
    auto& ruleVersions = recurring.ruleVersions;
    const json::object* currentRules = ruleVersions.empty() ? nullptr : ruleVersions.back().rules.get();
    if (currentRules == rules || (currentRules && rules && *currentRules == *rules)) return;
    const auto last = recurring.LastRun(now);
    const Int first = last ? last->number + 1 : 0, validFrom = last ? last->ends : 0;
    // The new rules apply from the next run on. Deletes earlier versions of the rules that no run has used yet.
    std::erase_if(ruleVersions, [&](const Recurring::RuleVersion& version) { return version.firstRun >= first; });
    ruleVersions.push_back({first, validFrom, rules ? std::make_shared<const json::object>(*rules) : nullptr});
    data.Run("DELETE FROM programme WHERE kind = ? AND number = ? AND first >= ?", kind, number, first);
    data.Run("INSERT INTO programme (kind, number, first, since, rules) VALUES (?, ?, ?, ?, ?)", kind, number, first,
             validFrom, rules ? json::serialize(*rules) : "");
}

} // namespace backend
