#include "modes/solo/journey/SoloJourneyEvent.h"

#include "app/GameState.h"
#include "state/GrantsJson.h"
#include "state/RequirementsJson.h"

namespace client {

namespace {

constexpr int maxLevels = 60;

using SoloConfiguration = SoloJourneyConfiguration;

std::optional<SoloConfiguration::LevelCount> ParseLevelCount(const json::object& raw) {
    const SoloConfiguration::LevelCount parsed{SafeGetInt(raw, "PickChance", -1), SafeGetInt(raw, "Count", -1)};
    return parsed.pickChance >= 0 && parsed.count > 0 && parsed.count <= maxLevels ? std::optional(parsed)
                                                                                   : std::nullopt;
}

std::optional<SoloConfiguration::BoardDifficulty> ParseBoardDifficulty(const json::object& raw) {
    SoloConfiguration::BoardDifficulty parsed{SafeGetInt(raw, "PickChance", -1), SafeGetString(raw, "Difficulty")};
    return parsed.pickChance >= 0 && !parsed.difficulty.empty() ? std::optional(std::move(parsed)) : std::nullopt;
}

std::optional<SoloConfiguration::Config> ParseConfig(const json::object& raw) {
    const auto* requirements = SafeGetList(raw, "Requirements");
    auto counts = ParseJourneyList<SoloConfiguration::LevelCount>(raw, "LevelCounts", &ParseLevelCount);
    auto boards = ParseJourneyList<SoloConfiguration::BoardDifficulty>(raw, "BoardDifficulties", &ParseBoardDifficulty);
    if (!requirements || !counts || counts->empty() || !boards || boards->empty()) return std::nullopt;
    return SoloConfiguration::Config{game::ParseRequirements(*requirements, GameState::Player.get()),
                                     std::move(*counts), std::move(*boards)};
}

/// Returns the rewards of the first reward tier, the only one that journeys use.
std::vector<game::Grant> ParseRewards(const json::object& configuration) {
    std::vector<game::Grant> rewards;
    const auto* structure = SafeGetDict(configuration, "RewardStructure");
    const auto* tiers = structure ? SafeGetList(*structure, "Tiers") : nullptr;
    if (!tiers || tiers->empty() || !tiers->front().is_object()) return rewards;
    const auto& tier = tiers->front().get_object();
    const auto parsedRewards = ParseJsonObject(SafeGetString(tier, "Rewards"));
    const auto* document = parsedRewards ? &*parsedRewards : SafeGetDict(tier, "Rewards");
    const auto* grants = document ? SafeGetList(*document, "Grants") : nullptr;
    for (const json::value& grant : grants ? *grants : json::array())
        if (auto parsed = grant.is_object() ? game::ParseGrant(grant.get_object(), *GameState::Player) : std::nullopt)
            rewards.push_back(std::move(*parsed));
    return rewards;
}

} // namespace

std::optional<SoloJourneyEvent> SoloJourneyEvent::Parse(std::int64_t uniqueId, platform::Time startsOn,
                                                        platform::Time endsOn, const json::object& configuration) {
    const auto document = JourneyDocument::Find(configuration);
    if (!document || document->type != JourneyType::Solo || !GameState::Player || uniqueId == 0) return std::nullopt;
    auto configs = ParseJourneyList<SoloConfiguration::Config>(document->generation, "Configs", &ParseConfig);
    if (!configs || configs->empty()) return std::nullopt;
    return SoloJourneyEvent{uniqueId,
                            startsOn,
                            endsOn,
                            {JourneyRotation::Parse(document->generation, "GeneralConfig"), std::move(*configs)},
                            ParseRewards(configuration)};
}

} // namespace client
