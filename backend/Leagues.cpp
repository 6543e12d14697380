// Leagues: groups of thirty players collect points for a week. Then the best players of each group move up a league,
// and the last ones move down.
#include "backend/Leagues.h"

#include "backend/Bots.h"
#include "backend/BotScores.h"
#include "backend/Profiles.h"

namespace backend {

namespace {

constexpr std::size_t groupSize = 30;
constexpr Id leaderboardId = 1; // the same for all groups, as a client shows only one group
/// Final points of an average bot in the lowest league, and the factor by which they grow with each league.
constexpr double typicalScore = 150, leagueFactor = 1.17;
constexpr Int headStart = 12 * 60 * 60, groupOpenFor = 24 * 60 * 60;

std::string NameOf(const json::value& tier) { return TextOf(tier.as_object(), "Id"); }

std::optional<std::size_t> FindTier(const json::object& rules, std::string_view name) {
    const json::array& tiers = rules.at("Tiers").as_array();
    const auto found = std::ranges::find(tiers, name, &NameOf);
    return found == tiers.end() ? std::nullopt : std::optional(std::size_t(found - tiers.begin()));
}

/// A season, with the rules that applied when it began.
class Season {
public:
    Season(const Recurring& recurring, Run run) : recurring(&recurring), run(std::move(run)) {}

    Int Number() const { return run.number + 1; } // clients count seasons from 1
    Int Starts() const { return run.starts; }
    Int Ends() const { return run.ends; }
    const json::object& Tier(std::size_t tierIndex) const { return Tiers().at(tierIndex).as_object(); }
    std::string TierName(std::size_t tierIndex) const { return NameOf(Tiers().at(tierIndex)); }
    std::size_t LastTier() const { return Tiers().size() - 1; }

    /// Returns the index of a league. If the league was removed, the new league in its place counts instead; if there
    /// is none, the next lower league.
    std::size_t TierIndex(std::string_view tier) const {
        if (const auto tierIndex = FindTier(*run.rules, tier)) return *tierIndex;
        for (const Recurring::RuleVersion& formerVersion : recurring->RuleVersions() | std::views::reverse) {
            const auto formerIndex = formerVersion.rules ? FindTier(*formerVersion.rules, tier) : std::nullopt;
            if (!formerIndex) continue;
            const json::array& tiers = formerVersion.rules->at("Tiers").as_array();
            std::size_t tierIndex = *formerIndex, lowest = 0;
            for (std::size_t steps = 1; steps <= *formerIndex; ++steps)
                if (const auto below = FindTier(*run.rules, NameOf(tiers[*formerIndex - steps]))) {
                    lowest = *below;
                    tierIndex = lowest + steps;
                    break;
                }
            while (tierIndex > lowest &&
                   (tierIndex > LastTier() || FindTier(*formerVersion.rules, TierName(tierIndex))))
                --tierIndex;
            return tierIndex;
        }
        return 0;
    }

    /// Returns the rules for clients. Clients calculate the number of the current season from "RecurBaseTime". Sets
    /// this value so that they get the same number as the service.
    json::object RulesForClients() const {
        json::object rules = *run.rules;
        rules["RecurBaseTime"] = run.ends - Number() * NumberOf(rules, "RecurSeconds");
        return rules;
    }

private:
    const json::array& Tiers() const { return run.rules->at("Tiers").as_array(); }
    const Recurring* recurring;
    Run run;
};

std::optional<Season> FindSeason(const ServiceContext& context, Int number) {
    const Recurring& recurring = context.ruleHistory.Find("League");
    const auto run = recurring.FindRun(number - 1);
    return run ? std::optional(Season(recurring, *run)) : std::nullopt;
}

/// Returns the running season; none if no season is running.
std::optional<Season> CurrentSeason(const ServiceContext& context) {
    const Recurring& recurring = context.ruleHistory.Find("League");
    const auto run = recurring.LastRun(context.Now());
    return run && context.Now() < run->ends ? std::optional(Season(recurring, *run)) : std::nullopt;
}

struct Group {
    Id id = 0;
    Int season = 0;
    std::string tier;
    Int founded = 0;
};

/// Returns the group in which the player collects points. Returns none before the player's first points in the season.
std::optional<Group> GroupOf(const Call& call, Int season) {
    const auto found = call.Data().Find<Id, std::string, Int>(
        "SELECT g.id, g.tier, g.founded FROM league_seat s JOIN league_group g ON g.id = s.league_group "
        "WHERE s.player = ? AND g.season = ?",
        call.caller.player, season);
    if (!found) return {};
    const auto& [id, tier, founded] = *found;
    return Group{id, season, tier, founded};
}

Standings StandingsOf(const Call& call, const Group& group) {
    return {call.Data(), fmt::format("league {}", group.id)};
}

/// Ranks the group's players, and fills free places with bots.
std::vector<Standings::Entry> RankGroup(const Call& call, const Season& season, const Group& group, Int now) {
    const Int begin = season.Starts(), end = season.Ends();
    const Int botsStart = std::max(begin, group.founded - headStart);
    const double typicalPoints = typicalScore * std::pow(leagueFactor, double(season.TierIndex(group.tier)));
    const Contest contest{fmt::format("league {}", group.id), botsStart, end,
                          Int(typicalPoints * double(end - botsStart) / double(end - begin))};
    return RankWithBots(contest, StandingsOf(call, group).List(0, groupSize), groupSize, now);
}

json::object DescribeRanks(const std::vector<Standings::Entry>& ranks) {
    json::array scores;
    for (const auto& [player, score] : ranks) scores.push_back({{"PlayerId", player}, {"Score", score}});
    return {{"EventId", leaderboardId}, {"Scores", std::move(scores)}};
}

/// Puts the player into the fullest open group, or into a new one.
Group JoinOrCreateGroup(const Call& call, const std::string& tier, Int season) {
    const auto openGroup = call.Data().Find<Id, Int>(
        "SELECT g.id, g.founded FROM league_group g JOIN league_seat s ON s.league_group = g.id WHERE g.season = ? "
        "AND g.tier = ? AND g.is_finished = 0 AND g.founded > ? GROUP BY g.id HAVING COUNT(*) < ? "
        "ORDER BY COUNT(*) DESC, g.id LIMIT 1",
        season, tier, call.Now() - groupOpenFor, groupSize);
    Group group{0, season, tier, call.Now()};
    if (openGroup) {
        std::tie(group.id, group.founded) = *openGroup;
    } else {
        call.Data().Run("INSERT INTO league_group (season, tier, founded) VALUES (?, ?, ?)", season, tier,
                        group.founded);
        group.id = call.Data().LastId();
    }
    call.Data().Run("INSERT INTO league_seat (player, league_group) VALUES (?, ?)", call.caller.player, group.id);
    return group;
}

/// Reopens the group if it is already settled: deletes its unclaimed rewards and reverts its promotions. In a running
/// season, a group can be settled too early if the service's clock was wrong.
void ReopenGroupIfFinished(const Call& call, const Group& group) {
    if (!call.Data().Run("UPDATE league_group SET is_finished = 0 WHERE id = ? AND is_finished = 1", group.id)) return;
    call.Data().Run("DELETE FROM league_reward WHERE season = ? AND is_claimed = 0 "
                    "AND player IN (SELECT player FROM league_seat WHERE league_group = ?)",
                    group.season, group.id);
    call.Data().Run("UPDATE player SET league = ? WHERE id IN (SELECT player FROM league_seat WHERE league_group = ?)",
                    group.tier, group.id);
}

/// Settles ranks, promotions and rewards of a whole group at once, so that all its members get matching results.
void FinishGroup(const Call& call, const Group& group) {
    const auto season = FindSeason(call.context, group.season), currentSeason = CurrentSeason(call.context);
    if (!season || !currentSeason ||
        !call.Data().Run("UPDATE league_group SET is_finished = 1 WHERE id = ? AND is_finished = 0", group.id))
        return;
    const auto ranks = RankGroup(call, *season, group, season->Ends());
    const std::size_t tierIndex = season->TierIndex(group.tier);
    const json::object& tier = season->Tier(tierIndex);
    const Int promotedCount = NumberOf(tier, "PromotionCount"), stayCount = NumberOf(tier, "StayCount");
    for (Int position = 0; position < Int(ranks.size()); ++position) {
        const Id player = ranks[std::size_t(position)].player;
        if (IsBot(player)) continue;
        const std::size_t newTierIndex = position < promotedCount ? std::min(tierIndex + 1, season->LastTier())
                                         : position >= promotedCount + stayCount && tierIndex > 0 ? tierIndex - 1
                                                                                                  : tierIndex;
        const std::string newTier = currentSeason->TierName(currentSeason->TierIndex(season->TierName(newTierIndex)));
        json::object reward{{"Season", group.season},
                            {"Position", position + 1},
                            {"CompletedLeague", group.tier},
                            {"NewLeague", newTier},
                            {"DidPromote", newTierIndex > tierIndex},
                            {"DidDemote", newTierIndex < tierIndex},
                            {"FinalLeaderboard", DescribeRanks(ranks)}};
        if (const json::value* prize = FindPrize(tier.at("Rewards").as_object(), position))
            reward["RewardTier"] = *prize;
        call.Data().Run("INSERT OR IGNORE INTO league_reward (player, season, reward) VALUES (?, ?, ?)", player,
                        group.season, json::serialize(reward));
        call.Data().Run("UPDATE player SET league = ? WHERE id = ?", newTier, player);
    }
}

void DeleteOldSeasons(const Call& call, Int season) {
    constexpr Int keptSeasons = 10;
    const Id player = call.caller.player;
    call.Data().Run("DELETE FROM league_reward WHERE player = ?1 AND season NOT IN "
                    "(SELECT season FROM league_reward WHERE player = ?1 ORDER BY season DESC LIMIT ?2)",
                    player, keptSeasons);
    for (const Id group : call.Data().All<Id>("SELECT g.id FROM league_seat s JOIN league_group g "
                                              "ON g.id = s.league_group WHERE s.player = ? AND g.season < ?",
                                              player, season - keptSeasons)) {
        call.Data().Run("DELETE FROM score WHERE board = ? AND player = ?", fmt::format("league {}", group), player);
        call.Data().Run("DELETE FROM league_seat WHERE player = ? AND league_group = ?", player, group);
        call.Data().Run("DELETE FROM league_group WHERE id = ?1 AND NOT EXISTS "
                        "(SELECT 1 FROM league_seat WHERE league_group = ?1)",
                        group);
    }
}

/// Moves the player to the current season. If the player's last group is from an earlier season, first determines the
/// results and rewards of that group.
ChangeResult EnterCurrentSeason(const Call& call) {
    const auto season = CurrentSeason(call.context);
    if (!season) return Refuse(Refusal::Unknown);
    const Id player = call.caller.player;
    const Int oldSeason = call.Data().Find<Int>("SELECT league_season FROM player WHERE id = ?", player).value();
    if (const auto group = oldSeason < season->Number() ? GroupOf(call, oldSeason) : std::nullopt)
        FinishGroup(call, *group);
    if (oldSeason < season->Number()) DeleteOldSeasons(call, season->Number());
    if (const auto group = GroupOf(call, season->Number())) ReopenGroupIfFinished(call, *group);
    const auto tier = call.Data().Find<std::string>("SELECT league FROM player WHERE id = ?", player);
    call.Data().Run("UPDATE player SET league_season = ?, league = ? WHERE id = ?", season->Number(),
                    season->TierName(season->TierIndex(*tier)), player);
    return season->Number();
}

ChangeResult AddPoints(const Call& call) {
    const Int amount = call.Number("Amount");
    if (amount <= 0 || amount > Limits::MaxLeaguePointsPerRequest) return Refuse(Refusal::Unknown);
    const ChangeResult season = EnterCurrentSeason(call);
    if (!season || !RecordOnce(call, call.Text("AdToken"), settledKeepTime)) return season;
    const auto tier = call.Data().Find<std::string>("SELECT league FROM player WHERE id = ?", call.caller.player);
    const auto group = GroupOf(call, *season);
    StandingsOf(call, group ? *group : JoinOrCreateGroup(call, *tier, *season))
        .Add(call.caller.player, amount, call.Now());
    return season;
}

ChangeResult ClaimSeasonReward(const Call& call) {
    return call.Data().Run("UPDATE league_reward SET is_claimed = 1 WHERE player = ? AND season = ?",
                           call.caller.player, call.Number("Season"));
}

/// For developers: changes the player's points, league or group, or ends the season of the player's group. Only works
/// in trials.
ChangeResult RunAdminAction(const Call& call) {
    const ChangeResult season = call.context.settings.isTrial ? EnterCurrentSeason(call) : Refuse(Refusal::Unknown);
    if (!season) return season;
    const Id player = call.caller.player;
    const std::string action = call.Text("AdminActionType");
    const auto tier = call.Data().Find<std::string>("SELECT league FROM player WHERE id = ?", player);
    const auto group = GroupOf(call, *season);
    if (action == "FillLeagueWithBots") { // joining a group is enough, since all groups have bots
        if (!group) JoinOrCreateGroup(call, *tier, *season);
        return season;
    }
    if (action == "ZeroPoints") {
        if (group) StandingsOf(call, *group).Set(player, 0, call.Now());
        return season;
    }
    const Season currentSeason = CurrentSeason(call.context).value();
    const std::size_t tierIndex = currentSeason.TierIndex(*tier);
    if (action == "SimulateEnd")
        FinishGroup(call, group ? *group : JoinOrCreateGroup(call, *tier, *season));
    else if (action == "AddLeagueTier" || action == "SubLeagueTier")
        call.Data().Run("UPDATE player SET league = ? WHERE id = ?",
                        currentSeason.TierName(action == "AddLeagueTier"
                                                   ? std::min(tierIndex + 1, currentSeason.LastTier())
                                                   : std::max(tierIndex, std::size_t(1)) - 1),
                        player);
    else
        return Refuse(Refusal::Unknown);
    call.Data().Run("DELETE FROM league_seat WHERE player = ? AND league_group IN (SELECT id FROM league_group "
                    "WHERE season = ?)",
                    player, *season);
    return season;
}

Answer AnswerPlayer(const Call& call, Id) {
    return json::object{{"Player", DescribePlayer(call.context, call.caller.player, call.caller.player).value()}};
}

std::optional<json::object> DescribeOwnGroup(const Call& call, const Season& season) {
    const auto group = GroupOf(call, season.Number());
    return group ? std::optional(DescribeRanks(RankGroup(call, season, *group, call.Now()))) : std::nullopt;
}

Answer AnswerLeague(const Call& call, Id) {
    Answer answer = AnswerPlayer(call, 0);
    if (auto leaderboard = DescribeOwnGroup(call, CurrentSeason(call.context).value()))
        answer->emplace("Leaderboard", std::move(*leaderboard));
    return answer;
}

} // namespace

std::string CurrentLeague(const ServiceContext& context, const std::string& tier) {
    const auto season = CurrentSeason(context);
    return season ? season->TierName(season->TierIndex(tier)) : tier;
}

void DescribeLeagues(const Call& call, json::object& answer) {
    const auto season = CurrentSeason(call.context);
    if (!season) return;
    answer["League"] = season->RulesForClients();
    if (auto leaderboard = DescribeOwnGroup(call, *season)) answer["LeagueLeaderboard"] = std::move(*leaderboard);
}

void AddLeagueActions(Actions& actions) {
    actions["Social/League/Register"] = {Needs::Player, EnterCurrentSeason, AnswerPlayer};
    actions["Social/League/Refresh"] = {Needs::Player, EnterCurrentSeason, AnswerLeague};
    actions["Social/League/IncrementScore"] = {Needs::Player, AddPoints, AnswerPlayer};
    actions["Social/League/AdminAction"] = {Needs::Player, RunAdminAction, AnswerLeague};
    actions["Social/League/ClaimRewards"] = {Needs::Player, ClaimSeasonReward, AnswerPlayer};
}

} // namespace backend
