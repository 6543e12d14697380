#include "content/PackedContent.h"

#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"

#include <gtest/gtest.h>

namespace client {

TEST(PackedContentTest, IsInstalledUnlessSomethingNewerIsThere) {
    TempFolder packed, persistent;
    const auto write = [](const TempFolder& folder, std::string version) {
        game::AssetManifest manifest;
        manifest.set_version(version);
        EXPECT_TRUE(WriteAllText(folder / "ContentManifest.proto.bin", manifest.SerializeAsString()));
        EXPECT_TRUE(WriteAllText(folder / "GameData.zip", "data " + version));
        EXPECT_TRUE(WriteAllText(folder / "GameDataVersion.txt", version));
    };
    EXPECT_FALSE(InstallPackedContent(packed.Path(), persistent.Path()));
    const struct {
        const char *packed, *persistent, *expected;
    } cases[] = {{"1.2.0", nullptr, "data 1.2.0"}, {"1.3.0", "1.2.0", "data 1.3.0"}, {"1.3.0", "1.4.0", "data 1.4.0"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.expected);
        write(packed, c.packed);
        if (c.persistent) write(persistent, c.persistent);
        ASSERT_TRUE(InstallPackedContent(packed.Path(), persistent.Path()));
        EXPECT_EQ(ReadAllText(persistent / "GameData.zip"), c.expected);
    }
}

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

} // namespace client
