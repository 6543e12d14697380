#include "match/rules/BoardThemes.h"

#include "match/rules/Match.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"

namespace client {

const game::EntityTemplate* FindSeason(const Match& match) {
    if (match.IsPractice && match.LocalType != game::LocalMatchType::Practice) return nullptr;
    const int season = game::FeatureHooks::GetActiveSeasonalAchievement();
    return season ? ET::Get(season) : nullptr;
}

} // namespace client
