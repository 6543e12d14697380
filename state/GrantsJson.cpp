#include "state/GrantsJson.h"

#include "platform/core/Log.h"
#include "state/JsonEnum.h"

namespace game {

namespace json = boost::json;

namespace {

/// Logs why parsing failed, and returns none.
template <class... Values> std::nullopt_t Fail(fmt::format_string<Values...> text, Values&&... values) {
    logger.Error("{}", fmt::format(text, std::forward<Values>(values)...));
    return std::nullopt;
}

bool Expires(GrantType type) { return type == ExpiringResourceGrant || type == DiscountedResourceGrant; }

std::optional<LootTableOutcome> ParseOutcome(const json::object& raw, const LivePlayer& player) {
    LootTableOutcome outcome;
    outcome.set_weight(client::SafeGetInt(raw, "Weight"));
    if (outcome.weight() < 1) return Fail("Failed to parse loot table outcome, invalid weight");
    const auto* grants = client::SafeGetList(raw, "Grants");
    if (!grants) return Fail("Failed to parse loot table outcome, no grants present");
    for (const auto& value : *grants) {
        const auto* object = value.if_object();
        if (!object) return Fail("Failed to parse grant in loot table outcome, was not a dictionary");
        auto grant = ParseGrant(*object, player);
        if (!grant) return Fail("Failed to parse grant in loot table outcome");
        *outcome.add_grants() = std::move(*grant);
    }
    return outcome;
}

std::optional<LootTableRoll> ParseRoll(const json::object& raw, const LivePlayer& player) {
    LootTableRoll roll;
    roll.set_roll_count(std::max(1, client::SafeGetInt(raw, "RollCount")));
    const std::string type = client::SafeGetString(raw, "RollType", "Weighted");
    const auto rollType = type.empty() ? std::optional(Weighted) : ParseEnum<LootTableRollType>(type);
    if (!rollType) return Fail("Failed to parse loot table roll type type {}", type);
    roll.set_roll_type(*rollType);
    const auto* outcomes = client::SafeGetList(raw, "Outcomes");
    if (!outcomes || outcomes->empty()) return Fail("Failed to parse loot table roll, no outcomes present");
    for (const auto& value : *outcomes) {
        const auto* object = value.if_object();
        if (!object) return Fail("Failed to parse loot table roll, an outcome was not a dictionary");
        auto outcome = ParseOutcome(*object, player);
        if (!outcome) return Fail("Failed to parse loot table roll, failed to parse ");
        *roll.add_outcomes() = std::move(*outcome);
    }
    return roll;
}

json::object ToJson(const LootTableOutcome& outcome) {
    json::array grants;
    for (const Grant& grant : outcome.grants()) grants.push_back(game::ToJson(grant));
    return {{"Weight", outcome.weight()}, {"Grants", std::move(grants)}};
}

json::object ToJson(const LootTableRoll& roll) {
    json::array outcomes;
    for (const LootTableOutcome& outcome : roll.outcomes()) outcomes.push_back(ToJson(outcome));
    return {{"RollCount", roll.roll_count()},
            {"RollType", LootTableRollType_Name(roll.roll_type())},
            {"Outcomes", std::move(outcomes)}};
}

} // namespace

std::optional<Grant> ParseGrant(const json::object& raw, const LivePlayer& player) {
    const std::string typeName = client::SafeGetString(raw, "grantType");
    if (typeName.empty()) return Fail("Couldn't find a grant type");
    const auto type = ParseEnum<GrantType>(typeName);
    if (!type) return Fail("Failed to parse grant type {}", typeName);

    const EntityTemplate* subject = nullptr;
    if (*type != LootGrant) {
        const std::string name = client::SafeGetString(raw, "grantSubjectId");
        if (name.empty()) return Fail("Grant had no etid");
        subject = player.Templates().GetEntityTemplateByNameThisIsExpensive(name);
        if (!subject) subject = player.Templates().GetEntityTemplateByNameThisIsExpensive("e_" + name);
        if (!subject) return Fail("Couldn't find a reward et by id {}", name);
    }
    const int amount = client::SafeGetInt(raw, "grantAmount", -1);
    if (amount < 0) return Fail("No grant amount in reward tier found");

    Grant grant;
    if (*type == LootGrant) {
        const auto* loot = client::SafeGetDict(raw, "loot");
        if (!loot) return Fail("No loot in grant found");
        auto table = ParseLootTable(*loot, player);
        if (!table) return Fail("Reward tier failed to parse loot grant");
        *grant.mutable_loot() = std::move(*table);
    } else if (*type == ResourceGrant || Expires(*type)) {
        grant.set_grant_subject_id(subject->entity_template_id());
        if (Expires(*type)) grant.set_expiring_seconds(client::SafeGetInt(raw, "expiringSeconds"));
    } else {
        logger.Error("Parsed unsupported grant type {}", typeName);
        // Returns an empty grant instead of an error, so that the other rewards in the list are still given.
        return grant;
    }
    grant.set_grant_type(*type);
    grant.set_grant_amount(amount);
    return grant;
}

std::optional<LootTableComponent> ParseLootTable(const json::object& raw, const LivePlayer& player) {
    LootTableComponent table;
    const auto* rolls = client::SafeGetList(raw, "Rolls");
    if (!rolls) return table;
    for (const auto& value : *rolls) {
        const auto* object = value.if_object();
        if (!object) return Fail("Failed to parse loot table component, roll was not an object");
        auto roll = ParseRoll(*object, player);
        if (!roll) return Fail("Failed to parse loot table component - failed to prase roll");
        *table.add_rolls() = std::move(*roll);
    }
    return table;
}

json::object ToJson(const Grant& grant) {
    json::object raw{{"grantType", GrantType_Name(grant.grant_type())}, {"grantAmount", grant.grant_amount()}};
    if (grant.has_loot()) raw["loot"] = ToJson(grant.loot());
    if (grant.grant_type() == ResourceGrant || Expires(grant.grant_type()))
        raw["grantSubjectId"] = grant.grant_subject();
    if (Expires(grant.grant_type())) raw["expiringSeconds"] = grant.expiring_seconds();
    return raw;
}

json::object ToJson(const LootTableComponent& table) {
    json::array rolls;
    for (const LootTableRoll& roll : table.rolls()) rolls.push_back(ToJson(roll));
    return {{"Rolls", std::move(rolls)}};
}

} // namespace game
