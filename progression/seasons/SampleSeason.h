// Marks the running season as seen, so that its dialog does not cover the sample screens.
#pragma once

#include "progression/seasons/Seasons.h"

namespace game {

inline void MarkSeasonSeen(LivePlayer& player) {
    const Time now = platform::UtcClock::now();
    for (const SeasonRun& season : SeasonRunsAround(player, now)) {
        if (!season.IsOn(now) || season.HasRanking()) continue;
        auto& active = *player.record.mutable_seasonal_achievement_state()->mutable_active_state();
        active.set_etid(season.Etid());
        active.set_start_date_year(season.Year);
        (*player.record.mutable_flags())[IntroFlagOf(season.Etid())] = 1;
    }
}

} // namespace game
