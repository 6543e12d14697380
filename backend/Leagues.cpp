// Leagues: thirty players collect points for a week, and whoever has most moves up.
#include "backend/ComputerScores.h"
#include "backend/Profiles.h"

namespace backend {

namespace {

constexpr std::size_t groupSize = 30;
constexpr Id boardId = 1, mostAtOnce = 1000; // a client knows one league board only
/// What an average player of the first league has after a week, and how much stronger each league above it is: whoever
/// plays a little is at home further down, and has somebody just ahead there as well.
constexpr double typicalScore = 150, stepOfLeague = 1.17;
constexpr Id headStart = 12 * 60 * 60, groupIsOpenFor = 24 * 60 * 60;

/// The rules as the game gets them.
class Rules {
public:
    explicit Rules(const World& world)
        : told(world.settings.community.if_contains("League")), data(const_cast<World&>(world).data) {}

    bool AreThere() const { return told != nullptr; }
    const json::object& Tier(std::size_t place) const { return Tiers().at(place).as_object(); }
    std::size_t Last() const { return Tiers().size() - 1; }
    /// A league that is gone or has another name now is where it was when somebody last played in it.
    std::size_t PlaceOf(std::string_view tier) const {
        for (std::size_t place = 0; place <= Last(); ++place)
            if (TextOf(Tier(place), "Id") == tier) return place;
        const auto known = data.Find<Id>("SELECT place FROM league_place WHERE tier = ?", tier);
        return std::min(std::size_t(known.value_or(0)), Last());
    }
    void NotePlaceOf(std::string_view tier) const {
        data.Run("INSERT OR REPLACE INTO league_place (tier, place) VALUES (?, ?)", tier, Id(PlaceOf(tier)));
    }
    /// Counted from 1, as the game counts them.
    Id SeasonAt(Id now) const { return (now - Member("RecurBaseTime")) / Member("RecurSeconds") + 1; }
    Id StartOf(Id season) const { return Member("RecurBaseTime") + (season - 1) * Member("RecurSeconds"); }
    const json::value& Told() const { return *told; }

private:
    Id Member(std::string_view name) const { return NumberOf(told->as_object(), name); }
    const json::array& Tiers() const { return told->at("Tiers").as_array(); }
    const json::value* told;
    Database& data;
};

struct Group {
    Id id = 0, season = 0;
    std::string tier;
    Id founded = 0;
};

/// Where the player collects points this season; none before his first ones.
std::optional<Group> GroupOf(const Call& call, Id season) {
    const auto found = call.Data().Find<Id, std::string, Id>(
        "SELECT g.id, g.tier, g.founded FROM league_seat s JOIN league_group g ON g.id = s.league_group "
        "WHERE s.player = ? AND g.season = ?",
        call.caller.player, season);
    if (!found) return {};
    const auto& [id, tier, founded] = *found;
    return Group{id, season, tier, founded};
}

Standings PointsOf(const Call& call, const Group& group) { return {call.Data(), fmt::format("league {}", group.id)}; }

/// Computers begin little before the first player of the group: whoever comes on a Saturday has rivals that he can
/// reach.
std::vector<Standings::Entry> RankGroup(const Call& call, const Rules& rules, const Group& group, Id now) {
    const Id begin = rules.StartOf(group.season), end = rules.StartOf(group.season + 1);
    const Id starts = std::max(begin, group.founded - headStart);
    const double typical = typicalScore * std::pow(stepOfLeague, double(rules.PlaceOf(group.tier)));
    const Contest contest{fmt::format("league {}", group.id), starts, end,
                          Id(typical * double(end - starts) / double(end - begin))};
    return RankWithComputers(contest, PointsOf(call, group).List(0, groupSize), groupSize, now);
}

json::object DescribeRanks(const std::vector<Standings::Entry>& ranks) {
    json::array scores;
    for (const auto& [player, score] : ranks) scores.push_back({{"PlayerId", player}, {"Score", score}});
    return {{"EventId", boardId}, {"Scores", std::move(scores)}};
}

/// Rather where people are already, unless they are far ahead.
Group EnterGroup(const Call& call, const std::string& tier, Id season) {
    const auto known = call.Data().Find<Id, Id>(
        "SELECT g.id, g.founded FROM league_group g JOIN league_seat s ON s.league_group = g.id WHERE g.season = ? "
        "AND g.tier = ? AND g.is_finished = 0 AND g.founded > ? GROUP BY g.id HAVING COUNT(*) < ? "
        "ORDER BY COUNT(*) DESC, g.id LIMIT 1",
        season, tier, call.Now() - groupIsOpenFor, groupSize);
    Group group{0, season, tier, call.Now()};
    if (known) {
        std::tie(group.id, group.founded) = *known;
    } else {
        call.Data().Run("INSERT INTO league_group (season, tier, founded) VALUES (?, ?, ?)", season, tier,
                        group.founded);
        group.id = call.Data().LastId();
        Rules(call.world).NotePlaceOf(tier);
    }
    call.Data().Run("INSERT INTO league_seat (player, league_group) VALUES (?, ?)", call.caller.player, group.id);
    return group;
}

/// A group that was settled before its end, as the clock was wrong, goes on. Who has had his prize keeps it.
void OpenAgain(const Call& call, const Group& group) {
    if (!call.Data().Run("UPDATE league_group SET is_finished = 0 WHERE id = ? AND is_finished = 1", group.id)) return;
    call.Data().Run("DELETE FROM league_reward WHERE season = ? AND is_claimed = 0 "
                    "AND player IN (SELECT player FROM league_seat WHERE league_group = ?)",
                    group.season, group.id);
    call.Data().Run("UPDATE player SET league = ? WHERE id IN (SELECT player FROM league_seat WHERE league_group = ?)",
                    group.tier, group.id);
}

/// Ranks, moves and rewards of a whole group are settled at once, so that every later answer is the same.
void FinishGroup(const Call& call, const Rules& rules, const Group& group) {
    if (!call.Data().Run("UPDATE league_group SET is_finished = 1 WHERE id = ? AND is_finished = 0", group.id)) return;
    const auto ranks = RankGroup(call, rules, group, rules.StartOf(group.season + 1));
    const std::size_t place = rules.PlaceOf(group.tier);
    const json::object& tier = rules.Tier(place);
    const Id up = NumberOf(tier, "PromotionCount"), stay = NumberOf(tier, "StayCount");
    for (Id position = 0; position < Id(ranks.size()); ++position) {
        const Id player = ranks[std::size_t(position)].player;
        if (IsBot(player)) continue;
        const std::size_t next = position < up                        ? std::min(place + 1, rules.Last())
                                 : position >= up + stay && place > 0 ? place - 1
                                                                      : place;
        const std::string newTier = TextOf(rules.Tier(next), "Id");
        json::object reward{{"Season", group.season},
                            {"Position", position + 1},
                            {"CompletedLeague", group.tier},
                            {"NewLeague", newTier},
                            {"DidPromote", next > place},
                            {"DidDemote", next < place},
                            {"FinalLeaderboard", DescribeRanks(ranks)}};
        if (const json::value* prize = FindPrize(tier.at("Rewards").as_object(), position))
            reward["RewardTier"] = *prize;
        call.Data().Run("INSERT OR IGNORE INTO league_reward (player, season, reward) VALUES (?, ?, ?)", player,
                        group.season, json::serialize(reward));
        call.Data().Run("UPDATE player SET league = ? WHERE id = ?", newTier, player);
    }
}

/// Every action first brings the player into the running season.
Made CatchUp(const Call& call) {
    const Rules rules(call.world);
    if (!rules.AreThere()) return Refuse(Refusal::Unknown);
    const Id season = rules.SeasonAt(call.Now()), player = call.caller.player;
    const Id old = call.Data().Find<Id>("SELECT league_season FROM player WHERE id = ?", player).value();
    if (const auto group = old != season ? GroupOf(call, old) : std::nullopt) FinishGroup(call, rules, *group);
    if (const auto group = GroupOf(call, season)) OpenAgain(call, *group);
    call.Data().Run(
        "UPDATE player SET league_season = ?, league = CASE league WHEN '' THEN ? ELSE league END WHERE id = ?", season,
        TextOf(rules.Tier(0), "Id"), player);
    return season;
}

Made AddPoints(const Call& call) {
    const Id amount = call.Number("Amount");
    if (amount <= 0 || amount > mostAtOnce) return Refuse(Refusal::Unknown);
    const Made season = CatchUp(call);
    if (!season || !IsFirstTime(call, call.Text("AdToken"))) return season;
    const auto tier = call.Data().Find<std::string>("SELECT league FROM player WHERE id = ?", call.caller.player);
    const auto known = GroupOf(call, *season);
    PointsOf(call, known ? *known : EnterGroup(call, *tier, *season)).Add(call.caller.player, amount, call.Now());
    return season;
}

Made ClaimSeason(const Call& call) {
    return call.Data().Run("UPDATE league_reward SET is_claimed = 1 WHERE player = ? AND season = ?",
                           call.caller.player, call.Number("Season"));
}

/// For developers, who don't want to wait for a week. What the player has collected so far stays behind.
Made Rush(const Call& call) {
    const Rules rules(call.world);
    const Made season = call.world.settings.isTrial ? CatchUp(call) : Refuse(Refusal::Unknown);
    if (!season) return season;
    const Id player = call.caller.player;
    const std::string action = call.Text("AdminActionType");
    const auto tier = call.Data().Find<std::string>("SELECT league FROM player WHERE id = ?", player);
    const auto known = GroupOf(call, *season);
    if (action == "FillLeagueWithBots") { // a group that has begun is full of them
        if (!known) EnterGroup(call, *tier, *season);
        return season;
    }
    if (action == "ZeroPoints") {
        if (known) PointsOf(call, *known).Set(player, 0, call.Now());
        return season;
    }
    const std::size_t place = rules.PlaceOf(*tier);
    if (action == "SimulateEnd")
        FinishGroup(call, rules, known ? *known : EnterGroup(call, *tier, *season));
    else if (action == "AddLeagueTier" || action == "SubLeagueTier")
        call.Data().Run("UPDATE player SET league = ? WHERE id = ?",
                        TextOf(rules.Tier(action == "AddLeagueTier" ? std::min(place + 1, rules.Last())
                                                                    : std::max(place, std::size_t(1)) - 1),
                               "Id"),
                        player);
    else
        return Refuse(Refusal::Unknown);
    call.Data().Run("DELETE FROM league_seat WHERE player = ? AND league_group IN (SELECT id FROM league_group "
                    "WHERE season = ?)",
                    player, *season);
    return season;
}

Answer AnswerPlayer(const Call& call, Id) {
    return json::object{{"Player", DescribePlayer(call.world, call.caller.player, call.caller.player).value()}};
}

std::optional<json::object> DescribeOwnGroup(const Call& call, const Rules& rules) {
    const auto group = GroupOf(call, rules.SeasonAt(call.Now()));
    return group ? std::optional(DescribeRanks(RankGroup(call, rules, *group, call.Now()))) : std::nullopt;
}

Answer AnswerLeague(const Call& call, Id) {
    Answer answer = AnswerPlayer(call, 0);
    if (auto board = DescribeOwnGroup(call, Rules(call.world))) answer->emplace("Leaderboard", std::move(*board));
    return answer;
}

} // namespace

void DescribeLeagues(const Call& call, json::object& answer) {
    const Rules rules(call.world);
    if (!rules.AreThere()) return;
    answer["League"] = rules.Told();
    if (auto board = DescribeOwnGroup(call, rules)) answer["LeagueLeaderboard"] = std::move(*board);
}

void AddLeagueActions(Actions& actions) {
    actions["Social/League/Register"] = {Needs::Player, CatchUp, AnswerPlayer};
    actions["Social/League/Refresh"] = {Needs::Player, CatchUp, AnswerLeague};
    actions["Social/League/IncrementScore"] = {Needs::Player, AddPoints, AnswerPlayer};
    actions["Social/League/AdminAction"] = {Needs::Player, Rush, AnswerLeague};
    actions["Social/League/ClaimRewards"] = {Needs::Player, ClaimSeason, AnswerPlayer};
}

} // namespace backend
