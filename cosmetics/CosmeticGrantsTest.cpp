#include "cosmetics/CosmeticGrants.h"

#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "cosmetics/CosmeticUnlock.h"
#include "cosmetics/CosmeticUse.h"
#include "state/Resources.h"

#include <gtest/gtest.h>

namespace game {

namespace {
constexpr int oakTile = 7, birchTile = 8, limitedAvatar = 9, puzzleEmoji = 10, hatAvatar = 11,
              swapPowerUp = KnownETs::PowerUpSwap;
}

class CosmeticGrantsTest : public testing::Test {
protected:
    CosmeticGrantsTest() {
        RegisterCosmeticGrants();
        templates->Add(oakTile, "e_oak", R"({"cosmetic": {"type": "CosmeticType_Tile"}})", {Cosmetic});
        templates->Add(birchTile, "e_birch", R"({"cosmetic": {"type": "CosmeticType_Tile"}})", {Cosmetic});
        templates->Add(limitedAvatar, "e_mask", R"({"cosmetic": {"type": "CosmeticType_Avatar", "isLto": true,
                                                        "canPurchaseInInventory": true}})",
                       {Cosmetic});
        templates->Add(puzzleEmoji, "e_puzzle",
                       R"({"cosmetic": {"type": "CosmeticType_Emoji", "numPartsRequired": 3}})");
        templates->Add(swapPowerUp, "e_swap", R"({"resource": {"storage": 1, "maxValue": 10}})");
    }

    GrantResult Give(GrantType type, int subject = 0, int amount = 1) {
        Grant grant;
        grant.set_grant_type(type);
        grant.set_grant_subject_id(subject);
        grant.set_grant_amount(amount);
        GrantResult result;
        ProcessGrant(player, grant, now, GrantContextType::Admin, result);
        return result;
    }

    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2));
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
};

TEST_F(CosmeticGrantsTest, AnyTileGrantsATileThatThePlayerDoesNotOwn) {
    Grant any;
    any.set_grant_type(CollectionTileGrant);
    const int today = AssignCosmetic(player, any, now).grant_subject_id();
    EXPECT_EQ(AssignCosmetic(player, any, now + std::chrono::hours(23)).grant_subject_id(), today);

    EXPECT_EQ(Give(CollectionTileGrant).AllGrants.at(0).grant_subject_id(), today);
    EXPECT_EQ(Give(CollectionTileGrant).AllGrants.at(0).grant_subject_id(), oakTile + birchTile - today);
    EXPECT_TRUE(Give(CollectionTileGrant, oakTile).AllGrants.empty())
        << "a tile that the player owns is not granted again";
    EXPECT_EQ(Give(CollectionTileGrant).AllGrants.at(0).grant_type(), ExpiringResourceGrant);
    EXPECT_EQ(GetExpiringResourceValue(player, swapPowerUp, now).count, 5);
    EXPECT_EQ(Give(CollectionAvatarGrant).AllGrants.size(), 1)
        << "a replacement is granted instead of a limited-time avatar";
    EXPECT_TRUE(player.record.cosmetic_state().avatar_state().owned_avatars().empty());
    templates->Add(hatAvatar, "e_hat",
                   R"({"cosmetic": {"type": "CosmeticType_Avatar", "canPurchaseInInventory": true}})", {Cosmetic});
    // The first grant gives the avatar. The second one gives a replacement, since the player now owns the avatar.
    for (const GrantType type : {CollectionAvatarGrant, ExpiringResourceGrant})
        EXPECT_EQ(Give(CollectionAvatarGrant).AllGrants.at(0).grant_type(), type);
}

TEST_F(CosmeticGrantsTest, EnoughPartsUnlockTheCosmetic) {
    EXPECT_TRUE(Give(CosmeticPartGrant, puzzleEmoji, 2).AllGrants.empty());
    EXPECT_FALSE(OwnsCosmetic(player, CosmeticType_Emoji, puzzleEmoji));
    Grant lootGrant;
    lootGrant.set_grant_type(LootGrant);
    lootGrant.set_grant_amount(1);
    auto& table = *lootGrant.mutable_loot()->add_rolls();
    table.set_roll_count(1);
    table.set_roll_type(All);
    *table.add_outcomes()->add_grants() = MakeGrant(CosmeticPartGrant, puzzleEmoji, 1);
    GrantResult won;
    ProcessGrant(player, lootGrant, now, GrantContextType::Admin, won);
    ASSERT_EQ(won.AllGrants.size(), 1u) << "the last part must be reported, so that the game can show it";
    EXPECT_EQ(won.AllGrants[0].grant_subject_id(), puzzleEmoji);
    EXPECT_TRUE(OwnsCosmetic(player, CosmeticType_Emoji, puzzleEmoji));
}

TEST_F(CosmeticGrantsTest, BuyingTakesTheCostsOrNothing) {
    for (const CosmeticKind kind :
         {CosmeticType_Tile, CosmeticType_Avatar, CosmeticType_Emoji, CosmeticType_Frame, CosmeticType_Name}) {
        SCOPED_TRACE(CosmeticKind_Name(kind));
        GrantResource(player, swapPowerUp, 5, now, GrantContextType::Admin);
        EXPECT_EQ(UnlockCosmetic(player, kind, oakTile, now, {{swapPowerUp, 6}}).error_message(),
                  "player cant afford cosmetic purchase cost");
        EXPECT_TRUE(UnlockCosmetic(player, kind, oakTile, now, {{swapPowerUp, 4}}).successful());
        EXPECT_TRUE(OwnsCosmetic(player.record, kind, oakTile));
        EXPECT_FALSE(UnlockCosmetic(player, kind, oakTile, now, {{swapPowerUp, 1}}).successful())
            << "an owned cosmetic cannot be bought again";
        EXPECT_EQ(GetResourceValue(player, swapPowerUp, now), 1);
        GrantResource(player, swapPowerUp, -1, now, GrantContextType::Admin);
    }
}

TEST_F(CosmeticGrantsTest, HiddenStylesStayEquipped) {
    player.record.mutable_cosmetic_state()->set_tile_style_etid(oakTile);
    CommandTable commands;
    AddCosmeticUseCommands(commands);
    for (const bool areHidden : {true, false}) {
        const PlayerCommand hide = CreateHideTileStylesCommand(areHidden);
        CommandScope scope{player, hide, now};
        EXPECT_TRUE(commands.Execute(hide, scope).successful());
        EXPECT_EQ(player.record.cosmetic_state().placed_tile_styles_hidden(), areHidden);
    }
    EXPECT_EQ(player.record.cosmetic_state().tile_style_etid(), oakTile);
}

} // namespace game
