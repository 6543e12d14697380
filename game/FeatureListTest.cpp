#include "game/FeatureList.h"

#include "app/util/Lists.h"
#include "platform/scene/Engine.h"
#include "state/Grants.h"
#include "state/RequirementValues.h"
#include "ui/Loc.h"
#include "ui/widgets/TextLabelLocalizer.h"

#include <gtest/gtest.h>

namespace client {

TEST(GameLayoutsTest, AreAllSound) {
    platform::Engine engine;
    RegisterFeatures();
    for (const auto& problem : platform::Assets::Get().CheckAll()) ADD_FAILURE() << problem.ToString();
}

TEST(GameLayoutsTest, NameTextsThatExist) {
    platform::Engine engine;
    RegisterFeatures();
    for (const std::string& path : platform::Assets::Get().Layouts())
        for (const auto* text : platform::Assets::Get().Template(path)->GetAllBelow<TextLabelLocalizer>())
            EXPECT_TRUE(Loc::HasKey(text->locSheet, text->locKey)) << text->locKey << " in " << path;
}

TEST(FeatureListTest, FeaturesAnswerTheirRequirementsAndGiveTheirGrants) {
    const platform::Engine engine;
    RegisterFeatures();
    for (const auto type : game::OpenRequirements()) ADD_FAILURE() << game::RequirementType_Name(type);
    for (const auto type : {game::CollectionTileGrant, game::CollectionAvatarGrant, game::CosmeticPartGrant,
                            game::CollectionCurrencyGrant})
        EXPECT_FALSE(Contains(game::OpenGrants(), type)) << game::GrantType_Name(type);
}

} // namespace client
