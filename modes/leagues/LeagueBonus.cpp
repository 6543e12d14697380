#include "modes/leagues/LeagueBonus.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "platform/core/Log.h"
#include "state/RequirementsJson.h"

namespace client {

namespace {

const platform::Log logger("client.LeagueBonus");

std::optional<LeagueBonus> Parse(const LiveOpsInstance& campaign, const json::object& effect) {
    const json::object* raw = SafeGetDict(effect, "LeaguePointModifier");
    if (!raw) return std::nullopt;
    LeagueBonus bonus{
        .StartsOn = campaign.StartsOn, .EndsOn = campaign.EndsOn, .Multiplier = SafeGetFloat(*raw, "Multiplier")};
    if (const json::object* requirements = SafeGetDict(effect, "Requirements"))
        bonus.Requirements = game::ParseRequirementSet(*requirements, GameState::Player.get());
    bonus.Actions = SafeGetStringList(*raw, "Actions", {}, true).value_or(std::vector<std::string>());
    const bool isEmpty = bonus.Actions.empty() || Contains(bonus.Actions, std::string());
    return bonus.Multiplier > 1 && !isEmpty ? std::optional(std::move(bonus)) : std::nullopt;
}

bool IsFor(const LeagueBonus& bonus, std::string_view action) {
    return Contains(bonus.Actions, action) || Contains(bonus.Actions, std::string_view("*"));
}

} // namespace

std::vector<LeagueBonus> LeagueBonus::ParseAll(const json::object& initAnswer) {
    std::vector<LeagueBonus> all;
    for (const LiveOpsInstance& campaign : LiveOpsInstance::ParseAll(initAnswer))
        for (const json::object& effect : campaign.EffectsOf(LiveOpsInstance::LeaguePoints))
            if (auto bonus = Parse(campaign, effect))
                all.push_back(std::move(*bonus));
            else
                logger.Error("Campaign {} has a bonus that cannot be read", campaign.TemplateName);
    return all;
}

LeagueBonusNow FindLeagueBonus(const std::vector<LeagueBonus>& all, std::string_view action) {
    const platform::Time now = ServiceLocator::Time->GetGameTime(false);
    LeagueBonusNow found;
    for (const LeagueBonus& bonus : all) {
        if (now < bonus.StartsOn || now >= bonus.EndsOn || !IsFor(bonus, action)) continue;
        if (bonus.Requirements &&
            !game::CheckVisibleAndUnlocked(&*bonus.Requirements, *GameState::Player, GameTime::Now()))
            continue;
        found.Factor += double(bonus.Multiplier - 1);
        found.EndsOn = bonus.EndsOn;
    }
    return found;
}

} // namespace client
