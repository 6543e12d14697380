#include "state/LootTables.h"

#include "content/TestTemplates.h"
#include "platform/core/Log.h"
#include "state/GrantsJson.h"
#include "state/RandomManager.h"
#include "state/Resources.h"

#include <gtest/gtest.h>

namespace game {

namespace {

LootTableComponent Table(const std::string& json) {
    LootTableComponent table;
    const auto read = google::protobuf::util::JsonStringToMessage(json, &table);
    if (!read.ok()) throw std::runtime_error(read.ToString());
    return table;
}

std::string Print(std::span<const Grant> grants) {
    std::string text;
    for (const Grant& grant : grants) text += fmt::format("{}x{} ", grant.grant_subject_id(), grant.grant_amount());
    return text;
}
} // namespace

class LootTablesTest : public testing::Test {
protected:
    static constexpr int tea = 7, biscuit = 8, nested = 20, endless = 21;

    LootTablesTest() {
        for (const auto& [etid, name] : {std::pair(tea, "e_tea"), std::pair(biscuit, "e_biscuit")})
            templates->Add(etid, name, R"({"resource": {"storage": "WalletStorageLocation", "maxValue": 1000}})");
        templates->Add(nested, "e_nested", R"({"lootTable": {"rolls": [{"rollCount": 1, "rollType": "All", "outcomes": [
            {"grants": [{"grantType": "ResourceGrant", "grantSubjectId": 7, "grantAmount": 2}]},
            {"grants": [{"grantType": "ResourceGrant", "grantSubjectId": 7, "grantAmount": 100}],
             "requirements": {"unlock": [{"requirementType": "Unachieveable"}]}}]}]}})");
        templates->Add(endless, "e_endless", R"({"lootTable": {"rolls": [{"rollCount": 1, "rollType": "All",
            "outcomes": [{"grants": [{"grantSubjectId": 21, "grantAmount": 1}]}]}]}})");
        player.record.set_global_rng_seed(1);
    }

    /// Makes `roll` the next random number of this stream. To do so, stores the number from which the generator
    /// computes `roll`.
    void SetNext(const std::string& stream, std::uint32_t roll) {
        // Reverses the three steps of the random number generator.
        for (int shift : {5, 10, 20}) roll ^= roll << shift;
        roll ^= roll >> 17;
        for (int shift : {13, 26}) roll ^= roll << shift;
        (*player.record.mutable_rng_state())[stream] = roll;
        reloaded = std::make_unique<LivePlayer>(templates, player.record);
    }

    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2));
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
    std::unique_ptr<LivePlayer> reloaded;
};

TEST_F(LootTablesTest, StreamsContinueAfterLoading) {
    auto& dice = player.Get<RandomManager>();
    client::Xorshift global(1);
    const std::uint32_t first = global.Generate();
    EXPECT_EQ(dice.RollRaw("LootTables"), client::Xorshift(first + 1).Generate());
    EXPECT_EQ(player.record.global_rng_seed(), first);

    LivePlayer loaded(templates, player.record);
    EXPECT_EQ(loaded.Get<RandomManager>().RollRaw("LootTables"), dice.RollRaw("LootTables"));
    EXPECT_EQ(loaded.Get<RandomManager>().RollRaw("new"), dice.RollRaw("new"));

    (*player.record.mutable_rng_state())["zero"] = 0;
    EXPECT_NE(dice.RollRaw("zero"), 0) << "a generator with the state 0 would only produce zeros";

    RandomManager withoutPlayer(7);
    EXPECT_EQ(withoutPlayer.RollRaw("Default"), client::Xorshift(7).Generate());
    EXPECT_EQ(withoutPlayer.RollRaw("names"), client::Xorshift(8).Generate());
}

TEST_F(LootTablesTest, NegativeRollsGiveValidResults) {
    struct {
        std::uint32_t roll;
        int range;
        std::uint32_t result;
    } cases[] = {{4294967286u, 10, 0}, {4294967286u, 6, 4},           {4294967286u, 0, 10},
                 {4294967286u, -1, 0}, {0x80000000u, 0, 0x80000000u}, {17, 10, 7}};
    for (const auto& c : cases) EXPECT_EQ(RandomManager::Reduce(c.roll, c.range), c.result) << c.roll << ' ' << c.range;
    auto& dice = player.Get<RandomManager>();
    for (int i = 0; i < 100; ++i) {
        const int roll = dice.RollInclusive(1, 6);
        EXPECT_TRUE(roll >= 1 && roll <= 6) << roll;
    }
}

TEST_F(LootTablesTest, EachKindOfRollPicksItsOutcomes) {
    const auto table = [](const char* type) {
        return Table(fmt::format(R"({{"rolls": [{{"rollCount": 1, "rollType": "{}", "outcomes": [
            {{"weight": 5, "chance": 0.05, "grants": [{{"grantType": 1, "grantSubjectId": 7, "grantAmount": 1}}]}},
            {{"weight": 0, "chance": 0.03, "grants": [{{"grantType": 1, "grantSubjectId": 7, "grantAmount": 2}}]}},
            {{"weight": 10, "chance": 0, "grants": [{{"grantType": 1, "grantSubjectId": 7, "grantAmount": 3}}]}}]}}]}})",
                                 type));
    };
    struct {
        const char* type;
        std::uint32_t roll;
        const char* picked;
    } cases[] = {{"Weighted", 16 + 4, "7x1 "}, {"Weighted", 16 + 5, "7x2 "}, {"Weighted", 16 + 6, "7x3 "},
                 {"Uniform", 4, "7x2 "},       {"All", 1, "7x1 7x2 7x3 "},   {"UnknownRollType", 1, ""}};
    for (const auto& c : cases) {
        SetNext("LootTables", c.roll);
        EXPECT_EQ(Print(ProcessLootTable(*reloaded, table(c.type), now).ResourceGrants), c.picked)
            << c.type << ' ' << c.roll;
    }
    auto one = table("Chance");
    one.mutable_rolls(0)->mutable_outcomes()->DeleteSubrange(1, 2);
    for (const bool above : {false, true}) {
        SetNext("LootTables", std::uint32_t((above ? .051 : .049) * 0x1p31));
        EXPECT_EQ(ProcessLootTable(*reloaded, one, now).ResourceGrants.empty(), above);
    }

    Grant seen;
    seen.set_grant_subject_id(tea);
    seen.set_grant_amount(2);
    EXPECT_EQ(Print(ProcessLootTable(player, table("All"), now, {.exclude = {&seen, 1}}).ResourceGrants), "7x1 7x3 ");
}

TEST_F(LootTablesTest, TablesMayContainOtherTables) {
    Grant grant;
    grant.set_grant_type(LootGrant);
    grant.set_grant_amount(2);
    *grant.mutable_loot() = Table(R"({"rolls": [{"rollCount": 1, "rollType": "All", "outcomes": [{"grants": [
        {"grantSubjectId": 20, "grantAmount": 3}, {"grantType": "ResourceGrant", "grantSubjectId": 8, "grantAmount": 1},
        {"grantType": "LootTableGrant", "grantSubjectId": 20, "grantAmount": 1}]}]}]})");
    GrantResult result;
    ProcessGrant(player, grant, now, GrantContextType::LootTable, result);
    EXPECT_EQ(GetResourceValue(player, tea, now), 12);
    EXPECT_EQ(GetResourceValue(player, biscuit, now), 2);
    EXPECT_EQ(result.AllGrants.size(), 8);
    EXPECT_EQ(Print(result.Flattened()), "7x12 8x2 ");
    ProcessGrant(player, MakeGrant(LootTableGrant, nested, 3), now, GrantContextType::LootTable, result);
    EXPECT_EQ(GetResourceValue(player, tea, now), 12 + 3 * 2);
    *grant.mutable_loot() = Table(R"({"rolls": [{"rollCount": 1, "rollType": "All", "outcomes": [{"grants": [
        {"grantType": "ExpiringResourceGrant", "grantSubjectId": 8, "grantAmount": 1, "expiringSeconds": 60}]}]}]})");
    ProcessGrant(player, grant, now, GrantContextType::LootTable, result);
    EXPECT_EQ(GetExpiringResourceValue(player, biscuit, now).count, 2);

    platform::LogRecorder log;
    EXPECT_TRUE(ProcessLootTable(player, endless, now)->ResourceGrants.empty());
    EXPECT_EQ(log.Count("leads back to itself"), 1);
    EXPECT_FALSE(ProcessLootTable(player, tea, now));
}

TEST_F(LootTablesTest, FillingDealsNewGrantsFirst) {
    const auto table = Table(R"({"rolls": [{"rollCount": 0, "rollType": "Uniform", "outcomes": [
        {"grants": [{"grantType": 1, "grantSubjectId": 7, "grantAmount": 1}]},
        {"grants": [{"grantType": 1, "grantSubjectId": 7, "grantAmount": 2}]},
        {"grants": [{"grantType": 6, "grantSubjectId": 8, "grantAmount": 3}]},
        {"grants": [{"grantType": 1, "grantSubjectId": 7, "grantAmount": 4}]}]}]})");
    Grant avoid;
    avoid.set_grant_subject_id(tea);
    avoid.set_grant_amount(4);
    const auto dealt = FillFromLootTable(player, table, 3, {&avoid, 1}, now);
    EXPECT_EQ(dealt.OtherGrants.size(), 1);
    std::set<int> amounts;
    for (const Grant& grant : dealt.ResourceGrants) amounts.insert(grant.grant_amount());
    EXPECT_EQ(amounts, (std::set{1, 2}));

    const auto more = FillFromLootTable(player, table, 9, {&avoid, 1}, now);
    EXPECT_EQ(more.ResourceGrants.size() + more.OtherGrants.size(), 9);
    EXPECT_TRUE(FillFromLootTable(player, LootTableComponent(), 5, {}, now).ResourceGrants.empty());
}

TEST_F(LootTablesTest, RewardsAreReadFromAndWrittenAsJson) {
    const auto parse = [&](std::string_view text) { return ParseGrant(*client::ParseJsonObject(text), player); };
    const auto grant = parse(R"({"grantType": "LootGrant", "grantAmount": 2, "loot": {"Rolls": [{"Outcomes": [
        {"Weight": 3, "Grants": [{"grantType": "ExpiringResourceGrant", "grantSubjectId": "e_tea", "grantAmount": 4,
                                  "expiringSeconds": 60}]}]}]}})");
    ASSERT_TRUE(grant);
    const LootTableRoll& roll = grant->loot().rolls(0);
    EXPECT_EQ(roll.roll_type(), Weighted);
    EXPECT_EQ(roll.roll_count(), 1);
    EXPECT_EQ(roll.outcomes(0).grants(0).grant_subject_id(), tea);
    EXPECT_EQ(roll.outcomes(0).grants(0).expiring_seconds(), 60);
    EXPECT_EQ(
        boost::json::serialize(ToJson(grant->loot())),
        R"({"Rolls":[{"RollCount":1,"RollType":"Weighted","Outcomes":[{"Weight":3,"Grants":[)"
        R"({"grantType":"ExpiringResourceGrant","grantAmount":4,"grantSubjectId":"","expiringSeconds":60}]}]}]})");

    EXPECT_EQ(parse(R"({"grantType": "CounterGrant", "grantSubjectId": "e_tea", "grantAmount": 1})")->grant_type(),
              UnknownGrant);
    const std::pair<const char*, const char*> faults[] = {
        {R"({"grantType": "resourcegrant"})", "Failed to parse grant type resourcegrant"},
        {R"({"grantType": "ResourceGrant", "grantSubjectId": "e_wine"})", "Couldn't find a reward et by id e_wine"},
        {R"({"grantType": "ResourceGrant", "grantSubjectId": "e_tea"})", "No grant amount in reward tier found"},
        {R"({"grantType": "LootGrant", "grantAmount": 1, "loot": {"Rolls": [{"RollType": "weighted"}]}})",
         "Failed to parse loot table roll type type weighted"}};
    for (const auto& [text, message] : faults) {
        platform::LogRecorder log;
        EXPECT_FALSE(parse(text)) << text;
        EXPECT_EQ(log.Count(message), 1) << message;
    }
}

} // namespace game
