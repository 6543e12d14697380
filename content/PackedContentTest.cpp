#include "content/PackedContent.h"

#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "content/ContentFiles.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"

#include <gtest/gtest.h>

namespace client {

TEST(PackedContentTest, HasWhatAFirstMatchNeeds) {
    const auto content = PackedTemplates();
    using game::FindComponent;
    namespace ETs = game::KnownETs;
    EXPECT_TRUE(FindComponent<game::GlobalTuningComponent>(*content, ETs::GlobalTuningEtid));
    EXPECT_EQ(FindComponent<game::ResourceComponent>(*content, ETs::Coins)->initial_values(0).value(), 100);
    EXPECT_GT(FindComponent<game::LevelComponent>(*content, ETs::FeaturePlayerLevel)->levels_size(), 10);
    for (const int etid : {ETs::ResourceGems, ETs::ScoreCurrency, ETs::ResourceXp, ETs::PowerUpHint, ETs::PowerUpSwap,
                           ETs::PowerUpTimeExtend, ETs::PowerUpSuperSwap, ETs::DirectRevealPowerup}) {
        const auto* resource = FindComponent<game::ResourceComponent>(*content, etid);
        ASSERT_TRUE(resource) << etid;
        EXPECT_EQ(resource->storage(), game::WalletStorageLocation) << etid;
        EXPECT_GT(resource->max_value(), 0) << etid;
    }
    for (const auto* feature : content->GetEntityTemplatesByTag(game::Feature))
        EXPECT_TRUE(feature->components().has_feature())
            << content->GetEntityTemplateName(feature->entity_template_id());
}

TEST(PackedContentTest, AFailedInstallationLeavesNoVersionFile) {
    const TempFolder device;
    std::filesystem::create_directories(device / ContentFiles::GameDataZipName / "in the way");
    ASSERT_TRUE(WriteAllText(device / ContentFiles::GameDataVersionFileName, "1.0.000"));
    game::AssetManifest manifest;
    ASSERT_TRUE(manifest.ParseFromString(*ReadAllText(PackedContentFolder() / ContentFiles::ManifestFileName)));
    EXPECT_FALSE(
        InstallPackedContent(PackedContentFolder(), device.Path(), *game::ParseApplicationVersion(manifest.version())));
    EXPECT_FALSE(std::filesystem::exists(device / ContentFiles::GameDataVersionFileName));
}

/// Tests the turn times that the texts lightning_match_rules and duel_match_rules promise.
TEST(PackedContentTest, FastMatchesHaveTheTurnTimesOfTheirRules) {
    const auto content = PackedTemplates();
    const auto& timer =
        game::FindComponent<game::GlobalTuningComponent>(*content, game::KnownETs::GlobalTuningEtid)->turn_timer();
    EXPECT_EQ(timer.default_turn_time_seconds(), 90);
    for (const std::string size : {"easy", "medium", "hard"}) {
        EXPECT_EQ(timer.mode_difficulty_turn_time_seconds().at("fast_" + size), 60);
        EXPECT_FALSE(timer.mode_difficulty_turn_time_seconds().contains("duel_" + size));
    }
}

} // namespace client
