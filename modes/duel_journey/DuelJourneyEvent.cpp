#include "modes/duel_journey/DuelJourneyEvent.h"

#include "app/GameState.h"
#include "match/rules/Match.h"
#include "services/social/events/EventManager.h"
#include "state/LivePlayer.h"
#include "state/RequirementsJson.h"

namespace client {

namespace {

using DuelConfiguration = DuelJourneyConfiguration;

constexpr int maxLevels = 60;

DuelConfiguration::LevelRange ParseRange(const json::object& raw, const char* first = "MinLevel",
                                         const char* last = "MaxLevel") {
    return {SafeGetInt(raw, first), SafeGetInt(raw, last)};
}

std::optional<DuelConfiguration::BotDifficulty> ParseBotDifficulty(const json::object& raw) {
    std::string name = SafeGetString(raw, "BotDifficultyEtid");
    if (!name.starts_with("e_")) name = "e_" + name;
    const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
    if (!record) return std::nullopt;
    return DuelConfiguration::BotDifficulty{ParseRange(raw), record->entity_template_id()};
}

std::optional<DuelConfiguration::LevelPlan> ParseLevelPlan(const json::object& raw) {
    auto bots = ParseJourneyList<DuelConfiguration::BotDifficulty>(raw, "BotDifficulties", &ParseBotDifficulty);
    const int chance = SafeGetInt(raw, "PickChance", -1), levels = SafeGetInt(raw, "NumLevels", -1);
    if (!bots || chance < 0 || levels < 0 || levels > maxLevels) return std::nullopt;
    return DuelConfiguration::LevelPlan{chance, levels, std::move(*bots)};
}

std::optional<DuelConfiguration::BoardDifficulty> ParseBoardDifficulty(const json::object& raw) {
    DuelConfiguration::BoardDifficulty parsed{SafeGetInt(raw, "PickChance", -1), SafeGetString(raw, "Difficulty")};
    return parsed.pickChance >= 0 && !parsed.difficulty.empty() ? std::optional(std::move(parsed)) : std::nullopt;
}

std::optional<DuelConfiguration::Board> ParseBoard(const json::object& raw) {
    auto difficulties =
        ParseJourneyList<DuelConfiguration::BoardDifficulty>(raw, "BoardDifficulties", &ParseBoardDifficulty);
    if (!difficulties) return std::nullopt;
    return DuelConfiguration::Board{ParseRange(raw), std::move(*difficulties)};
}

std::optional<DuelConfiguration::ReviveCost> ParseReviveCost(const json::object& raw) {
    const int coins = SafeGetInt(raw, "CoinCost", -1);
    if (coins < 0) return std::nullopt;
    return DuelConfiguration::ReviveCost{ParseRange(raw, "MinLevelsLeft", "MaxLevelsLeft"), coins};
}

std::optional<DuelConfiguration::LevelRules> ParseLevelRules(const json::object& raw) {
    auto levels = ParseJourneyList<DuelConfiguration::LevelPlan>(raw, "Levels", &ParseLevelPlan);
    auto boards = ParseJourneyList<DuelConfiguration::Board>(raw, "Boards", &ParseBoard);
    if (!levels || !boards) return std::nullopt;
    return DuelConfiguration::LevelRules{std::move(*levels), std::move(*boards)};
}

/// Parses an override. Returns an empty override instead of none if the data is invalid, since players' records refer
/// to overrides by index.
std::optional<DuelConfiguration::Override> ParseOverride(const json::object& raw) {
    DuelConfiguration::Override parsed{.levelRules = ParseLevelRules(raw).value_or(DuelConfiguration::LevelRules())};
    if (const auto* requirements = SafeGetList(raw, "Requirements"))
        parsed.requirements = game::ParseRequirements(*requirements, GameState::Player.get());
    return parsed;
}

} // namespace

std::optional<DuelConfiguration> DuelConfiguration::Parse(const json::object& generation) {
    if (SafeGetString(generation, "SeedSource") != "EventId") {
        journeyDocumentLog.Error("Failed to parse SeedSource");
        return std::nullopt;
    }
    auto levelRules = ParseLevelRules(generation);
    auto costs = ParseJourneyList<ReviveCost>(generation, "ReviveCosts", &ParseReviveCost);
    if (!levelRules || levelRules->levels.empty() || !costs) return std::nullopt;
    DuelConfiguration parsed{.bosses = JourneyRotation::Parse(generation, "BossConfig"),
                             .levelRules = std::move(*levelRules),
                             .reviveCosts = std::move(*costs)};
    if (generation.contains("OverrideConfigs"))
        parsed.overrides =
            ParseJourneyList<Override>(generation, "OverrideConfigs", &ParseOverride).value_or(std::vector<Override>());
    return parsed;
}

const DuelConfiguration::LevelRules& DuelConfiguration::LevelRulesAt(int index) const {
    const bool isOverride =
        index >= 0 && index < int(overrides.size()) && !overrides[size_t(index)].levelRules.levels.empty();
    return isOverride ? overrides[size_t(index)].levelRules : levelRules;
}

std::optional<DuelJourneyEvent> DuelJourneyEvent::Parse(const EventInstance& event) {
    if (event.Type != EventType::Journey || !GameState::Player) return std::nullopt;
    const auto document = JourneyDocument::Find(event.Configuration);
    if (!document || document->type != JourneyType::Duel) return std::nullopt;
    auto config = DuelJourneyConfiguration::Parse(document->generation);
    const auto& tiers = event.PrizeTiers;
    if (!config || tiers.empty()) return std::nullopt;
    return DuelJourneyEvent{event.UniqueId, event.StartsOn, event.EndsOn, std::move(*config), tiers.front().Rewards};
}

std::optional<DuelJourneyEvent> DuelJourneyEvent::CreateFirst(const game::DuelJourneyLocalComponent& tuning,
                                                              platform::Time startsOn) {
    if (tuning.ftue_generation_config().empty()) return std::nullopt;
    const auto document = JourneyDocument::Parse(tuning.ftue_generation_config());
    auto config = document ? DuelJourneyConfiguration::Parse(document->generation) : std::nullopt;
    const auto prize = EventRewardTier::Parse(0, {{"ThresholdType", 0}, {"Rewards", tuning.ftue_rewards_config()}});
    if (!config || !prize) return std::nullopt;
    return DuelJourneyEvent{firstJourneyId, startsOn, startsOn + std::chrono::seconds(tuning.ftue_duration()),
                            std::move(*config), prize->Rewards};
}

} // namespace client
