#include "modes/solo/journey/SoloJourneyEvent.h"

#include "app/GameState.h"
#include "platform/core/Log.h"
#include "state/GrantsJson.h"
#include "state/RequirementsJson.h"

namespace client {

namespace {

const platform::Log journeyLog("client.SoloJourneyConfiguration");
constexpr int mostLevels = 60;

/// Each element becomes a T, or there is no list at all.
template <class T> std::optional<std::vector<T>> ParseList(const json::object& raw, const char* key,
                                                           std::optional<T> (*parse)(const json::object&)) {
    const auto* list = SafeGetList(raw, key);
    if (!list || list->empty()) {
        journeyLog.Error("Failed to parse list of {}", key);
        return std::nullopt;
    }
    std::vector<T> all;
    for (const json::value& element : *list) {
        auto one = element.is_object() ? parse(element.get_object()) : std::nullopt;
        if (!one) {
            journeyLog.Error("Failed to parse {} at index {}", key, all.size());
            return std::nullopt;
        }
        all.push_back(std::move(*one));
    }
    return all;
}

using Solo = SoloJourneyConfiguration;

std::optional<Solo::LevelCount> ParseLevelCount(const json::object& raw) {
    const Solo::LevelCount read{SafeGetInt(raw, "PickChance", -1), SafeGetInt(raw, "Count", -1)};
    return read.pickChance >= 0 && read.count > 0 && read.count <= mostLevels ? std::optional(read) : std::nullopt;
}

std::optional<Solo::BoardDifficulty> ParseBoardDifficulty(const json::object& raw) {
    Solo::BoardDifficulty read{SafeGetInt(raw, "PickChance", -1), SafeGetString(raw, "Difficulty")};
    return read.pickChance >= 0 && !read.difficulty.empty() ? std::optional(std::move(read)) : std::nullopt;
}

std::optional<Solo::Config> ParseConfig(const json::object& raw) {
    const auto* requirements = SafeGetList(raw, "Requirements");
    auto counts = ParseList<Solo::LevelCount>(raw, "LevelCounts", &ParseLevelCount);
    auto boards = ParseList<Solo::BoardDifficulty>(raw, "BoardDifficulties", &ParseBoardDifficulty);
    if (!requirements || !counts || !boards) return std::nullopt;
    return Solo::Config{game::ParseRequirements(*requirements, GameState::Player.get()), std::move(*counts),
                        std::move(*boards)};
}

std::optional<Solo::GeneralConfig> ParseGeneralConfig(const json::object& raw) {
    const auto* general = SafeGetDict(raw, "GeneralConfig");
    if (!general) return std::nullopt;
    const Solo::GeneralConfig read{SafeGetDateTime(*general, "FirstEvent"), SafeGetInt(*general, "RecurSeconds", -1),
                                   SafeGetInt(*general, "IndexOffset", -1)};
    if (read.firstEvent != platform::Time() && read.recurSeconds > 0 && read.indexOffset != -1) return read;
    journeyLog.Error("Failed to parse GeneralConfig");
    return std::nullopt;
}

/// The document that says how the journey is made travels as a text.
std::optional<json::object> GenerationOf(const json::object& configuration) {
    const auto* scope = SafeGetDict(configuration, "Scope");
    const auto* journey = scope ? SafeGetDict(*scope, "Journey") : nullptr;
    if (!journey) return std::nullopt;
    auto text = SafeGetString(*journey, "GenerationConfig");
    if (text.empty()) text = SafeGetString(*journey, "SoloGenerationConfig");
    const auto generation = ParseJsonObject(text);
    if (!generation) {
        journeyLog.Error("Null result from decoding json {}", generation.error());
        return std::nullopt;
    }
    return SafeGetString(*generation, "JourneyType") == "Solo" ? std::optional(*generation) : std::nullopt;
}

/// Those of the first tier.
std::vector<game::Grant> ParseRewards(const json::object& configuration) {
    std::vector<game::Grant> rewards;
    const auto* structure = SafeGetDict(configuration, "RewardStructure");
    const auto* tiers = structure ? SafeGetList(*structure, "Tiers") : nullptr;
    if (!tiers || tiers->empty() || !tiers->front().is_object()) return rewards;
    const auto& tier = tiers->front().get_object();
    const auto text = ParseJsonObject(SafeGetString(tier, "Rewards"));
    const auto* document = text ? &*text : SafeGetDict(tier, "Rewards");
    const auto* grants = document ? SafeGetList(*document, "Grants") : nullptr;
    for (const json::value& grant : grants ? *grants : json::array())
        if (auto read = grant.is_object() ? game::ParseGrant(grant.get_object(), *GameState::Player) : std::nullopt)
            rewards.push_back(std::move(*read));
    return rewards;
}

} // namespace

std::optional<SoloJourneyEvent> SoloJourneyEvent::Parse(std::int64_t uniqueId, platform::Time startsOn,
                                                        platform::Time endsOn, const json::object& configuration) {
    const auto generation = GenerationOf(configuration);
    if (!generation || !GameState::Player || uniqueId == 0) return std::nullopt;
    auto configs = ParseList<Solo::Config>(*generation, "Configs", &ParseConfig);
    if (!configs) return std::nullopt;
    return SoloJourneyEvent{uniqueId,
                            startsOn,
                            endsOn,
                            {ParseGeneralConfig(*generation), std::move(*configs)},
                            ParseRewards(configuration)};
}

} // namespace client
