// Tests changes of the player's profile. Another player loads the profile from the real service.
#include "app/Environment.h"
#include "cosmetics/CosmeticPrompts.h"
#include "cosmetics/CosmeticsManager.h"
#include "cosmetics/CosmeticUnlock.h"
#include "match/lifecycle/OnlineTest.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/devices/Devices.h"
#include "platform/input/Input.h"
#include "platform/scene/Assets.h"
#include "platform/widgets/TextField.h"
#include "services/identity/UserAccountManager.h"
#include "services/social/ProfileImageCache.h"
#include "social/profile/CustomCountryDialog.h"
#include "social/profile/EditPlayerProfileDialog.h"
#include "social/profile/PictureUpload.h"
#include "social/profile/PlayerCard.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/profile/ScreenName.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"
#include "ui/PlayerIcons.h"

namespace client {

class ProfileTest : public OnlineTest {
protected:
    ProfileTest() {
        UnlockByTurns(100);
        RunUntilIdle(); // waits until the home screen shows the unlocked features
    }
    /// Returns the player's profile as another player's game loads it from the service.
    PlayerProfile LoadProfileAsOtherPlayer() {
        const std::int64_t me = Me();
        PlayerProfile profile = Await(SignIn().social->LoadPlayerProfiles({me})).at(me);
        profile.ParseIfNecessary();
        return profile;
    }
};

TEST_F(ProfileTest, AnUploadedPhotoReplacesThePicture) {
    (*GameState::Player->record.mutable_flags())["custom_profile_pic_unlocked"] = 1;
    const auto photo = folder.Path() / "photo.png";
    auto& bridge = platform::Devices::Get().bridge;
    const struct {
        std::string name, path;
        bool isValidPicture;
    } cases[] = {{"cancelled", "", false}, {"no picture", photo.string(), false}, {"", photo.string(), true}};
    std::ofstream(photo) << "no picture";
    auto& cosmeticAvatar = *GameState::Player->record.mutable_cosmetic_state()->mutable_avatar_state();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        if (c.isValidPicture) std::ofstream(photo, std::ios::binary) << platform::Bitmap(900, 400).ToPng();
        bridge.Script("SystemServices.PickPicture", {.answer = json::value(c.path), .times = 1});
        CloseOpenDialogs();
        ShowCosmeticInventoryView("test");
        RunUntilIdle();
        cosmeticAvatar.set_avatar_etid(12);
        Tap("gridView/CanonicalItem[0]");
        if (c.isValidPicture)
            EXPECT_TRUE(Until([&] { return ServiceLocator::Social->Me().AvatarUrl == "profile_picture"; }));
        else if (!c.path.empty())
            EXPECT_TRUE(Until([&] { return driver.IsShown("AlertDialog"); }));
        RunUntilIdle();
        if (driver.IsShown("AlertDialog")) PressBack();
        PressBack();
    }
    EXPECT_EQ(cosmeticAvatar.avatar_etid(), 0) << "an avatar would hide the photo";
    ShowCosmeticInventoryView("test");
    RunUntilIdle();
    OnlinePlayer tablet; // the same player on a second device, where the name changes
    ASSERT_EQ(Await(tablet.social->Init(ServiceLocator::UserAccountManager->Caller(), {})), ServiceError::OK);
    EXPECT_EQ(Await(tablet.social->UpdateScreenName("Robin", "")), ServiceError::OK);
    Tap("freePicturesButton");
    Tap("AvatarOptions/CanonicalItem[2]");
    Tap("save");
    EXPECT_NE(ServiceLocator::Social->Me().AvatarUrl, "profile_picture");
    EXPECT_EQ(LoadProfileAsOtherPlayer().ScreenNameWithoutSuffix(), "Robin");
    EXPECT_EQ(Await(tablet.social->UpdateScreenName("Robin B", "")), ServiceError::OK);
    Tap("gridView/CanonicalItem[1]"); // selects the uploaded picture again
    EXPECT_EQ(LoadProfileAsOtherPlayer().ScreenNameWithoutSuffix(), "Robin B");
    EXPECT_EQ(LoadProfileAsOtherPlayer().AvatarUrl, "profile_picture");
    EXPECT_GT(LoadProfileAsOtherPlayer().ProfilePictureTimestamp, 0);
    EXPECT_EQ(Await(tablet.social->UpdateScreenName("Robin B", "Avatar:Owl")), ServiceError::OK);
    driver.Tap("playerNameInput");
    driver.Find("playerNameInput")->Get<platform::TextField>()->SetText("Robin C");
    platform::Input::Get().PressKey(platform::Key::Enter);
    EXPECT_TRUE(Until([&] { return LoadProfileAsOtherPlayer().ScreenNameWithoutSuffix() == "Robin C"; }));
    EXPECT_EQ(LoadProfileAsOtherPlayer().AvatarUrl, "Avatar:Owl")
        << "the change of name keeps the picture chosen on the tablet";
}

TEST_F(ProfileTest, ANumberSignIsRefusedInNewNamesOnly) {
    const auto saveName = [this](const char* name) {
        WrapErrors(EditPlayerProfileDialog::Display());
        RunUntilIdle();
        driver.Find("EditPlayerProfileDialog/InputText")->Get<platform::TextField>()->SetText(name);
        Tap("save");
    };
    saveName("C#fan");
    EXPECT_EQ(Read("EditPlayerProfileDialog/ErrorText"), "Please leave out the # sign.");
    PressBack();
    host.Do([me = Me()](backend::Service& service) {
        service.GetContext().data.Run("UPDATE player SET name = 'C#fan' WHERE id = ?", me);
    });
    EXPECT_EQ(Await(ChangePicture("Avatar:Owl")), ServiceError::OK) << "players with an older name keep it";
    EXPECT_EQ(LoadProfileAsOtherPlayer().ScreenName, "C#fan");
    EXPECT_EQ(Await(ServiceLocator::Social->UpdateScreenName("C#fans", "")), int(game::Refusal::NameHasNumberSign));
}

/// The player has not bought the right to upload pictures. Uses the picture chooser of the desktop version.
TEST_F(ProfileTest, NewPlayersCanUploadAPictureForFree) {
    const auto photo = folder.Path() / "photo.png";
    std::ofstream(photo, std::ios::binary) << platform::Bitmap(900, 400).ToPng();
    SimulatePictureChooser();
    ShowCosmeticInventoryView("test");
    RunUntilIdle();
    driver.Tap("gridView/CanonicalItem[0]");
    RunUntilIdle();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "the picture needs no purchase";
    PressBack();
    CloseOpenDialogs();
    Tap("SettingsButton");
    Tap("settings_edit_profile");
    Tap("AvatarOptions/CanonicalItem[0]");
    ASSERT_TRUE(driver.IsShown("AlertDialog"));
    DropPicture(photo);
    EXPECT_TRUE(Until([&] { return ServiceLocator::Social->Me().AvatarUrl == "profile_picture"; }));
}

TEST_F(ProfileTest, OthersSeeTheChosenFlagOrNone) {
    Tap("SettingsButton");
    Tap("settings_country");
    EXPECT_FALSE(driver.Find("SaveButton")->Get<platform::OpacityGroup>()->interactable);
    Tap("Contents/Item[0]");
    Tap("save");
    EXPECT_EQ(LoadProfileAsOtherPlayer().CustomCountry(), GetCountryOptions()[0].Options[0].CountryCode);
    const auto isFlagShownToOthers = [&] {
        PlayerProfile stranger = LoadProfileAsOtherPlayer();
        stranger.PlayerId = 77;
        WrapErrors(PlayerCard::Display(stranger));
        RunUntilIdle();
        const bool isFlagShown = driver.IsShown("playerProfile/FlagDisplay");
        PressBack();
        return isFlagShown;
    };
    EXPECT_TRUE(isFlagShownToOthers());
    Tap("settings_country"); // the settings are still open, so this button is visible
    Tap("hide");
    Tap("save");
    EXPECT_TRUE(LoadProfileAsOtherPlayer().HideCountry());
    EXPECT_FALSE(isFlagShownToOthers());
    Tap("settings_country");
    Tap("Contents/Item[1]");
    Tap("save");
    EXPECT_TRUE(LoadProfileAsOtherPlayer().HideCountry()) << "choosing another country keeps it hidden";
}

TEST_F(ProfileTest, ANewPictureReplacesTheCosmeticAvatar) {
    const auto* tiger =
        GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive("e_cosmetic_avatar_tiger");
    const auto getCosmeticAvatarId = [] {
        return GameState::Player->record.cosmetic_state().avatar_state().avatar_etid();
    };
    WrapErrors(Enqueue(game::CreateCosmeticUnlockCommand(game::CosmeticType_Avatar, tiger->entity_template_id())));
    WrapErrors(ServiceLocator::CosmeticsManager->UseCosmetic(tiger->entity_template_id(), game::CosmeticType_Avatar));
    RunUntilIdle();
    ASSERT_GT(getCosmeticAvatarId(), 0);
    EXPECT_EQ(LoadProfileAsOtherPlayer().CosmeticAvatarId, getCosmeticAvatarId());
    Tap("SettingsButton");
    Tap("settings_edit_profile");
    driver.Find("InputText")->Get<platform::TextField>()->SetText("Al");
    Tap("save");
    EXPECT_EQ(Read("ErrorText"), Loc::alize("screen_name_too_short"));
    // The longest valid name, with 30 characters.
    driver.Find("InputText")->Get<platform::TextField>()->SetText("Александра Константинопольская");
    Tap("save");
    EXPECT_GT(getCosmeticAvatarId(), 0) << "changing only the name keeps the avatar";
    Tap("SettingsButton");
    Tap("settings_edit_profile");
    EXPECT_TRUE(driver.IsShown("AvatarOptions/CanonicalItem[0]/SelectedState")) << "the current avatar comes first";
    Tap("AvatarOptions/CanonicalItem[2]");
    Tap("save");
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "the settings close, because they would show the old picture";
    EXPECT_EQ(getCosmeticAvatarId(), 0);
    const std::string chosenPicture = GetMyPicture().AvatarUrl;
    engine.reset();
    host.Stop();
    Start();
    EXPECT_EQ(GetMyPicture().AvatarUrl, chosenPicture) << "the picture is known when starting offline";
}

TEST_F(RunningGameTest, OnlyUploadedPicturesCanBeReported) {
    UnlockByTurns(100);
    for (const std::string picture : {"profile_picture", "Avatar:Owl"}) {
        SCOPED_TRACE(picture);
        PlayerProfile other;
        other.PlayerId = 77;
        other.AvatarUrl = picture;
        other.ProfilePictureTimestamp = 1;
        other.IsBot = true; // a bot always has statistics, which the card needs
        WrapErrors(PlayerCard::Display(other));
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("reportButton"), picture == "profile_picture");
        PressBack();
    }
}

TEST_F(ProfileTest, APictureWithTwoReportsIsHiddenFromOtherPlayers) {
    const std::int64_t owner = Me();
    auto& pictures = dynamic_cast<ProfileImageCache&>(*PictureService::Current);
    Await(pictures.UploadCustomProfilePicture(platform::Bitmap(4, 4).ToPng()));
    Await(ServiceLocator::Social->UpdateScreenName("Robin", "profile_picture"));
    EXPECT_FALSE(Await(pictures.UploadCustomProfilePicture(std::string(2 << 20, ' '))))
        << "other players could not load such a large picture";
    const std::string ourHost = Environment::Current->Configuration->cdn_url();
    EXPECT_TRUE(pictures.LoadProfileImage("http://127.0.0.1:9/" + ourHost, "", "").IsReady())
        << "no requests to foreign hosts";
    auto ownPicture = pictures.GetCustomProfilePictureUrl(owner),
         othersPicture = pictures.GetCustomProfilePictureUrl(owner + 1);
    EXPECT_NE(Await(std::move(ownPicture)), Await(std::move(othersPicture)))
        << "parallel requests return the right pictures";
    for (const bool canReport : {true, true, false}) {
        const TempFolder phone; // a new device, on which another player opens the profile
        engine.reset();
        platform::Devices::Use({phone.Path()});
        Start();
        UnlockByTurns(100);
        WrapErrors(PlayerCard::Display(Await(ServiceLocator::Social->LoadPlayerProfiles({owner})).at(owner)));
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("reportButton"), canReport);
        if (canReport) {
            Tap("reportButton");
            Tap("AlertDialog/ButtonText");
            EXPECT_FALSE(driver.IsShown("reportButton")) << "each player can report a picture only once";
            EXPECT_FALSE(
                Await(ServiceLocator::Social->LoadPlayerProfiles({owner})).at(owner).CanUseUploadedProfilePicture())
                << "the picture is hidden from the player who reported it";
        }
        engine.reset();
    }
}

/// A list reuses its rows for other players, so a picture that loads late must not appear in a reused row.
TEST_F(RunningGameTest, ALatePictureDoesNotAppearInAReusedRow) {
    struct SlowPictureService : PictureService {
        std::vector<std::string> AvailableProfileImages() const override { return {}; }
        platform::Task<std::string> GetCustomProfilePictureUrl(std::int64_t) override { co_return ""; }
        platform::Task<LoadResult> LoadProfileImage(std::string, std::string, std::string) override {
            co_return co_await loadedPicture;
        }
        platform::Promise<LoadResult> loadedPicture;
    };
    const auto pictures = std::make_shared<SlowPictureService>();
    PictureService::Current = pictures;
    auto& row = *platform::Assets::Get().Create("UI/Looks/PlayerPic")->Get<PlayerProfilePic>();
    WrapErrors(row.InitAsOther(std::nullopt, true, "https://pictures.example/late"));
    WrapErrors(row.InitAsOther(std::nullopt, true, "Cat"));
    pictures->loadedPicture.Resolve({std::make_shared<platform::Texture>(8, 8, platform::white), ""});
    RunUntilIdle();
    std::vector<platform::Sprite> visibleSprites;
    for (const auto* image : row.node->GetAllBelow<platform::Image>())
        if (image->node->IsActiveInTree()) visibleSprites.push_back(image->sprite);
    EXPECT_TRUE(visibleSprites == std::vector{*platform::Sprite::Parse("Art/Avatars/Cat")});
}

} // namespace client
