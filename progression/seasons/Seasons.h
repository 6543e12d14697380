#pragma once

#include "state/Commands.h"

namespace game {

// Seasons: some days in which players collect items on the boards. Most of them recur each year. They have milestones
// with rewards, or a ranking.

/// One run of a season, identified by the year of its start date. In another time zone it may start in the next year.
struct SeasonRun {
    const EntityTemplate* Record = nullptr;
    int Year = 0;
    Time Start, End; // `End` includes extra time that was bought

    const SeasonalAchievementComponent& Content() const { return Record->components().seasonal_achievement(); }
    int Etid() const { return Record->entity_template_id(); }
    bool IsOn(Time now) const { return now >= Start && now < End; }
    bool HasRanking() const { return Content().event_type() == SeasonalAchievementEventType_Leaderboard; }
};
/// Returns none if the record is no season, or if the year does not have that date.
std::optional<SeasonRun> SeasonRunOf(const LivePlayer& player, int etid, int year);
/// Returns the runs of all seasons around `now`; for recurring ones those of last year, this year and next year.
std::vector<SeasonRun> SeasonRunsAround(const LivePlayer& player, Time now);
/// Returns the season that the player joined last.
std::optional<SeasonRun> CurrentSeason(const LivePlayer& player);
/// Returns the price of extra time, for players who have started the season and not completed it; none if it is not for
/// sale.
std::optional<int> LastChanceCost(const LivePlayer& player, const SeasonRun& season, Time now);

// The player flags for dialogs that are shown once in each run.
std::string IntroFlagOf(int etid);
std::string LastChanceFlagOf(int etid);
std::string EndedFlagOf(int etid);

PlayerCommand CreateActivateSeasonalAchievementCommand(int etid, std::int64_t eventId, int year);
PlayerCommand CreateExtendSeasonalAchievementCommand(int etid);
PlayerCommand CreateSeasonalLeaderboardCommand(SeasonalLeaderboardCommandType type, int etid,
                                               const std::vector<Grant>& rewards = {});
void AddSeasonCommands(CommandTable& commands);

} // namespace game
