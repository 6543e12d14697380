// What the player changes about himself, as another one sees it through the real service.
#include "cosmetics/CosmeticPrompts.h"
#include "match/lifecycle/OnlineTest.h"
#include "platform/devices/DeviceDesk.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Assets.h"
#include "social/profile/CustomCountryDialog.h"
#include "social/profile/PictureUpload.h"
#include "social/profile/PlayerCard.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/PlayerIcons.h"

namespace client {

class ProfileTest : public OnlineTest {
protected:
    ProfileTest() { HavePlayed(100); }
    /// Somebody who has not met him yet.
    PlayerProfile SeenByOthers() {
        const std::int64_t me = ServiceLocator::Social->Me().PlayerId;
        PlayerProfile seen = Await(SignIn().social->LoadPlayerProfiles({me})).at(me);
        seen.ParseIfNecessary();
        return seen;
    }
};

TEST_F(ProfileTest, APhotoBecomesThePicture) {
    (*GameState::Player->record.mutable_flags())["custom_profile_pic_unlocked"] = 1;
    const auto photo = folder.Path() / "photo.png";
    auto& desk = platform::Devices::Get().desk;
    const struct {
        std::string name, path;
        bool isTaken;
    } cases[] = {{"he changed his mind", "", false}, {"no picture", photo.string(), false}, {"", photo.string(), true}};
    std::ofstream(photo) << "no picture";
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        if (c.isTaken) std::ofstream(photo, std::ios::binary) << platform::Bitmap(900, 400).ToPng();
        desk.Script("SystemSheets.PickPicture", {.answer = json::value(c.path), .times = 1});
        TurnDownAll();
        ShowCosmeticInventoryView("test");
        ComeToRest();
        Tap("gridView/CanonicalItem[0]");
        if (c.isTaken)
            EXPECT_TRUE(Until([&] { return ServiceLocator::Social->Me().AvatarUrl == "profile_picture"; }));
        else if (!c.path.empty())
            EXPECT_TRUE(Until([&] { return driver.IsShown("AlertDialog"); }));
        ComeToRest();
        if (driver.IsShown("AlertDialog")) PressBack();
        PressBack();
    }
    EXPECT_EQ(SeenByOthers().AvatarUrl, "profile_picture");
    EXPECT_GT(SeenByOthers().ProfilePictureTimestamp, 0);
}

/// The way of a player who begins with nothing, in a window.
TEST_F(ProfileTest, WhoeverWantsAPictureOfHisOwnCanHaveOne) {
    const auto photo = folder.Path() / "photo.png";
    std::ofstream(photo, std::ios::binary) << platform::Bitmap(900, 400).ToPng();
    ShowPictureSheets();
    ShowCosmeticInventoryView("test");
    ComeToRest();
    Tap("gridView/CanonicalItem[0]");
    Tap("BundleOffer/buy");
    ASSERT_TRUE(driver.IsShown("AlertDialog"));
    DropPicture(photo);
    EXPECT_TRUE(Until([&] { return ServiceLocator::Social->Me().AvatarUrl == "profile_picture"; }));
}

TEST_F(ProfileTest, TheFlagIsTheOneThatHeChose) {
    Tap("SettingsButton");
    Tap("settings_country");
    EXPECT_FALSE(driver.Find("SaveButton")->Get<platform::OpacityGroup>()->interactable);
    Tap("Contents/Item[0]");
    Tap("save");
    EXPECT_EQ(SeenByOthers().CustomCountry(), GetCountryOptions()[0].Options[0].CountryCode);
    Tap("settings_country"); // the settings are still there
    Tap("hide");
    Tap("save");
    EXPECT_TRUE(SeenByOthers().HideCountry());
}

TEST_F(RunningGameTest, OnlyAPictureThatIsShownCanBeReported) {
    HavePlayed(100);
    for (const std::string picture : {"profile_picture", "Avatar:Owl"}) {
        SCOPED_TRACE(picture);
        PlayerProfile other;
        other.PlayerId = 77;
        other.AvatarUrl = picture;
        other.ProfilePictureTimestamp = 1;
        other.IsBot = true; // so that there is something to tell of him
        WrapErrors(PlayerCard::Display(other));
        ComeToRest();
        EXPECT_EQ(driver.IsShown("reportButton"), picture == "profile_picture");
        PressBack();
    }
}

/// Rows of lists show one player after another.
TEST_F(RunningGameTest, APictureThatComesLateShowsForNobodyElse) {
    struct SlowPictures : PictureService {
        std::vector<std::string> AvailableProfileImages() const override { return {}; }
        platform::Task<std::string> GetCustomProfilePictureUrl(std::int64_t) override { co_return ""; }
        platform::Task<LoadResult> LoadProfileImage(std::string, std::string, std::string) override {
            co_return co_await arrives;
        }
        platform::Promise<LoadResult> arrives;
    };
    const auto pictures = std::make_shared<SlowPictures>();
    PictureService::Current = pictures;
    auto& row = *platform::Assets::Get().Create("UI/Looks/PlayerPic")->Get<PlayerProfilePic>();
    WrapErrors(row.InitAsOther(std::nullopt, true, "https://pictures.example/late"));
    WrapErrors(row.InitAsOther(std::nullopt, true, "Cat"));
    pictures->arrives.Resolve({std::make_shared<platform::Texture>(8, 8, platform::white), ""});
    ComeToRest();
    std::vector<platform::Sprite> shown;
    for (const auto* image : row.node->GetAllBelow<platform::Image>())
        if (image->node->IsActiveInTree()) shown.push_back(image->sprite);
    EXPECT_TRUE(shown == std::vector{*platform::Sprite::Parse("Art/Avatars/Cat")});
}

} // namespace client
