#include "modes/leagues/LeagueBonus.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "state/RequirementsJson.h"

namespace client {

namespace {

LeagueBonus ParseBonus(const LiveOpsInstance& campaign, const json::object& effect) {
    // This key always exists, since it was checked when the campaign was parsed.
    const json::object& raw = *SafeGetDict(effect, "LeaguePointModifier");
    LeagueBonus bonus{
        .StartsOn = campaign.StartsOn, .EndsOn = campaign.EndsOn, .Multiplier = SafeGetFloat(raw, "Multiplier")};
    if (const json::object* requirements = SafeGetDict(effect, "Requirements"))
        bonus.Requirements = game::ParseRequirementSet(*requirements, GameState::Player.get());
    bonus.Actions = SafeGetStringList(raw, "Actions", {}, true).value_or(std::vector<std::string>());
    return bonus;
}

bool AppliesTo(const LeagueBonus& bonus, std::string_view action) {
    return Contains(bonus.Actions, action) || Contains(bonus.Actions, std::string_view("*"));
}

} // namespace

std::vector<LeagueBonus> LeagueBonus::ParseAll(const json::object& initResponse) {
    std::vector<LeagueBonus> bonuses;
    for (const LiveOpsInstance& campaign : LiveOpsInstance::ParseAll(initResponse))
        for (const json::object& effect : campaign.EffectsOf(LiveOpsInstance::LeaguePoints))
            bonuses.push_back(ParseBonus(campaign, effect));
    return bonuses;
}

CurrentLeagueBonus FindLeagueBonus(const std::vector<LeagueBonus>& bonuses, std::string_view action) {
    const platform::Time now = ServiceLocator::Time->GetGameTime(false);
    CurrentLeagueBonus current;
    for (const LeagueBonus& bonus : bonuses) {
        if (now < bonus.StartsOn || now >= bonus.EndsOn || !AppliesTo(bonus, action)) continue;
        if (bonus.Requirements &&
            !game::CheckVisibleAndUnlocked(&*bonus.Requirements, *GameState::Player, GameTime::Now()))
            continue;
        current.Factor += double(bonus.Multiplier - 1);
        current.EndsOn = bonus.EndsOn;
    }
    return current;
}

} // namespace client
