#pragma once

#include "state/Commands.h"

namespace game {

// During a season, players collect items on the boards.

/// One run of a season, which can repeat each year. `Year` is the year in which the run starts.
struct SeasonRun {
    const EntityTemplate* Record = nullptr;
    int Year = 0;
    Time Start, End; // `End` includes extra time that the player has bought

    const SeasonalAchievementComponent& Content() const { return Record->components().seasonal_achievement(); }
    int Etid() const { return Record->entity_template_id(); }
    bool IsOn(Time now) const { return now >= Start && now < End; }
    bool HasRanking() const { return Content().event_type() == SeasonalAchievementEventType_Leaderboard; }
};
/// Returns the season in a particular year. None if `etid` is not a season, or if its start date does not exist in that
/// year.
std::optional<SeasonRun> SeasonRunOf(const LivePlayer& player, int etid, int year);
/// Returns the runs of all seasons. For a season that repeats each year, returns those of last year, this year and next
/// year.
std::vector<SeasonRun> SeasonRunsAround(const LivePlayer& player, Time now);
/// Returns the season that the player has started last. It may be over.
std::optional<SeasonRun> CurrentSeason(const LivePlayer& player);
/// Returns how many coins the player has to pay for extra time in the season. None if the player cannot buy extra time,
/// for example because the season was never started or is already complete.
std::optional<int> LastChanceCost(const LivePlayer& player, const SeasonRun& season, Time now);

// Return the names of the player flags for dialogs that are shown once in each season.
std::string IntroFlagOf(int etid);
std::string LastChanceFlagOf(int etid);
std::string EndedFlagOf(int etid);

PlayerCommand CreateActivateSeasonalAchievementCommand(int etid, std::int64_t eventId, int year);
PlayerCommand CreateExtendSeasonalAchievementCommand(int etid);
PlayerCommand CreateSeasonalLeaderboardCommand(SeasonalLeaderboardCommandType type, int etid,
                                               const std::vector<Grant>& rewards = {});
void AddSeasonCommands(CommandTable& commands);

} // namespace game
