#include "game/FeatureList.h"

#include "app/util/Lists.h"
#include "platform/scene/Engine.h"
#include "state/Commands.h"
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

TEST(FeatureListTest, EachCommandHasItsRule) {
    const platform::Engine engine;
    const Features features = RegisterFeatures();
    const auto& kinds = *game::PlayerCommand::descriptor()->oneof_decl(0);
    std::set<std::string> without;
    for (int i = 0; i < kinds.field_count(); ++i)
        if (!features.commands->HasRule(kinds.field(i)->number())) without.insert(kinds.field(i)->name());
    const std::set<std::string> ofAnOlderGame{"apply_coin_spray",
                                              "begin_daily_puzzle_command",
                                              "begin_level",
                                              "complete_daily_puzzle",
                                              "complete_level",
                                              "mark_error_command",
                                              "reveal_letter",
                                              "submit_word",
                                              "update_daily_puzzle_queue",
                                              "update_level_layout",
                                              "update_loi_command"};
    EXPECT_EQ(without, ofAnOlderGame) << "to ask for another one stops the game";
}

} // namespace client
