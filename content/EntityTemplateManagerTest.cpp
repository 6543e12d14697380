#include "content/EntityTemplateManager.h"

#include "app/GameState.h"
#include "app/util/TempFolder.h"
#include "content/TestTemplates.h"
#include "platform/core/Log.h"
#include "state/EntityInstance.h"
#include "state/ET.h"

#include <gtest/gtest.h>

namespace client {

struct EntityTemplateManagerTest : testing::Test {
    TempFolder folder;
    platform::LogRecorder log;
    std::shared_ptr<EntityTemplateManager> templates = std::make_shared<EntityTemplateManager>();

    std::string MakeContentFile() {
        SolidFileBuilder builder;
        game::EntityTemplateIndex index;
        for (int id = 1; id <= 20; ++id) {
            game::EntityTemplate record;
            record.set_entity_template_id(id);
            record.mutable_components()->mutable_derived()->set_is_abstract(id == 2);
            if (id == 3) record.mutable_components()->mutable_word_stage();
            builder.AddEntry({id, record.SerializeAsString(), {}, {}});
            (*index.mutable_entity_id_to_name())[id] = "e_" + std::to_string(id);
        }
        for (const int id : {3, 2, 1, 99}) (*index.mutable_entity_template_by_tag())["Iap"].add_entity_template_ids(id);
        builder.AttachGlobalMeta(index.SerializeAsString());
        return builder.Build();
    }
    bool Open(std::string_view bytes) {
        std::filesystem::remove(folder / "GameData.zip"); // deleting the file first is much faster than overwriting it
        std::ofstream(folder / "GameData.zip") << bytes;
        return templates->OpenContent(folder / "GameData.zip").has_value();
    }
};

TEST_F(EntityTemplateManagerTest, FindsRecordsByIdNameAndTag) {
    EXPECT_EQ(templates->GetEntityTemplateName(1), "INDEX_UNSET");
    ASSERT_TRUE(Open(MakeContentFile()));

    const auto* first = templates->GetEntityTemplateById(1);
    ASSERT_TRUE(first);
    EXPECT_EQ(first, templates->GetEntityTemplateById(1));
    EXPECT_EQ(first, templates->GetEntityTemplateByNameThisIsExpensive("e_1"));
    EXPECT_TRUE(templates->EntityTemplateExists("e_20"));
    EXPECT_FALSE(templates->EntityTemplateExists("E_20"));
    EXPECT_EQ(templates->GetEntityTemplateName(20), "e_20");
    EXPECT_EQ(templates->GetEntityTemplateName(21), "unknown");
    EXPECT_EQ(templates->GetEntityTemplateName(nullptr), "NULL_ET");

    const auto ids = [](const auto& records) {
        std::vector<int> result;
        for (const auto* record : records) result.push_back(record->entity_template_id());
        return result;
    };
    EXPECT_EQ(log.Count("Failed to find entity template by id"), 0);
    EXPECT_EQ(ids(templates->GetEntityTemplatesByTag(game::IAP)), (std::vector{3, 1}));
    EXPECT_EQ(ids(templates->GetEntityTemplatesByTag(game::IAP, true)), (std::vector{3, 2, 1}));
    EXPECT_TRUE(templates->GetEntityTemplatesByTag(game::LTO).empty());
    EXPECT_EQ(log.Count("Failed to find entity template by id 99"), 2);
}

// A damaged file must not crash the game. Either it cannot be opened, or each lookup returns the right record or null,
// or throws a runtime_error.
TEST_F(EntityTemplateManagerTest, SurvivesADamagedContainer) {
    const std::string validFile = MakeContentFile();
    platform::SetLogLevel(spdlog::level::off);
    std::mt19937 random(1);
    int opened = 0;
    for (int round = 0; round < 1500; ++round) {
        std::string bytes = validFile;
        if (round % 3 == 0)
            bytes.resize(random() % bytes.size());
        else
            bytes[random() % bytes.size()] ^= char(1 << random() % 8);
        templates = std::make_shared<EntityTemplateManager>();
        if (!Open(bytes)) continue;
        ++opened;
        EXPECT_NE(round % 3, 0) << "a truncated file was accepted";
        for (int id = 1; id <= 20; ++id) try {
                const auto* record = templates->GetEntityTemplateById(id);
                if (record) EXPECT_EQ(record->entity_template_id(), id);
            } catch (const std::runtime_error&) {
            }
    }
    platform::SetLogLevel(spdlog::level::info);
    EXPECT_GT(opened, 100);
}

TEST_F(EntityTemplateManagerTest, NewInstancesHaveAnIdAndTheirOwnState) {
    ASSERT_TRUE(Open(MakeContentFile()));
    game::LivePlayer player(templates);
    player.record.set_last_entity_id(1000);
    const auto stage = CreateEntityInstance(player, *templates->GetEntityTemplateById(3));
    const auto other = CreateEntityInstance(player, *templates->GetEntityTemplateById(1));
    EXPECT_EQ(stage.instance_id(), 1001);
    EXPECT_EQ(other.instance_id(), 1002);
    EXPECT_TRUE(stage.persistent_data().has_word_stage());
    EXPECT_FALSE(other.persistent_data().has_word_stage());
    EXPECT_EQ(TemplateOf(player, stage), templates->GetEntityTemplateById(3));
}

TEST_F(EntityTemplateManagerTest, ShortcutsUseTheContentOfTheCurrentPlayer) {
    const auto records = std::make_shared<TestTemplates>();
    records->Add(7, "e_tea", R"({"resource": {"maxValue": 9}})");
    GameState::Player = std::make_shared<game::LivePlayer>(records);
    EXPECT_EQ(ET::GetEtidNameStr(7), "7:e_tea");
    EXPECT_EQ(ET::GetEtidNameStr(0), "0:none");
    EXPECT_EQ(ET::Find<game::ResourceComponent>(7)->max_value(), 9);
    GameState::Player = nullptr;
}

} // namespace client
