#pragma once

#include "backend/Database.h"

#include <boost/json.hpp>

#include <memory>

namespace backend {

namespace json = boost::json;
struct Settings;

/// One run of an event, a campaign or a season.
struct Run {
    /// The number of the run, counted from 0. Players' points are stored under this number, so it keeps counting when
    /// the rules change.
    Int number = 0;
    /// Position of the run in the schedule that `rules` defines, counted from 0.
    Int cycle = 0;
    Int starts = 0, ends = 0;
    std::shared_ptr<const json::object> rules;
};

/// All versions of the rules for an event, a season or another feature, and the runs that follow from them. Changed
/// rules apply from the next run on.
class Recurring {
public:
    /// The rules for all runs from number `firstRun` on. These runs begin at `validFrom` or later.
    struct RuleVersion {
        Int firstRun = 0, validFrom = 0;
        std::shared_ptr<const json::object> rules; ///< null if the event or campaign is no longer offered
    };

    /// The latest run that has begun by `now`, even if it is over.
    std::optional<Run> LastRun(Int now) const;
    /// Finds a past, current or future run.
    std::optional<Run> FindRun(Int number) const;
    const std::vector<RuleVersion>& RuleVersions() const { return ruleVersions; }

private:
    friend class RuleHistory;
    std::vector<RuleVersion> ruleVersions; ///< the oldest first
};

/// All versions of the rules for events, campaigns, league seasons, help requests and partners' offers.
class RuleHistory {
public:
    explicit RuleHistory(Database& data);

    /// Returns all entries of a kind, such as "Events", keyed by their number. The kinds "League", "HelpRequests" and
    /// "Rewarded" have a single entry with the number 0.
    const std::map<Int, Recurring>& All(const std::string& kind) const;
    const Recurring& Find(const std::string& kind, Int number = 0) const;
    /// Returns the rules that applied at this time; null if there were none. Only for the kinds "HelpRequests" and
    /// "Rewarded".
    std::shared_ptr<const json::object> At(const std::string& kind, Int time) const;
    /// Compares the rules in `settings` with the stored ones, and stores those that have changed. Changed rules apply
    /// from the next run on.
    void Adopt(const Settings& settings, Database& data, Int now);

private:
    void UpdateRules(const std::string& kind, Int number, const json::object* rules, Database& data, Int now);

    std::map<std::string, std::map<Int, Recurring>> recurringByKind;
};

} // namespace backend
