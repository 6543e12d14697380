// Recurring events that all players share.
#include "backend/Events.h"

#include "backend/Bots.h"
#include "backend/BotScores.h"
#include "backend/Teams.h"

namespace backend {

namespace {

/// Each run of an event has the id `event * idsPerEvent + run`.
constexpr Int idsPerEvent = 100'000;
constexpr Int maxPoints = 100'000, shownAfterEnd = day / 2;
/// Clients load the list of runs only when the game starts. So the list already contains runs that begin within this
/// time.
constexpr Int shownBeforeStart = 7 * day;
/// An event is sent to its participants for this long after its end, and longer while they have unclaimed prizes.
constexpr Int shownToParticipants = 14 * day;
constexpr Int lateRegistrationPeriod = 3 * day;
constexpr std::size_t minLeaderboardSize = 30;

struct Event {
    Id id = 0;
    Int cycle = 0, starts = 0, ends = 0;
    std::shared_ptr<const json::object> rules;

    Event(Id event, const Run& run)
        : id(event * idsPerEvent + run.number), cycle(run.cycle), starts(run.starts), ends(run.ends), rules(run.rules) {
    }

    /// Returns the run's configuration. If the event has several, its runs use them in turn.
    const json::object& Configuration() const {
        const json::value* configurations = rules->if_contains("TakeTurns");
        if (!configurations) return rules->at("Configuration").as_object();
        return configurations->as_array()[std::size_t(cycle) % configurations->as_array().size()].as_object();
    }
    Int CountPrizes() const {
        const json::value* prizes = Configuration().at("RewardStructure").as_object().if_contains("Tiers");
        return prizes ? Int(prizes->as_array().size()) : 0;
    }
    std::string PrimaryScore() const { return TextOf(Configuration().at("Scoring").as_object(), "PrimaryScoreName"); }
};

std::optional<Event> FindEvent(const ServiceContext& context, Id id) {
    const auto run = context.ruleHistory.Find("Events", id / idsPerEvent).FindRun(id % idsPerEvent);
    return run ? std::optional(Event(id / idsPerEvent, *run)) : std::nullopt;
}

/// Returns the runs that are shown to players: current and upcoming ones, and those that ended recently. `kind` is
/// "Events", or "LiveOps" for campaigns.
std::vector<Event> CurrentRuns(const ServiceContext& context, const std::string& kind) {
    std::vector<Event> events;
    const Int now = context.Now();
    for (const auto& [event, recurring] : context.ruleHistory.All(kind)) {
        const auto last = recurring.LastRun(now);
        const Int next = last ? last->number + 1 : 0;
        for (Int number = std::max(Int(0), next - 2); const auto run = recurring.FindRun(number); ++number) {
            if (number > next && run->starts > now + shownBeforeStart) break;
            const Int shownAfterwards = std::max(shownAfterEnd, NumberOf(*run->rules, "ShownAfterwardsSeconds"));
            if (run->ends + shownAfterwards > now) events.emplace_back(event, *run);
        }
    }
    return events;
}

/// Returns the current events, and past events in which the player took part. A past event is included for two weeks
/// after its end, or longer if the player has not claimed all of its prizes.
std::vector<Event> ShownEvents(const Call& call) {
    std::vector<Event> events = CurrentRuns(call.context, "Events");
    for (const auto& [id, claimed] :
         call.Data().All<Id, Int>("SELECT event, threshold FROM event_entry WHERE player = ?", call.caller.player)) {
        const auto event = FindEvent(call.context, id);
        const bool isStillShown =
            event && (claimed < event->CountPrizes() || event->ends + shownToParticipants > call.Now());
        if (isStillShown && std::ranges::find(events, id, &Event::id) == events.end()) events.push_back(*event);
    }
    return events;
}

json::object DescribeEvent(const Event& event) {
    return {{"UniqueId", event.id},
            {"StartsOn", event.starts},
            {"EndsOn", event.ends},
            {"TemplateName", TextOf(*event.rules, "TemplateName")},
            {"Configuration", event.Configuration()}};
}

Standings StandingsOf(const Call& call, Id event, std::string_view score) {
    return {call.Data(), fmt::format("event {} {}", event, score)};
}

std::vector<Standings::Entry> RankParticipants(const Call& call, const Event& event, Int count = 1000) {
    const Contest contest{fmt::format("event {}", event.id), event.starts, event.ends,
                          NumberOf(*event.rules, "TypicalScore"), NumberOf(*event.rules, "PointsOfGame")};
    return RankWithBots(contest, StandingsOf(call, event.id, event.PrimaryScore()).List(0, count), minLeaderboardSize,
                        call.Now());
}

/// Returns the top of the leaderboard. If the caller is further down, adds the caller's position and score.
json::object DescribeLeaderboard(const Call& call, const Event& event, Int count = 1000) {
    json::array scores;
    const auto ranks = RankParticipants(call, event, count);
    for (const auto& [player, score] : ranks) scores.push_back({{"PlayerId", player}, {"Score", score}});
    json::object leaderboard{{"EventId", event.id}, {"Scores", std::move(scores)}};
    if (std::ranges::find(ranks, call.caller.player, &Standings::Entry::player) != ranks.end()) return leaderboard;
    const Standings standings = StandingsOf(call, event.id, event.PrimaryScore());
    if (const Int position = standings.PositionOf(call.caller.player); position >= 0)
        leaderboard.insert({{"MyPosition", position}, {"MyScore", standings.ScoreOf(call.caller.player)}});
    return leaderboard;
}

/// Ranks teams by the total points of their members, including bots. Returns none if the event has no team leaderboard.
std::optional<json::object> DescribeTeamLeaderboard(const Call& call, const Event& event) {
    const json::value* rules = event.Configuration().if_contains("TeamConfig");
    if (!rules || !FlagOf(rules->as_object(), "HasInterTeamLeaderboard")) return {};
    std::map<Id, Int> points;
    for (const auto& [team, score] :
         call.Data().All<Id, Int>("SELECT m.team, SUM(s.score) FROM score s JOIN team_member m ON m.player = s.player "
                                  "WHERE s.board = ? GROUP BY m.team",
                                  fmt::format("event {} {}", event.id, event.PrimaryScore())))
        points[team] = score;
    for (const auto& [player, score] : RankParticipants(call, event))
        if (const Id team = IsBot(player) ? TeamOf(call.Data(), player) : 0) points[team] += score;
    std::vector<std::pair<Int, Id>> ranks;
    for (const auto& [team, score] : points) ranks.emplace_back(-score, team);
    std::ranges::sort(ranks);
    json::array scores;
    for (const auto& [score, team] : ranks | std::views::take(100))
        scores.push_back({{"PlayerId", team}, {"Score", -score}});
    return json::object{{"EventId", event.id}, {"Scores", std::move(scores)}};
}

/// Describes the caller's scores and claimed prizes in the events that ShownEvents returns.
json::object DescribeParticipation(const Call& call) {
    const Id player = call.caller.player;
    json::array states;
    for (const Event& shown : ShownEvents(call)) {
        const auto entry = call.Data().Find<Id, Int, Int>(
            "SELECT event, registered, threshold FROM event_entry WHERE player = ? AND event = ?", player, shown.id);
        if (!entry) continue;
        const auto& [event, registered, threshold] = *entry;
        json::object scores;
        const std::string boardPrefix = fmt::format("event {} ", event);
        for (const auto& [board, score] : call.Data().All<std::string, Int>(
                 "SELECT board, score FROM score WHERE player = ?1 AND board >= ?2 AND board < ?2 || char(1114111)",
                 player, boardPrefix))
            scores[board.substr(boardPrefix.size())] = score;
        states.push_back({{"EventId", event},
                          {"RegisteredOn", registered},
                          {"Matches", json::array()},
                          {"HighestThresholdClaimed", threshold},
                          {"Scores", std::move(scores)}});
    }
    const auto isRegistered = call.Data().Find<bool>("SELECT joins_events FROM player WHERE id = ?", player);
    return {{"Registered", *isRegistered},
            {"ParticipantId", player},
            {"PlayerId", player},
            {"ActiveEventState", std::move(states)}};
}

ChangeResult RegisterForAll(const Call& call) {
    return call.Data().Run("UPDATE player SET joins_events = 1 WHERE id = ?", call.caller.player);
}

ChangeResult RegisterForEvent(const Call& call) {
    const auto event = FindEvent(call.context, call.Number("EventId"));
    if (!event || event->starts > call.Now() + shownBeforeStart || event->ends + lateRegistrationPeriod <= call.Now())
        return Refuse(Refusal::Unknown);
    call.Data().Run("INSERT OR IGNORE INTO event_entry (player, event, registered) VALUES (?, ?, ?)",
                    call.caller.player, event->id, call.Now());
    StandingsOf(call, event->id, event->PrimaryScore()).Add(call.caller.player, 0, call.Now());
    return event->id;
}

/// Adds points to the player's score in an event. Points that were earned offline may arrive after the event's end.
/// They count until the player's final rank is set.
ChangeResult AddScore(const Call& call) {
    const auto event = FindEvent(call.context, call.Number("EventId"));
    const Int amount = call.Number("Amount");
    if (!event || event->starts > call.Now() || amount <= 0 || amount > maxPoints) return Refuse(Refusal::Unknown);
    const auto rank = call.Data().Find<Int>("SELECT final_rank FROM event_entry WHERE player = ? AND event = ?",
                                            call.caller.player, event->id);
    if (!rank || (*rank >= 0 && event->ends <= call.Now())) return Refuse(Refusal::Unknown);
    if (*rank >= 0) // the final rank was set before the event's end, because the clock was wrong
        call.Data().Run("UPDATE event_entry SET final_rank = -1 WHERE player = ? AND event = ?", call.caller.player,
                        event->id);
    if (RecordOnce(call, call.Text("AdToken"), settledKeepTime))
        StandingsOf(call, event->id, event->PrimaryScore()).Add(call.caller.player, amount, call.Now());
    return event->id;
}

ChangeResult ClaimThreshold(const Call& call) {
    const int changed =
        call.Data().Run("UPDATE event_entry SET threshold = MAX(threshold, ?) WHERE player = ? AND event = ?",
                        call.Number("ThresholdClaimed"), call.caller.player, call.Number("EventId"));
    if (!changed) return Refuse(Refusal::Unknown);
    return 0;
}

/// Saves the player's final rank when the prize is claimed for the first time. Later claims do not change the rank.
ChangeResult ClaimPrize(const Call& call) {
    const auto event = FindEvent(call.context, call.Number("EventId"));
    if (!event || event->ends > call.Now()) return Refuse(Refusal::Unknown);
    const auto finalRank = call.Data().Find<Int>("SELECT final_rank FROM event_entry WHERE player = ? AND event = ?",
                                                 call.caller.player, event->id);
    if (!finalRank) return Refuse(Refusal::Unknown);
    if (*finalRank >= 0) return event->id;
    const auto ranks = RankParticipants(call, *event);
    const auto listed = std::ranges::find(ranks, call.caller.player, &Standings::Entry::player);
    const Int rank = listed != ranks.end()
                         ? listed - ranks.begin()
                         : StandingsOf(call, event->id, event->PrimaryScore()).PositionOf(call.caller.player);
    call.Data().Run("UPDATE event_entry SET final_rank = ? WHERE player = ? AND event = ?", rank, call.caller.player,
                    event->id);
    return event->id;
}

Answer AnswerClaimPrize(const Call& call, Id id) {
    const Event event = FindEvent(call.context, id).value();
    const Int rank =
        call.Data()
            .Find<Int>("SELECT final_rank FROM event_entry WHERE player = ? AND event = ?", call.caller.player, id)
            .value();
    json::object answer{{"Rank", rank}, {"FullConfiguration", DescribeEvent(event)}};
    if (const json::value* prize = FindPrize(event.Configuration().at("RewardStructure").as_object(), rank))
        answer["PrizeTier"] = *prize;
    return answer;
}

/// For developers: gives a dozen bots points in the event, even if the event normally has no bots.
ChangeResult AddTestRivals(const Call& call) {
    const auto event = FindEvent(call.context, call.Number("EventId"));
    if (!call.context.settings.isTrial || !event) return Refuse(Refusal::Unknown);
    for (const Id bot : call.Data().All<Id>("SELECT id FROM player WHERE account IS NULL ORDER BY id DESC LIMIT 12"))
        StandingsOf(call, event->id, event->PrimaryScore())
            .Set(bot, 1 + Int(100 * PseudoRandom(fmt::format("{} {}", event->id, bot))), call.Now());
    return event->id;
}

Answer AnswerLeaderboard(const Call& call, Id) {
    const auto event = FindEvent(call.context, call.Number("EventId"));
    if (!event) return Refuse(Refusal::Unknown);
    // The answer includes the configuration, because the event's dates may have changed since the client loaded them.
    json::object answer{{"UpdatedLeaderboard", DescribeLeaderboard(call, *event)},
                        {"FullConfiguration", DescribeEvent(*event)}};
    if (auto teams = DescribeTeamLeaderboard(call, *event)) answer["UpdatedTeamLeaderboard"] = std::move(*teams);
    return answer;
}

Answer AnswerRegister(const Call& call, Id) {
    Answer answer = AnswerLeaderboard(call, 0);
    if (answer) answer->emplace("UpdatedState", DescribeParticipation(call));
    return answer;
}

} // namespace

void DescribeEvents(const Call& call, json::object& answer) {
    json::array campaigns;
    for (const Event& event : CurrentRuns(call.context, "LiveOps")) campaigns.push_back(DescribeEvent(event));
    if (!campaigns.empty()) answer["LiveOpsInit"] = {{"Catalog", {{"LiveOpsEvents", std::move(campaigns)}}}};
    if (call.context.ruleHistory.All("Events").empty()) return;
    json::array events, leaderboards, teamLeaderboards;
    for (const Event& event : ShownEvents(call)) {
        events.push_back(DescribeEvent(event));
        if (event.starts > call.Now()) continue;
        leaderboards.push_back(DescribeLeaderboard(call, event, 100)); // no screen shows more entries
        if (auto teams = DescribeTeamLeaderboard(call, event)) teamLeaderboards.push_back(std::move(*teams));
    }
    answer["EventInit"] = {{"MyEventState", DescribeParticipation(call)},
                           {"Catalog", {{"ActiveEvents", std::move(events)}}},
                           {"Leaderboards", std::move(leaderboards)},
                           {"TeamLeaderboards", std::move(teamLeaderboards)}};
}

void DeleteOldEvents(const Call& call) {
    const Id player = call.caller.player;
    for (const auto& [id, claimed] :
         call.Data().All<Id, Int>("SELECT event, threshold FROM event_entry WHERE player = ?", player)) {
        const auto event = FindEvent(call.context, id);
        if (event && event->ends + (claimed < event->CountPrizes() ? maxAbsence : settledKeepTime) > call.Now())
            continue;
        call.Data().Run("DELETE FROM event_entry WHERE player = ? AND event = ?", player, id);
        call.Data().Run("DELETE FROM score WHERE player = ?1 AND board > ?2 || ' ' AND board < ?2 || '!'", player,
                        fmt::format("event {}", id));
    }
}

bool IsMatchEventRunning(const ServiceContext& context, Id id) {
    const auto event = FindEvent(context, id);
    if (!event || event->starts > context.Now() || context.Now() >= event->ends) return false;
    const json::value configuration = event->Configuration();
    json::error_code error;
    const json::value* type = configuration.find_pointer("/Scope/Global/Type", error);
    return type && *type == "WackyMode";
}

void AddEventActions(Actions& actions) {
    actions["Social/Event/GlobalRegister"] = {Needs::Player, RegisterForAll, EmptyAnswer};
    actions["Social/Event/EventRegister"] = {Needs::Player, RegisterForEvent, AnswerRegister};
    actions["Social/Event/IncrementScore"] = {Needs::Player, AddScore, EmptyAnswer};
    actions["Social/Event/RefreshEventLeaderboard"] = {Needs::Player, {}, AnswerLeaderboard};
    actions["Social/Event/AdminPopulateBoard"] = {Needs::Player, AddTestRivals, EmptyAnswer};
    actions["Social/Event/ClaimRewards"] = {Needs::Player, ClaimPrize, AnswerClaimPrize};
    actions["Social/Event/ClaimThresholdRewards"] = {Needs::Player, ClaimThreshold, EmptyAnswer};
}

} // namespace backend
