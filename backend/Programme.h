#pragma once

#include "backend/Database.h"

#include <boost/json.hpp>

#include <memory>

namespace backend {

namespace json = boost::json;
struct Settings;

/// One time that an event, a campaign or a season comes round.
struct Run {
    Id number = 0; ///< counted on whatever the owner changes, so that no points get into another run
    Id turn = 0;   ///< counted from the first start that its rules name
    Id starts = 0, ends = 0;
    std::shared_ptr<const json::object> rules;
};

/// What the owner offers again and again. He may change it at any time: a run that has begun goes on as it was promised
/// to everybody who has seen it, and the next one follows what his files say now.
class Recurring {
public:
    /// What holds for the runs from that number on, which begin then or later.
    struct Terms {
        Id first = 0, since = 0;
        std::shared_ptr<const json::object> rules; ///< none where it is offered no more
    };

    /// The last one that has begun by then, though it may be over.
    std::optional<Run> LastRun(Id now) const;
    /// One that has been or will be.
    std::optional<Run> FindRun(Id number) const;
    const std::vector<Terms>& AllTerms() const { return terms; }

private:
    friend class Programme;
    std::vector<Terms> terms; ///< the oldest first
};

/// All that recurs, as the owner's files have said it over the years.
class Programme {
public:
    explicit Programme(Database& data);

    /// By its number; "Events", "LiveOps" for campaigns, the others have one, 0: "League", "HelpRequests", and
    /// "Rewarded" for partners' offers.
    const std::map<Id, Recurring>& All(const std::string& kind) const;
    const Recurring& Find(const std::string& kind, Id number = 0) const;
    /// What was said at that time of something that has no runs; null for nothing.
    std::shared_ptr<const json::object> At(const std::string& kind, Id time) const;
    /// From now on they say this.
    void Follow(const Settings& files, Database& data, Id now);

private:
    void Change(const std::string& kind, Id number, const json::object* rules, Database& data, Id now);

    std::map<std::string, std::map<Id, Recurring>> all;
};

} // namespace backend
