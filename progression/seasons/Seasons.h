#pragma once

#include "state/Commands.h"

namespace game {

// Seasons: some days with something to collect on the boards, most of them each year anew. Reaching its milestones
// pays; some have a ranking instead.

/// One run of a season. It is known by the year that was put into its date: in another time zone it may begin in the
/// next one.
struct SeasonRun {
    const EntityTemplate* Record = nullptr;
    int Year = 0;
    Time Start, End; // with the time that was bought

    const SeasonalAchievementComponent& Content() const { return Record->components().seasonal_achievement(); }
    int Etid() const { return Record->entity_template_id(); }
    bool IsOn(Time now) const { return now >= Start && now < End; }
    bool HasRanking() const { return Content().event_type() == SeasonalAchievementEventType_Leaderboard; }
};
/// None for a record that is no season, or a date that this year does not have.
std::optional<SeasonRun> SeasonRunOf(const LivePlayer& player, int etid, int year);
/// The runs of all seasons in the content, as they fall about now.
std::vector<SeasonRun> SeasonRunsAround(const LivePlayer& player, Time now);
/// The one that the player took part in last.
std::optional<SeasonRun> CurrentSeason(const LivePlayer& player);
/// What more time costs now, for who has begun and not finished it; none when it is not for sale.
std::optional<int> LastChanceCost(const LivePlayer& player, const SeasonRun& season, Time now);

// What the player was told of a season, each once a run.
std::string IntroFlagOf(int etid);
std::string LastChanceFlagOf(int etid);
std::string EndedFlagOf(int etid);

PlayerCommand CreateActivateSeasonalAchievementCommand(int etid, std::int64_t eventId, int year);
PlayerCommand CreateExtendSeasonalAchievementCommand(int etid);
PlayerCommand CreateSeasonalLeaderboardCommand(SeasonalLeaderboardCommandType type, int etid,
                                               const std::vector<Grant>& rewards = {});
void AddSeasonCommands(CommandTable& commands);

} // namespace game
