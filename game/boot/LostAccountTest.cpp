// Tests starts of the game after the service has lost the player's account, permanently or for a while.
#include "game/GameTest.h"

#include "game/boot/LocalIdentity.h"
#include "platform/draw/Bitmap.h"
#include "services/social/ProfileImageCache.h"
#include "services/TestService.h"
#include "state/ISimulationManager.h"

#include <gmock/gmock.h>

namespace client {

using testing::IsEmpty;

class LostAccountTest : protected TestService, public GameTest {
protected:
    /// Creates three other players first. So when the service later starts with an empty database, the player gets a
    /// different id.
    LostAccountTest() {
        TempFolder others;
        for (int i = 0; i < 3; ++i) {
            std::filesystem::remove_all(others.Path());
            std::filesystem::create_directory(others.Path());
            platform::Devices::Use({others.Path()});
            Start();
            engine.reset();
        }
        platform::Devices::Use({folder.Path()});
        Start();
    }

    template <class T> T Await(platform::Task<T> task) {
        RunUntilIdle();
        return task.Result();
    }
    static void SetMark(int value) {
        WrapErrors(Enqueue(game::CreateSetFlagCommand("Mark", value)));
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    }
    static int GetMark() { return game::GetFlag(*GameState::Player, "Mark", 0); }
    static const PlayerProfile& Me() { return ServiceLocator::Social->Me(); }

    /// Starts the game with a service that uses the database in the folder `data`.
    void StartWithServiceData(const std::filesystem::path& data) {
        engine.reset();
        host.Stop();
        if (!usedData.empty()) Replace(host.Folder(), usedData);
        Replace(data, host.Folder());
        usedData = data;
        host.Restart();
        Start();
    }
    static void Replace(const std::filesystem::path& from, const std::filesystem::path& to) {
        std::filesystem::remove_all(to);
        std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
    }
    std::filesystem::path usedData;
};

TEST_F(LostAccountTest, ThePlayerReturnsToTheAccountOnceTheServiceHasItAgain) {
    const auto ownAccount = GameState::GameAccountId;
    EXPECT_EQ(Await(ServiceLocator::Social->UpdateScreenName("Robin", "Avatar:Panda")), ServiceError::OK);
    EXPECT_EQ(Await(ServiceLocator::Social->UpdateFollowingStatus(true, ownAccount - 1, false)), ServiceError::OK);
    SetMark(1);
    engine.reset();
    TempFolder playersData, empty, other;
    host.Stop();
    Replace(host.Folder(), playersData.Path());

    StartWithServiceData(empty.Path());
    const auto replacement = GameState::GameAccountId;
    EXPECT_NE(replacement, ownAccount);
    EXPECT_EQ(GetMark(), 1) << "the new account has the player's save";
    EXPECT_EQ(Me().ScreenName, "Robin");
    EXPECT_EQ(Me().AvatarUrl, "Avatar:Panda");
    EXPECT_THAT(Me().FollowingPlayerIds, IsEmpty());
    Tap("AlertDialog/ButtonText");
    SetMark(2);
    // This empty database contains neither the player's account nor the account that has replaced it.
    StartWithServiceData(other.Path());
    SetMark(3);
    const auto file = SaveFolder() / fmt::format("{}.bytes.new", ownAccount);
    std::filesystem::create_symlink("/dev/full", file);
    StartWithServiceData(playersData.Path());
    EXPECT_TRUE(driver.IsShown("PanicPopup")) << "the disk is too full to move the save to the other account";
    std::filesystem::remove(file);

    for (int starts = 0; starts < 2; ++starts) {
        StartWithServiceData(playersData.Path());
        EXPECT_EQ(GameState::GameAccountId, ownAccount);
        EXPECT_EQ(GetMark(), 3) << "progress made with the replacement account is kept";
        EXPECT_EQ(Me().ScreenName, "Robin");
        EXPECT_THAT(Me().FollowingPlayerIds, testing::ElementsAre(ownAccount - 1));
        EXPECT_FALSE(driver.IsShown("AlertDialog"));
        SetMark(3);
    }
    StartWithServiceData(empty.Path());
    EXPECT_EQ(GameState::GameAccountId, replacement) << "this database contains the replacement account";
    EXPECT_FALSE(driver.IsShown("AlertDialog"));
}

TEST_F(LostAccountTest, ADamagedIdentityFileKeepsTheAccountIfItsKeyIsReadable) {
    const auto ownAccount = GameState::GameAccountId;
    SetMark(1);
    const auto identity = folder.Path() / "__identity.bin";
    const std::pair<const char*, std::function<std::string(const std::string&)>> cases[] = {
        {"the beginning is missing", [](const std::string& content) { return content.substr(20); }},
        {"the end is missing",
         [](const std::string& content) { return content.substr(0, content.find("DeviceKeys")); }}};
    for (const auto& [name, damage] : cases) {
        SCOPED_TRACE(name);
        const std::string damaged = damage(*platform::ReadFile(identity));
        for (const char* file : {"__identity.bin", "__identity_probe.bin"})
            std::ofstream(folder.Path() / file) << damaged;
        host.Fail("Identity/Login", 99);
        Start();
        EXPECT_FALSE(driver.IsShown("AlertDialog")) << "no new account while the service cannot look up the device key";
        host.Fail("Identity/Login", 0);
        Start();
        EXPECT_EQ(GameState::GameAccountId, ownAccount);
        EXPECT_EQ(GetMark(), 1);
        EXPECT_FALSE(driver.IsShown("AlertDialog")) << "no message, since the account was recovered";
    }
}

TEST_F(LostAccountTest, ANewAccountKeepsTheProfilePicture) {
    for (int other = 0; other < 500; ++other) { // fills the cache with newer pictures of other players
        const auto cachedPicture = folder.Path() / "Images" / std::to_string(other);
        std::filesystem::create_directories(cachedPicture);
        std::filesystem::last_write_time(cachedPicture,
                                         std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
    }
    auto& pictures = dynamic_cast<ProfileImageCache&>(*PictureService::Current);
    EXPECT_TRUE(Await(pictures.UploadCustomProfilePicture(platform::Bitmap(4, 4).ToPng())));
    EXPECT_EQ(Await(ServiceLocator::Social->UpdateScreenName("Robin", "profile_picture")), ServiceError::OK);
    TempFolder empty;
    StartWithServiceData(empty.Path());
    EXPECT_EQ(Me().ScreenName, "Robin");
    EXPECT_EQ(Me().AvatarUrl, "profile_picture");
    EXPECT_GT(Me().ProfilePictureTimestamp, 0);
}

} // namespace client
