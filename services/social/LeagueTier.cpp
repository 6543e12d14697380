#include "services/social/LeagueTier.h"

#include "platform/core/Log.h"

namespace client {

namespace {

std::nullopt_t Fail(const char* why) {
    logger.Error("Failed to parse league tier, {}", why);
    return std::nullopt;
}

} // namespace

const EventRewardTier* LeagueTier::PrizeFor(int place) const {
    const auto found = std::ranges::find_if(
        Prizes, [&](const auto& prize) { return prize.StartThreshold <= place && place <= prize.EndThreshold; });
    return found == Prizes.end() ? nullptr : &*found;
}

LeagueStep::LeagueStep(const std::string& leagueId) : family(leagueId.substr(0, leagueId.find_first_of("0123456789"))) {
    const std::string number = leagueId.substr(family.size());
    const bool hasSteps = !family.empty() && family != "Champion";
    step = !hasSteps ? 0 : number == "2" ? 2 : number == "3" ? 3 : 1;
}

std::optional<LeagueTier> LeagueTier::Parse(const json::object& raw) {
    LeagueTier tier{.Id = SafeGetString(raw, "Id"),
                    .StayCount = SafeGetInt(raw, "StayCount"),
                    .PromotionCount = SafeGetInt(raw, "PromotionCount"),
                    .DemotionCount = SafeGetInt(raw, "DemotionCount"),
                    .BonusRewardPercentage = SafeGetFloat(raw, "BonusRewardPercentage"),
                    .TintColor = SafeGetString(raw, "TintColor")};
    if (tier.Id.empty()) return Fail("no tier ID was provided");
    if (tier.StayCount + tier.PromotionCount + tier.DemotionCount < 1) return Fail("zero movement");
    const json::object* rewards = SafeGetDict(raw, "Rewards");
    if (!rewards) return Fail("no rewards structure present");
    const json::array* prizes = SafeGetList(*rewards, "Tiers");
    for (const json::value& entry : prizes ? *prizes : json::array()) {
        auto prize =
            entry.is_object() ? EventRewardTier::Parse(int(tier.Prizes.size()), entry.get_object()) : std::nullopt;
        if (!prize) return Fail("reward structure failed to parse");
        tier.Prizes.push_back(std::move(*prize));
    }
    return tier;
}

} // namespace client
