#include "cosmetics/CosmeticItem.h"
#include "cosmetics/CosmeticPrompts.h"
#include "cosmetics/CosmeticsManager.h"
#include "cosmetics/CosmeticUnlock.h"
#include "game/GameTest.h"
#include "state/ET.h"
#include "state/ISimulationManager.h"
#include "ui/places/HomeEntries.h"
#include "ui/widgets/TextLabel.h"

namespace client {

class WardrobeTest : public RunningGameTest {
protected:
    WardrobeTest() { UnlockByTurns(100); }
    static int FindEtid(const char* name) {
        return GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    }
    static const game::CosmeticState& PlayerCosmetics() { return GameState::Player->record.cosmetic_state(); }
    void Open(const char* tab) {
        ShowCosmeticInventoryView("test", tab);
        RunUntilIdle();
    }
};

TEST_F(WardrobeTest, TapsBuyEquipAndUnequipAvatars) {
    GiveCoins(100);
    const int before = CoinsHeld();
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureCosmeticAvatars, "test");
    RunUntilIdle();
    Tap("gridView/CanonicalItem[1]"); // the first item that has to be bought
    Tap("ConfirmSpendDialog/PaleButton");
    EXPECT_EQ(CoinsHeld(), before) << "nothing is bought without confirmation";
    Tap("gridView/CanonicalItem[1]");
    Tap("ConfirmSpendDialog/YellowButton");
    EXPECT_EQ(CoinsHeld(), before - 100);
    const int avatar = PlayerCosmetics().avatar_state().avatar_etid();
    EXPECT_TRUE(game::OwnsCosmetic(GameState::Player->record, game::CosmeticType_Avatar, avatar));
    Tap("gridView/CanonicalItem[0]"); // the player's own picture, which replaces the avatar
    EXPECT_EQ(PlayerCosmetics().avatar_state().avatar_etid(), 0);

    const auto now = GameTime::Now();
    const int tiger = FindEtid("e_cosmetic_avatar_tiger"), gems = game::KnownETs::ResourceGems;
    game::SetResourceValue(*GameState::Player, gems, 15, now, game::GrantContextType::Admin);
    const auto offered = FindOfferedCosmetics(game::CosmeticType_Avatar);
    Tap(fmt::format("gridView/CanonicalItem[{}]", std::ranges::find(offered, tiger) - offered.begin() + 1));
    Tap("ConfirmSpendDialog/YellowButton");
    EXPECT_EQ(PlayerCosmetics().avatar_state().avatar_etid(), tiger);
    EXPECT_EQ(game::GetResourceValue(*GameState::Player, gems, now), 0);
    EXPECT_EQ(CoinsHeld(), before - 100);
}

TEST_F(WardrobeTest, HomeScreenShowsANewAvatarOffline) {
    const int koala = FindEtid("e_cosmetic_avatar_koala");
    WrapErrors(Enqueue(game::CreateCosmeticUnlockCommand(game::CosmeticType_Avatar, koala)));
    WrapErrors(ServiceLocator::CosmeticsManager->UseCosmetic(koala, game::CosmeticType_Avatar));
    RunUntilIdle();
    bool isShown = false;
    for (const auto* image : driver.Find("ProfileIcon")->GetAllBelow<platform::Image>())
        isShown |= image->sprite == *platform::Sprite::Parse("Art/Avatars/Koala");
    EXPECT_TRUE(isShown);
}

TEST_F(WardrobeTest, PaidCosmeticSurvivesAKillRightAfterwards) {
    GiveCoins(100);
    const int before = CoinsHeld(), koala = FindEtid("e_cosmetic_avatar_koala");
    WrapErrors(
        Enqueue(game::CreateCosmeticUnlockCommand(game::CosmeticType_Avatar, koala, {{game::KnownETs::Coins, 100}})));
    for (int frame = 0; frame < 3; ++frame) engine->Step();
    Start();
    EXPECT_TRUE(game::OwnsCosmetic(GameState::Player->record, game::CosmeticType_Avatar, koala));
    EXPECT_EQ(CoinsHeld(), before - 100);
}

TEST_F(WardrobeTest, FramesAreFreeAndCanBeUnequipped) {
    Open("PREMIUM");
    Tap("gridView/CanonicalItem[0]");
    EXPECT_NE(CosmeticsManager::UsingCosmeticFrameEtid(), 0);
    Tap("plain");
    EXPECT_EQ(CosmeticsManager::UsingCosmeticFrameEtid(), 0);
    EXPECT_EQ(PlayerCosmetics().frame_state().owned_size(), 1) << "the player still owns the frame";
}

TEST_F(WardrobeTest, HomeScreenAndProfileShowEquippedStyles) {
    RunUntilIdle();
    const auto countPictures = [&] { return driver.Find("ProfileIcon")->GetAllBelow<platform::Image>().size(); };
    const auto before = countPictures();
    Open("PREMIUM");
    Tap("gridView/CanonicalItem[0]");
    WrapErrors(
        ServiceLocator::CosmeticsManager->UseCosmetic(FindEtid("e_cosmetic_name_berry"), game::CosmeticType_Name));
    PressBack();
    EXPECT_GT(countPictures(), before);
    HomeEntries::Get().OpenFeature(game::KnownETs::FeaturePlayerProfile, "test");
    RunUntilIdle();
    EXPECT_FALSE(driver.Find("nameLabel")->Get<TextLabel>()->GetStyle().look.IsPlain());
}

TEST_F(WardrobeTest, PlayersWithoutTilesGetAHintToTheShop) {
    Open("TILE");
    Tap("tileShopButton");
    EXPECT_TRUE(driver.IsShown("ShopDialog"));
}

TEST_F(WardrobeTest, ThreeEmojisCanBeEquipped) {
    ASSERT_EQ(PlayerCosmetics().emoji_state().using_etids_size(), 3) << "new players have three emojis";
    const int first = PlayerCosmetics().emoji_state().using_etids(0);
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureCosmeticEmojis, "test");
    RunUntilIdle();
    Tap("usingEmojiItems[0]");
    EXPECT_EQ(PlayerCosmetics().emoji_state().using_etids_size(), 2);
    Tap("emojiGridView/CanonicalItem[0]"); // owned emojis come first
    EXPECT_EQ(PlayerCosmetics().emoji_state().using_etids(2), first);
    const int before = CoinsHeld();
    Tap("emojiGridView/CanonicalItem[0]");
    Tap("ConfirmSpendDialog/YellowButton");
    EXPECT_EQ(CoinsHeld(), before - 50);
    EXPECT_EQ(PlayerCosmetics().emoji_state().using_etids_size(), 3)
        << "a bought emoji is not selected if all slots are used";
    engine->Pause(); // pausing the app saves the game
    Start();
    EXPECT_EQ(PlayerCosmetics().emoji_state().owned_emojis_size(), 4) << "the initial emojis are granted only once";
}

TEST_F(WardrobeTest, OwnedEmojisAreListedInOrderOfReceipt) {
    Open("EMOJI");
    for (int i = 0; i < 3; ++i) Tap("usingEmojiItems[0]");
    ASSERT_TRUE(PlayerCosmetics().emoji_state().using_etids().empty());
    EXPECT_EQ(PlayerCosmetics().emoji_state().owned_emojis_size(), 3) << "the player still owns the deselected emojis";
    for (int i = 0; i < 3; ++i) Tap("emojiGridView/CanonicalItem[0]");
    EXPECT_TRUE(std::ranges::equal(PlayerCosmetics().emoji_state().using_etids(),
                                   PlayerCosmetics().emoji_state().owned_emojis()));
}

TEST_F(WardrobeTest, OwnedTilesAreListedInOrderOfReceipt) {
    const std::vector expected{FindEtid("e_cosmetic_tile_mummy"), FindEtid("e_cosmetic_tile_summer_01"),
                               FindEtid("e_cosmetic_tile_green_bats")};
    for (const int tile : expected)
        WrapErrors(Enqueue(game::CreateCosmeticUnlockCommand(game::CosmeticType_Tile, tile)));
    EXPECT_EQ(FindOfferedCosmetics(game::CosmeticType_Tile), expected);
}

TEST_F(WardrobeTest, ADoubleTapBuysOneEmoji) {
    GiveCoins(200);
    Open("EMOJI");
    Tap("usingEmojiItems[0]");
    const int before = CoinsHeld();
    Tap("emojiGridView/CanonicalItem[1]");
    for (int tap = 0; tap < 2 && driver.IsShown("ConfirmSpendDialog"); ++tap)
        driver.Tap("ConfirmSpendDialog/YellowButton");
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), before - 50);
    EXPECT_EQ(PlayerCosmetics().emoji_state().using_etids_size(), 3);
}

TEST_F(WardrobeTest, BotCosmeticsDependOnlyOnTheBotsId) {
    const auto& cosmetics = *ServiceLocator::CosmeticsManager;
    int avatars = 0, frames = 0;
    for (std::int64_t bot = 1000; bot < 2000; ++bot) {
        const int frame = cosmetics.GetCosmeticFrameForBot(bot);
        EXPECT_EQ(frame, cosmetics.GetCosmeticFrameForBot(bot));
        EXPECT_EQ(frame != 0, cosmetics.GetCosmeticNameForBot(bot) != 0);
        frames += frame != 0;
        avatars += cosmetics.GetCosmeticAvatarForBot(bot) != 0;
    }
    EXPECT_NEAR(avatars, 300, 60);
    EXPECT_NEAR(frames, 50, 30);
}

TEST_F(WardrobeTest, ExperimentOffersTileStylesToNewPlayers) {
    CloseOpenDialogs();
    (*GameState::Player->record.mutable_experiment_overrides())["early_tile_stile_unlock"] = 1;
    game::SetCounter(*GameState::Player, "MatchesStarted", 5);
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("TileStyleIntroDialog"));
}

} // namespace client
