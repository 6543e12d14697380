#include "modes/duel_journey/DuelJourneyEvent.h"

#include "app/GameState.h"
#include "match/rules/Match.h"
#include "services/social/events/EventManager.h"
#include "state/LivePlayer.h"
#include "state/RequirementsJson.h"

namespace client {

namespace {

using Duel = DuelJourneyConfiguration;

constexpr int maxLevels = 60;

Duel::LevelRange ParseRange(const json::object& raw, const char* first = "MinLevel", const char* last = "MaxLevel") {
    return {SafeGetInt(raw, first), SafeGetInt(raw, last)};
}

std::optional<Duel::BotDifficulty> ParseBotDifficulty(const json::object& raw) {
    std::string name = SafeGetString(raw, "BotDifficultyEtid");
    if (!name.starts_with("e_")) name = "e_" + name;
    const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
    if (!record) return std::nullopt;
    return Duel::BotDifficulty{ParseRange(raw), record->entity_template_id()};
}

std::optional<Duel::LevelPlan> ParseLevelPlan(const json::object& raw) {
    auto bots = ParseJourneyList<Duel::BotDifficulty>(raw, "BotDifficulties", &ParseBotDifficulty);
    const int chance = SafeGetInt(raw, "PickChance", -1), levels = SafeGetInt(raw, "NumLevels", -1);
    if (!bots || chance < 0 || levels < 0 || levels > maxLevels) return std::nullopt;
    return Duel::LevelPlan{chance, levels, std::move(*bots)};
}

std::optional<Duel::BoardDifficulty> ParseBoardDifficulty(const json::object& raw) {
    Duel::BoardDifficulty parsed{SafeGetInt(raw, "PickChance", -1), SafeGetString(raw, "Difficulty")};
    return parsed.pickChance >= 0 && !parsed.difficulty.empty() ? std::optional(std::move(parsed)) : std::nullopt;
}

std::optional<Duel::Board> ParseBoard(const json::object& raw) {
    auto difficulties = ParseJourneyList<Duel::BoardDifficulty>(raw, "BoardDifficulties", &ParseBoardDifficulty);
    if (!difficulties) return std::nullopt;
    return Duel::Board{ParseRange(raw), std::move(*difficulties)};
}

std::optional<Duel::ReviveCost> ParseReviveCost(const json::object& raw) {
    const int coins = SafeGetInt(raw, "CoinCost", -1);
    if (coins < 0) return std::nullopt;
    return Duel::ReviveCost{ParseRange(raw, "MinLevelsLeft", "MaxLevelsLeft"), coins};
}

std::optional<Duel::Lists> ParseLists(const json::object& raw) {
    auto levels = ParseJourneyList<Duel::LevelPlan>(raw, "Levels", &ParseLevelPlan);
    auto boards = ParseJourneyList<Duel::Board>(raw, "Boards", &ParseBoard);
    if (!levels || !boards) return std::nullopt;
    return Duel::Lists{std::move(*levels), std::move(*boards)};
}

/// If the level rules are invalid, returns an override with empty ones. An invalid override must not be left out, since
/// players' records refer to overrides by index.
std::optional<Duel::Override> ParseOverride(const json::object& raw) {
    Duel::Override parsed{.lists = ParseLists(raw).value_or(Duel::Lists())};
    if (const auto* requirements = SafeGetList(raw, "Requirements"))
        parsed.requirements = game::ParseRequirements(*requirements, GameState::Player.get());
    return parsed;
}

} // namespace

std::optional<Duel> Duel::Parse(const json::object& generation) {
    if (SafeGetString(generation, "SeedSource") != "EventId") {
        journeyDocumentLog.Error("Failed to parse SeedSource");
        return std::nullopt;
    }
    auto lists = ParseLists(generation);
    auto costs = ParseJourneyList<ReviveCost>(generation, "ReviveCosts", &ParseReviveCost);
    if (!lists || lists->levels.empty() || !costs) return std::nullopt;
    Duel parsed{.bosses = JourneyRotation::Parse(generation, "BossConfig"),
                .lists = std::move(*lists),
                .reviveCosts = std::move(*costs)};
    if (generation.contains("OverrideConfigs"))
        parsed.overrides =
            ParseJourneyList<Override>(generation, "OverrideConfigs", &ParseOverride).value_or(std::vector<Override>());
    return parsed;
}

const Duel::Lists& Duel::ListsOf(int index) const {
    const bool isOverride =
        index >= 0 && index < int(overrides.size()) && !overrides[size_t(index)].lists.levels.empty();
    return isOverride ? overrides[size_t(index)].lists : lists;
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
