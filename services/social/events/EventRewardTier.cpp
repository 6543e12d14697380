#include "services/social/events/EventRewardTier.h"

#include "app/GameState.h"
#include "platform/core/Log.h"
#include "state/GrantsJson.h"

namespace client {

namespace {

std::nullopt_t Fail(std::string_view why) {
    logger.Error("{}", why);
    return std::nullopt;
}

/// Returns the rewards. The service sends them as a JSON object, or as a text that contains one.
std::optional<json::object> RewardsOf(const json::object& raw) {
    if (const json::object* rewards = SafeGetDict(raw, "Rewards")) return *rewards;
    const std::string text = SafeGetString(raw, "Rewards");
    if (text.empty()) return Fail("No rewards provided");
    auto rewards = ParseJsonObject(text);
    if (!rewards) return Fail("Null result from decoding json " + text);
    return std::move(*rewards);
}

std::optional<game::Grant> ReadGrant(const json::object& raw) {
    if (SafeGetString(raw, "grantType") != game::GrantType_Name(game::LeagueScoreGrant))
        return game::ParseGrant(raw, *GameState::Player);
    game::Grant grant;
    grant.set_grant_type(game::LeagueScoreGrant);
    grant.set_grant_subject(SafeGetString(raw, "grantSubject"));
    if (grant.grant_subject().empty()) return Fail("No grant subject for league score grant found");
    return grant;
}

} // namespace

std::optional<EventRewardTier> EventRewardTier::Parse(int tierNum, const json::object& raw) {
    EventRewardTier tier{.TierNum = tierNum,
                         .ThresholdType = SafeGetInt(raw, "ThresholdType", -1),
                         .StartThreshold = SafeGetInt(raw, "StartThreshold", -1),
                         .EndThreshold = SafeGetInt(raw, "EndThreshold", -1),
                         .IconPrefab = SafeGetString(raw, "Presentation"),
                         .IconPrefab2 = SafeGetString(raw, "Presentation2")};
    if (tier.ThresholdType < 0) return Fail("Event reward tier missing threshold type");
    const auto rewards = RewardsOf(raw);
    if (!rewards) return std::nullopt;
    tier.HideQuantity = SafeGetBool(*rewards, "HideQuantity");
    const json::array* grants = SafeGetList(*rewards, "Grants");
    if (!grants) return Fail("No grants found");
    for (const json::value& entry : *grants) {
        if (!entry.is_object()) return Fail("Non object grant found");
        auto grant = ReadGrant(entry.get_object());
        if (!grant) return std::nullopt;
        tier.Rewards.push_back(std::move(*grant));
    }
    return tier;
}

} // namespace client
