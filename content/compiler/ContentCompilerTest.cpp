#include "content/compiler/ContentCompiler.h"

#include "app/util/GameFile.h"
#include "app/util/HashUtils.h"
#include "app/util/TempFolder.h"
#include "content/compiler/EditorContent.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {

struct ContentCompilerTest : testing::Test {
    TempFolder folder;

    void Write(const std::string& name, std::string_view rest) {
        const auto text = fmt::format(R"({{"entityTemplateId": "e_{}", {}}})", name, rest);
        EXPECT_TRUE(WriteAllText(folder / "sources" / (name + ".json"), text));
    }
    std::expected<game::ContentSet, std::string> Compile() {
        const auto ids = ContentIds::Read(folder / "ids.tsv");
        if (!ids) return std::unexpected(ids.error());
        auto sources = ReadContentSources(folder / "sources", *ids);
        if (!sources) return std::unexpected(sources.error());
        return CompileContent(std::move(*sources), platform::UnixEpoch);
    }
    void SetUp() override {
        std::filesystem::create_directory(folder / "sources");
        EXPECT_TRUE(WriteAllText(folder / "ids.tsv", "e_a\t1\ne_b\t2\ne_c\t3\ne_d\t4\n"));
    }
};

TEST_F(ContentCompilerTest, ChildrenInheritMissingFields) {
    Write("a", R"("inherits": "e_b", "components": {"resource": {"maxValue": 5}})");
    Write("b",
          R"("inherits": "e_c", "components": {"resource": {"initialValues": [{"value": 1}]}}, "tags": ["Resource"])");
    Write("c", R"("components": {"resource": {"maxValue": 9, "minValue": 2, "initialValues": [{}, {}]}},
                  "tags": ["Abstract"])");
    Write("d", R"("components": {"globalTuning": {"fastMatchBotDifficulties": ["e_a", "e_c"]}})");
    const auto set = Compile();
    ASSERT_TRUE(set) << set.error();

    const auto& child = set->entity_templates().at(1);
    EXPECT_EQ(child.inherits(), 2);
    EXPECT_EQ(child.components().resource().max_value(), 5);
    EXPECT_EQ(child.components().resource().min_value(), 2);
    EXPECT_EQ(child.components().resource().initial_values_size(), 1);
    EXPECT_THAT(child.tags(), testing::ElementsAre(game::Resource, game::ResourceWithIV));
    EXPECT_FALSE(child.components().derived().is_abstract());
    EXPECT_TRUE(set->entity_templates().at(3).components().derived().is_abstract());
    EXPECT_THAT(set->entity_templates().at(4).components().global_tuning().fast_match_bot_difficulties(),
                testing::ElementsAre(1, 3));

    const auto& index = set->index();
    EXPECT_EQ(index.entity_id_to_name().at(2), "e_b");
    EXPECT_THAT(index.entity_template_by_tag().at("ResourceWithIv").entity_template_ids(),
                testing::ElementsAre(3, 2, 1));
}

TEST_F(ContentCompilerTest, EqualContentHasTheSameVersion) {
    for (const char* name : {"a", "b", "c", "d"}) Write(name, R"("components": {}, "tags": ["Resource", "Feature"])");
    const auto versionAt = [&](int hours) {
        auto set = Compile().value();
        set.mutable_index()->mutable_built_on()->set_seconds(hours * 3600);
        return VersionOf("1.2.000", std::move(set));
    };
    const std::string first = versionAt(1);
    EXPECT_TRUE(first.starts_with("1.2."));
    EXPECT_EQ(versionAt(2), first);
    Write("d", R"("components": {}, "tags": ["Resource"])");
    EXPECT_NE(versionAt(2), first);
}

TEST_F(ContentCompilerTest, LevelsAndStagesKnowTheirNeighbours) {
    Write("a", R"("components": {"wordLevelReference": {"levelId": 5}})");
    Write("b", R"("components": {"wordLevelReference": {"levelId": 1}})");
    Write("c", R"("components": {"wordLevelReference": {"levelId": 3}})");
    Write("d", R"("components": {"wordStage": {"wordLevels": ["e_a", "e_c"]}})");
    const auto set = Compile();
    ASSERT_TRUE(set) << set.error();
    const auto& middle = set->entity_templates().at(3).components().derived();
    EXPECT_EQ(middle.prev_word_level_id(), 2);
    EXPECT_EQ(middle.next_word_level_id(), 1);
    EXPECT_EQ(middle.word_level_stage_parent(), 4);
    EXPECT_EQ(set->entity_templates().at(1).components().derived().next_word_level_id(), 0);
    EXPECT_EQ(set->entity_templates().at(2).components().derived().word_level_stage_parent(), 0);
}

TEST_F(ContentCompilerTest, ErrorsNameTheFileAndTheRecord) {
    const char* const valid = R"("components": {})";
    const struct {
        const char *a, *b, *error, *file = "a.json";
    } cases[] = {
        {R"("components": {"resource": {"maxValeu": 5}})", valid, "maxValeu"},
        {R"("compnents": {})", valid, "compnents"},
        {R"("tags": [])", valid, "no components"},
        {R"("components": {}, "inherits": "e_x")", valid, "e_x, which does not exist"},
        {R"("components": {}, "inherits": "e_a")", valid, "inherits from itself"},
        {R"("components": {}, "inherits": "e_b")", R"("components": {}, "inherits": "e_a")", "inherits from itself",
         "b.json"},
        {R"("components": 3, "inherits": "e_b")", R"("components": {"asset": {}})", "plain value"},
        {R"("components": {)", valid, "a.json"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.error);
        Write("a", c.a);
        Write("b", c.b);
        const auto set = Compile();
        ASSERT_FALSE(set);
        EXPECT_THAT(set.error(), testing::AllOf(testing::HasSubstr(c.error), testing::HasSubstr(c.file)));
    }
    Write("a", valid);
    std::filesystem::copy_file(folder / "sources/a.json", folder / "sources/copy.json");
    EXPECT_THAT(Compile().error(), testing::HasSubstr("copy.json: Duplicate entity template name e_a"));
}

TEST(SchemaTest, HasItsOwnHash) { EXPECT_NE(HashSchema(), CreateMD5OfBytes("")); }

TEST_F(ContentCompilerTest, IdsOfNamesOutsideTheTableAreStable) {
    EXPECT_TRUE(WriteAllText(folder / "ids.tsv", "e_a\t1\n"));
    const auto ids = ContentIds::Read(folder / "ids.tsv");
    ASSERT_TRUE(ids);
    EXPECT_EQ(ids->IdOf("e_a"), 1);
    EXPECT_EQ(ids->IdOf("e_feature_tea_break"), 679341059);
    EXPECT_TRUE(WriteAllText(folder / "ids.tsv", "e_a 1\n"));
    EXPECT_FALSE(ContentIds::Read(folder / "ids.tsv"));
}

TEST_F(ContentCompilerTest, UnusableComponentsAreReported) {
    const struct {
        const char *components, *problem;
    } cases[] = {
        {R"("pointsChest": {"turnsToOpen": 5, "tiers": [{"pointsNeeded": 9, "rewardPicks": 0}]})", "no picks"},
        {R"("pointsChest": {"turnsToOpen": 5, "tiers": [{"pointsNeeded": 9, "rewardPicks": 2}]})", "fewer prizes"},
        {R"("piggyBank": {"resourceEtid": 1, "iapEtid": 2, "amountPerFill": 1, "purchaseAmount": 9, "fillAmount": 8})",
         "never be bought"},
        {R"("piggyBank": {"resourceEtid": 1, "iapEtid": 2, "purchaseAmount": 8, "fillAmount": 8})", "never be bought"},
        {R"("dailyBonus": {"randomCards": {}, "experimentalCooldown": {"variants": [{}]}})", "no cooldown"},
        {R"("dailyBonus": {"randomCards": {}, "lastClaimCooldown": {}})", "only a ladder"},
        {R"("dailyBonus": {"rvLadder": {}})", "needs a cooldown"},
        {R"("dailyBonus": {"randomCards": {}, "timeOfDay": {"rewardFrequencyHours": 23}})", "on the same day"},
        {R"("pickPrize": {"cooldown": 9})", "no stages"},
        {R"("pickPrize": {"cooldown": 9, "stages": [{}]})", "no prices"},
        {R"("pickPrize": {"cooldown": 9, "stages": [{}], "retryCosts": [{}]})", "no prices"},
        {R"("pickPrize": {"cooldown": 9, "stages": [{"cards": 3}], "retryCosts": [{}], "playAgainCosts": [{}]})",
         "no cards or no prizes"},
        {R"("prizeWheel": {"picks": 1, "tables": [{}]})", "no prizes"},
        {R"("lto": {"durationSeconds": 9})", "sells nothing"},
        {R"("lto": {"iapEntityTemplateId": 9})", "never ends"},
        {R"("scratchCard": {})", "no prizes"}};
    for (const auto& c : cases) {
        Write("a", fmt::format(R"("components": {{{}}})", c.components));
        const auto set = Compile();
        ASSERT_FALSE(set) << c.problem;
        EXPECT_THAT(set.error(), testing::AllOf(testing::HasSubstr("e_a"), testing::HasSubstr(c.problem)));
    }
}

TEST_F(ContentCompilerTest, UnchangedSourcesAreLoadedFromTheCache) {
    const auto compileMaxValue = [&](bool ignoreCache = false) {
        const auto set = LoadCachedEditorContent(folder / "sources", folder / "ids.tsv", ignoreCache);
        return set ? set->entity_templates().at(1).components().resource().max_value() : -1;
    };
    const auto cache = folder / "sources/.CachedContentLib", source = folder / "sources/a.json";
    Write("a", R"("components": {"resource": {"maxValue": 5}})");
    EXPECT_EQ(compileMaxValue(), 5);
    Write("a", R"("components": {"resource": {"maxValue": 6}})");
    std::filesystem::last_write_time(source, std::filesystem::last_write_time(cache));
    EXPECT_EQ(compileMaxValue(), 5);
    EXPECT_EQ(compileMaxValue(true), 6);
    EXPECT_TRUE(WriteAllText(cache, "scribbles"));
    EXPECT_EQ(compileMaxValue(), 6);
    Write("a", R"("components": {)");
    std::filesystem::last_write_time(source, std::filesystem::last_write_time(cache) + std::chrono::seconds(1));
    EXPECT_EQ(compileMaxValue(), -1);
}

} // namespace client
