#include "backend/Programme.h"

#include "backend/Api.h"

namespace backend {

namespace {

/// When runs begin, and how long they take.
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
        repeat = std::max(repeat, Int(1)); // rules without runs may change at any second
        length = std::max(length, Int(1));
    }
    /// Returns the number of the first run under rules that apply from `since` on. It is a whole run, except for
    /// seasons: they have no pauses, so the first one may be shorter.
    Int TurnFrom(Int since) const { return std::max(Int(0), (since - first + (hasPauses ? repeat - 1 : 0)) / repeat); }
};

} // namespace

std::optional<Run> Recurring::LastRun(Int now) const {
    Int last = std::numeric_limits<Int>::max();
    for (const Terms& valid : terms | std::views::reverse) {
        if (valid.rules && now >= valid.since) {
            const Schedule schedule(*valid.rules);
            const Int number = valid.first + (now - schedule.first) / schedule.repeat - schedule.TurnFrom(valid.since);
            if (now >= schedule.first && number >= valid.first) return FindRun(std::min(number, last));
        }
        last = valid.first - 1;
    }
    return {};
}

std::optional<Run> Recurring::FindRun(Int number) const {
    const auto later = std::ranges::upper_bound(terms, number, {}, &Terms::first);
    if (later == terms.begin() || !std::prev(later)->rules) return {};
    const Terms& valid = *std::prev(later);
    const Schedule schedule(*valid.rules);
    const Int turn = schedule.TurnFrom(valid.since) + number - valid.first,
              starts = schedule.first + turn * schedule.repeat;
    return Run{number, turn, std::max(starts, valid.since), starts + schedule.length, valid.rules};
}

Programme::Programme(Database& data) {
    for (const auto& [kind, number, first, since, text] : data.All<std::string, Int, Int, Int, std::string>(
             "SELECT kind, number, first, since, rules FROM programme ORDER BY kind, number, first"))
        all[kind][number].terms.push_back(
            {first, since,
             text.empty() ? nullptr : std::make_shared<const json::object>(ParseStoredJson(data, text).as_object())});
}

const std::map<Int, Recurring>& Programme::All(const std::string& kind) const {
    static const std::map<Int, Recurring> none;
    const auto found = all.find(kind);
    return found == all.end() ? none : found->second;
}

const Recurring& Programme::Find(const std::string& kind, Int number) const {
    static const Recurring none;
    const auto& ofKind = All(kind);
    const auto found = ofKind.find(number);
    return found == ofKind.end() ? none : found->second;
}

std::shared_ptr<const json::object> Programme::At(const std::string& kind, Int time) const {
    const auto run = Find(kind).LastRun(time);
    return run && time < run->ends ? run->rules : nullptr;
}

void Programme::Adopt(const Settings& files, Database& data, Int now) {
    std::map<std::pair<std::string, Int>, const json::object*> inFiles;
    for (const auto& [kind, recurring] : all)
        for (const auto& [number, terms] : recurring) inFiles[{kind, number}] = nullptr;
    for (const char* kind : {"Events", "LiveOps"})
        if (const json::value* list = files.community.if_contains(kind); list && list->is_array())
            for (const json::value& rules : list->get_array())
                inFiles[{kind, NumberOf(rules.as_object(), "Number")}] = &rules.as_object();
    for (const char* kind : {"League", "HelpRequests"})
        if (const json::value* rules = files.community.if_contains(kind)) inFiles[{kind, 0}] = &rules->as_object();
    if (!files.rewarded.empty()) inFiles[{"Rewarded", 0}] = &files.rewarded;
    Database::Transaction change(data);
    for (const auto& [key, rules] : inFiles) Change(key.first, key.second, rules, data, now);
    change.Commit();
}

void Programme::Change(const std::string& kind, Int number, const json::object* rules, Database& data, Int now) {
    Recurring& recurring = all[kind][number];
    auto& terms = recurring.terms;
    const json::object* known = terms.empty() ? nullptr : terms.back().rules.get();
    if (known == rules || (known && rules && *known == *rules)) return;
    const auto last = recurring.LastRun(now);
    const Int first = last ? last->number + 1 : 0, since = last ? last->ends : 0;
    // Removes rules under which no run has begun.
    std::erase_if(terms, [&](const Recurring::Terms& none) { return none.first >= first; });
    terms.push_back({first, since, rules ? std::make_shared<const json::object>(*rules) : nullptr});
    data.Run("DELETE FROM programme WHERE kind = ? AND number = ? AND first >= ?", kind, number, first);
    data.Run("INSERT INTO programme (kind, number, first, since, rules) VALUES (?, ?, ?, ?, ?)", kind, number, first,
             since, rules ? json::serialize(*rules) : "");
}

} // namespace backend
