#include "backend/Standings.h"

namespace backend {

namespace {

constexpr Int defaultEntries = 100, maxEntries = 1000, maxLeaderboards = 20;
/// Leaderboards that clients may not query, since they show what players have bought and how many ads they have
/// watched.
constexpr std::string_view privateLeaderboards[] = {"ltv", "gems_purchased", "interstitials", "rvs"};

std::optional<std::string> LeaderboardKey(const json::object& query) {
    const std::string name = TextOf(query, "LeaderboardName");
    if (name.empty() || name.size() > 100) return {};
    const json::value* parameters = query.if_contains("LeaderboardParams");
    std::string text = fmt::format("board {}", name);
    if (parameters && parameters->is_object()) {
        std::map<std::string, std::string> sorted;
        for (const auto& [key, value] : parameters->get_object()) sorted[std::string(key)] = json::serialize(value);
        for (const auto& [key, value] : sorted) text += fmt::format(" {}={}", key, value);
    }
    return text.size() < 200 ? std::optional(text) : std::nullopt;
}

Answer QueryLeaderboards(const Call& call, Id) {
    const json::object& queries = call.Object("Queries");
    if (Int(queries.size()) > maxLeaderboards) return Refuse(Refusal::Unknown);
    json::object results;
    for (const auto& [key, value] : queries) {
        const auto name = value.is_object() ? LeaderboardKey(value.get_object()) : std::nullopt;
        if (!name) return Refuse(Refusal::Unknown);
        const json::object& query = value.get_object();
        const bool isPrivate =
            std::ranges::find(privateLeaderboards, TextOf(query, "LeaderboardName")) != std::end(privateLeaderboards);
        if (isPrivate && !call.context.settings.isTrial) return Refuse(Refusal::Unknown);
        const Standings standings(call.Data(), *name);
        const Int requestedCount = ClampedNumberOf(query, "QueryRangeSize"),
                  count = requestedCount > 0 ? std::min(requestedCount, maxEntries) : defaultEntries;
        Int first = std::max(Int(0), ClampedNumberOf(query, "QueryRangeMin"));
        if (TextOf(query, "QueryType") == "QueryNeighborhood")
            first = std::max(Int(0), standings.PositionOf(call.caller.player) - count / 2);
        json::array players, scores;
        for (const auto& [player, score] : standings.List(first, count)) {
            players.push_back(player);
            scores.push_back(score);
        }
        results[key] = {{"PlayerIds", std::move(players)}, {"Scores", std::move(scores)}};
    }
    return json::object{{"Queries", std::move(results)}};
}

ChangeResult RecordScores(const Call& call) {
    const json::value* scores = call.body.if_contains("Scores");
    if (!scores || !scores->is_array() || Int(scores->get_array().size()) > maxLeaderboards)
        return Refuse(Refusal::Unknown);
    constexpr Int maxBoardsPerPlayer = 5000; // more than a client reports in years
    if (call.Data().Find<Int>("SELECT COUNT(*) FROM score WHERE player = ? AND board >= 'board ' AND board < 'board!'",
                              call.caller.player) > maxBoardsPerPlayer)
        return Refuse(Refusal::Unknown);
    for (const json::value& entry : scores->get_array()) {
        const auto name = entry.is_object() ? LeaderboardKey(entry.get_object()) : std::nullopt;
        if (!name) return Refuse(Refusal::Unknown);
        // Leaderboards "recent_..." rank players by time, the latest first.
        const bool isRecent = TextOf(entry.get_object(), "LeaderboardName").starts_with("recent_");
        Standings(call.Data(), *name)
            .Set(call.caller.player, isRecent ? call.Now() : ClampedNumberOf(entry.get_object(), "LeaderboardScore"),
                 call.Now());
    }
    return 0;
}

} // namespace

void Standings::Set(Id player, Int score, Int now) {
    data.Run("INSERT INTO score (board, player, score, at) VALUES (?, ?, ?, ?) "
             "ON CONFLICT DO UPDATE SET score = excluded.score, at = excluded.at WHERE score <> excluded.score",
             board, player, score, now);
}

void Standings::Add(Id player, Int amount, Int now) {
    data.Run("INSERT INTO score (board, player, score, at) VALUES (?, ?, ?, ?) "
             "ON CONFLICT DO UPDATE SET score = score + excluded.score, at = excluded.at",
             board, player, amount, now);
}

Int Standings::ScoreOf(Id player) const {
    return data.Find<Int>("SELECT score FROM score WHERE board = ? AND player = ?", board, player).value_or(0);
}

Int Standings::PositionOf(Id player) const {
    const auto entry = data.Find<Int, Int>("SELECT score, at FROM score WHERE board = ? AND player = ?", board, player);
    if (!entry) return -1;
    const auto& [score, at] = *entry;
    // Counts at most 10,000 better players. Counting all of them would take too long, since every client asks for its
    // position when it starts.
    return data
        .Find<Int>("SELECT COUNT(*) FROM (SELECT 1 FROM score WHERE board = ?1 AND (score > ?2 OR (score = ?2 "
                   "AND (at < ?3 OR (at = ?3 AND player < ?4)))) ORDER BY score DESC LIMIT 10000)",
                   board, score, at, player)
        .value();
}

std::vector<Standings::Entry> Standings::List(Int first, Int count) const {
    std::vector<Entry> entries;
    for (const auto& [player, score] : data.All<Id, Int>(
             "SELECT player, score FROM score WHERE board = ? ORDER BY score DESC, at, player LIMIT ? OFFSET ?", board,
             count, first))
        entries.push_back({player, score});
    return entries;
}

const json::value* FindPrize(const json::object& rewards, Int position) {
    const json::value* prizes = rewards.if_contains("Tiers");
    if (!prizes) return nullptr;
    for (const json::value& prize : prizes->as_array())
        if (NumberOf(prize.as_object(), "StartThreshold") <= position &&
            position <= NumberOf(prize.as_object(), "EndThreshold"))
            return &prize;
    return nullptr;
}

bool RecordOnce(const Call& call, std::string_view token, Int keepTime) {
    return token.empty() || call.Data().Run("INSERT OR IGNORE INTO done (digest, made, at) VALUES (?, 0, ?)",
                                            Sha256(fmt::format("points {} {}", call.caller.player, token)),
                                            call.context.UptimeClock() + keepTime) > 0;
}

void AddStandingsActions(Actions& actions) {
    actions["Social/Query"] = {Needs::Player, {}, QueryLeaderboards};
    actions["Social/RecordLeaderboard"] = {Needs::Player, RecordScores, EmptyAnswer};
}

} // namespace backend
