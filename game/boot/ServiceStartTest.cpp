// Tests the game with a real service: how it starts, signs in and uploads saves, and what happens if requests fail.
#include "game/GameTest.h"

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceClient.h"
#include "app/ServiceLocator.h"
#include "app/util/ApplicationVersion.h"
#include "economy/promo_codes/PromotionCodes.h"
#include "game/boot/LocalIdentity.h"
#include "game/boot/OtherDevice.h"
#include "game/MainGame.h"
#include "lobby/motd/MOTDManager.h"
#include "modes/race/RaceRules.h"
#include "platform/core/Dates.h"
#include "platform/core/Files.h"
#include "platform/devices/MessageHub.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Text.h"
#include "platform/scene/Node.h"
#include "platform/widgets/ScrollView.h"
#include "services/codes/PromoCodeManager.h"
#include "services/identity/UserAccountManager.h"
#include "services/links/LinkManager.h"
#include "services/social/ProfileImageCache.h"
#include "services/social/SignIn.h"
#include "services/social/SocialManager.h"
#include "services/storage/CloudSaves.h"
#include "services/TestService.h"
#include "social/account/AccountFormView.h"
#include "social/account/NetworkConnect.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/RemoteConfigurationManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"

#include <gmock/gmock.h>

namespace client {

namespace {

using namespace std::chrono_literals;

class ServiceStartTest : protected TestService, public GameTest {
protected:
    ServiceStartTest() : TestService(WithPromoCode()) {}

    static backend::Settings WithPromoCode() {
        backend::Settings settings = SettingsOfGame();
        settings.promoCodes = {{"HELLO", "e_resource_coin,5"}, {"Grüße", "e_resource_coin,5"}};
        return settings;
    }
    /// Returns the text of the popup that has stopped the game. Without a popup, returns "plays" if the home screen is
    /// open, otherwise "nothing".
    std::string Outcome() {
        for (const char* popup : {"PanicPopup", "NewVersionPopup", "SessionPanicPopup", "AccountDeletedDialog"})
            if (driver.IsShown(popup))
                if (const auto* text = driver.Find(fmt::format("{}/BodyText", popup)))
                    return text->Get<platform::Text>()->GetText();
        return driver.IsShown("LobbyScene") ? "plays" : "nothing";
    }
    static void SetMark(int value) {
        WrapErrors(Enqueue(game::CreateSetFlagCommand("Mark", value)));
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    }
    static int GetMark() { return game::GetFlag(*GameState::Player, "Mark", 0); }
};

} // namespace

TEST_F(ServiceStartTest, ThePlayerReturnsWithAndWithoutALocalSave) {
    Start();
    ASSERT_EQ(Outcome(), "plays");
    const auto id = GameState::GameAccountId;
    EXPECT_EQ(GameState::Player->record.id(), id);
    Start();
    ASSERT_EQ(Outcome(), "plays");
    EXPECT_EQ(GameState::GameAccountId, id);

    SetMark(7);
    MainGame::Instance->Restart(); // writes the last save to the disk, and uploads it during the next start
    RunUntilIdle();
    engine.reset();
    std::filesystem::remove_all(SaveFolder());
    Start();
    ASSERT_EQ(Outcome(), "plays");
    EXPECT_EQ(GetMark(), 7);
}

TEST_F(ServiceStartTest, AnOfflinePlayerKeepsEverythingInANewAccount) {
    SetApiHost("");
    Start();
    const auto formerPlayer = GameState::GameAccountId;
    driver.Tap("PlayButton");
    driver.Tap("StartGameBtn");
    RunUntilIdle();
    SetMark(3);
    std::ofstream(PendingRequestsFile(formerPlayer)) << "[]";
    SetApiHost(host.Address());
    Start();
    EXPECT_FALSE(exists(PendingRequestsFile(formerPlayer))) << "pending requests move to the new account";
    ASSERT_EQ(Outcome(), "plays");
    const game::Player& player = GameState::Player->record;
    EXPECT_NE(player.id(), formerPlayer);
    EXPECT_EQ(GetMark(), 3);
    ASSERT_FALSE(player.practice_matches().empty());
    EXPECT_FALSE(player.ShortDebugString().contains(std::to_string(formerPlayer)));
    SetApiHost(""); // a player with an account can also play offline
    Start();
    EXPECT_EQ(GetMark(), 3);
}

TEST_F(ServiceStartTest, ANewPlayerWithARejectedCopyPlaysOffline) {
    host.Fail("Identity/CreateAccount", 9, 403);
    Start();
    ASSERT_EQ(Outcome(), "plays");
    EXPECT_EQ(Read("OfflineRow/body"), Loc::alize("offline_row_new_copy"));
    const auto id = GameState::GameAccountId;
    SetMark(5);
    host.Fail("Identity/CreateAccount", 0);
    Start();
    EXPECT_FALSE(ApiHost().empty());
    EXPECT_NE(GameState::GameAccountId, id) << "the service has created an account";
    EXPECT_EQ(GetMark(), 5);
}

TEST_F(ServiceStartTest, ARejectedTokenIsRenewed) {
    Start();
    const auto id = GameState::GameAccountId;
    for (const int refusal : {ServiceError::InvalidUserSessionToken, ServiceError::ExpiredUserSessionToken}) {
        host.Fail("Identity/RefreshAccount", 1, 200, fmt::format(R"({{"Successful":false,"ErrorCode":{}}})", refusal));
        Start();
        EXPECT_FALSE(ApiHost().empty()) << "the game is offline";
        EXPECT_EQ(GameState::GameAccountId, id);
    }

    for (const char* file : {"__identity.bin", "__identity_probe.bin"}) {
        // Makes the stored tokens expired, as if the player had been away for a year.
        std::string text = *ReadAllText(folder.Path() / file);
        text.insert(text.find(R"("sessionTokenExpires":)") + 22, R"(1,"was":)");
        ASSERT_TRUE(WriteAllText(folder.Path() / file, text));
    }
    Start();
    EXPECT_FALSE(ApiHost().empty()) << "the game is offline";
    EXPECT_EQ(GameState::GameAccountId, id);
}

TEST_F(ServiceStartTest, AWrongDigitInTheIdentityFileKeepsTheAccount) {
    Start();
    const auto id = GameState::GameAccountId;
    const auto file = folder.Path() / "__identity.bin";
    EXPECT_EQ(status(file).permissions(), std::filesystem::perms(0600))
        << "only the owner of this file may read the credentials";
    std::string text = *ReadAllText(file);
    ++text[text.find(R"("ActiveUserAccount":)") + 20];
    ASSERT_TRUE(WriteAllText(file, text));
    Start();
    EXPECT_EQ(Outcome(), "plays");
    EXPECT_EQ(GameState::GameAccountId, id);
}

TEST_F(ServiceStartTest, ALostAccountKeepsTheSave) {
    Start();
    SetMark(4);
    const auto formerPlayer = GameState::GameAccountId;
    for (const char* file : {"__identity.bin", "__identity_probe.bin"})
        ASSERT_TRUE(WriteAllText(folder.Path() / file, "scribbles"));
    Start();
    EXPECT_NE(GameState::GameAccountId, formerPlayer);
    EXPECT_EQ(GetMark(), 4);
    EXPECT_EQ(Read("AlertDialog/HeaderText"), Loc::alize(game::System, "new_account_header"));
    Tap("AlertDialog/ButtonText");
    Start();
    EXPECT_EQ(GetMark(), 4);
    EXPECT_FALSE(driver.IsShown("AlertDialog")) << "the message is shown only once";
}

TEST_F(ServiceStartTest, ATemporaryErrorOfTheServiceKeepsTheAccount) {
    Start();
    const auto id = GameState::GameAccountId;
    host.FailAfter(1, 200, R"({"Successful":false,"ErrorCode":1006})");
    Start();
    EXPECT_EQ(Outcome(), "plays");
    host.Recover();
    Start();
    EXPECT_EQ(GameState::GameAccountId, id);
    EXPECT_FALSE(ApiHost().empty());
    EXPECT_FALSE(driver.IsShown("AlertDialog"));
}

TEST_F(ServiceStartTest, AResponseWithoutASessionDoesNotEndIt) {
    Start();
    host.Fail("Storage/StorageSession", 1, 200, R"({"Successful":true,"ErrorCode":0})");
    WrapErrors(ServiceLocator::StorageManager->ValidateSession());
    RunUntilIdle();
    EXPECT_EQ(Outcome(), "plays");
}

TEST_F(ServiceStartTest, TheLoadingScreenClosesIfTheServiceIsSilent) {
    Start();
    platform::HttpClient::Get().SetFrameWait(1ms);
    host.SlowDown(0, 1h);
    const auto found = WithLoadingScreen(ServiceLocator::Social->UpdateScreenName("Robin", ""));
    driver.Wait(platform::Seconds(10));
    EXPECT_TRUE(LoadingScreen::IsShowingAndVisible());
    driver.Wait(platform::Seconds(15));
    EXPECT_TRUE(found.IsReady());
    EXPECT_FALSE(LoadingScreen::IsShowingAndVisible());
    EXPECT_TRUE(ServiceLocator::Requests->AcceptsRequests());
    host.Recover();
    platform::HttpClient::Get().SetFrameWait(16ms);
}

TEST_F(ServiceStartTest, ANewDayBeginsOfflineToo) {
    host.SetClockOffset(-86400);
    Start();
    SetMark(5);
    host.FailAfter(0, 503);
    Start();
    ASSERT_FALSE(UnreachableHost().empty());
    EXPECT_LT(backend::ServiceContext::DeviceNow() - ToUnixTime(GameTime::Now()), 3600);
    host.Recover();
}

TEST_F(ServiceStartTest, TheGameReconnectsOnlyAtHome) {
    host.ChangeDiscovery({{"remoteConfig", {{"tea_time", {{"intVal", 4}}}}}});
    Start();
    SetMark(5);
    host.FailAfter(0, 503);
    Start();
    ASSERT_FALSE(UnreachableHost().empty());
    EXPECT_EQ(ServiceLocator::RemoteConfiguration->GetInt("tea_time"), 4)
        << "the last known configuration applies offline";
    host.Recover();
    WrapErrors(AlertDialog::Display("Hello", "He reads"));
    ComeBackAfter(platform::Seconds(5));
    EXPECT_FALSE(UnreachableHost().empty()) << "the game does not reconnect while a dialog is open";
    const auto open = ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync(AccountFormView::LoginId);
    PressBack();
    ComeBackAfter(platform::Seconds(5));
    EXPECT_FALSE(UnreachableHost().empty()) << "the game does not reconnect while a screen opens";
    PressBack();
    EXPECT_TRUE(UnreachableHost().empty());
    EXPECT_EQ(Outcome(), "plays");

    host.Fail("Identity/RefreshAccount", 1000);
    Start();
    ASSERT_FALSE(UnreachableHost().empty());
    for (const bool isTried : {true, false}) {
        CloseOpenDialogs();
        const std::string session = GameState::SessionId;
        WrapErrors(AlertDialog::Display("Hello", "He reads while the answer comes"));
        ComeBackAfter(5s);
        EXPECT_EQ(GameState::SessionId, session);
        PressBack();
        EXPECT_EQ(GameState::SessionId != session, isTried)
            << "only the first return to the home screen tries to reconnect";
    }
}

TEST_F(ServiceStartTest, ASlowConnectionReachesTheServiceToo) {
    Start();
    SetMark(5);
    // Delays each request by a number of frames. With a delay in seconds, the result would depend on the load of the
    // machine.
    const auto slowDown = [](int frames) { platform::HttpClient::Get().SetFrameWait(10s, frames); };
    slowDown(30);
    Start();
    EXPECT_FALSE(ApiHost().empty()) << "half a second for each response is not too slow";
    slowDown(3600);
    Start();
    EXPECT_FALSE(UnreachableHost().empty()) << "the start does not wait long for a slow service";
    slowDown(240);
    CloseOpenDialogs();
    ComeBackAfter(601s); // the game tries to reconnect at most once in ten minutes
    EXPECT_FALSE(ApiHost().empty()) << "reconnecting from the home screen waits longer than a start";
    EXPECT_EQ(Outcome(), "plays");
}

TEST_F(ServiceStartTest, TheRewardPassKeepsItsTabOffline) {
    Start();
    UnlockByTurns(100);
    SetMark(5);
    host.FailAfter(0, 503);
    Start();
    ASSERT_FALSE(UnreachableHost().empty());
    CloseOpenDialogs();
    Tap("RewardPassTab");
    EXPECT_EQ(Read("AlertDialog/HeaderText"), Loc::alize("offline_row"));
}

TEST_F(ServiceStartTest, ThePopupExplainsWhyTheGameCannotStart) {
    Start();
    SetMark(5);
    const auto id = GameState::GameAccountId;
    const auto configure = [&](json::object members) {
        host.ChangeDiscovery({{"appDetails", {{"appConfiguration", std::move(members)}}}});
    };
    const struct {
        const char* name;
        std::function<void()> breakService;
        const char* text;
    } cases[] = {
        {"a newer app is needed", [&] { configure({{"Android", {{"minVersion", "99.0.0"}}}}); }, "update_body"},
        {"closed for the region",
         [&] {
             configure({{"Android", {{"minVersion", ""}}}});
             host.ChangeDiscovery({{"isGeoRestricted", true}});
         },
         "not_here_body"},
        {"maintenance", [&] { configure({{"appDown", true}}); }, "maintenance_body"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.breakService();
        Start();
        EXPECT_EQ(Outcome(), Loc::alize(game::System, c.text));
    }
    host.FailAfter(0, 503);
    Start();
    EXPECT_EQ(Outcome(), "plays") << "an unreachable service does not block the start";
    host.Recover();
    configure({{"appDown", false}});
    host.ChangeDiscovery({{"isGeoRestricted", false}});
    Start();
    EXPECT_EQ(Outcome(), "plays");
    EXPECT_EQ(GameState::GameAccountId, id);
    EXPECT_EQ(GetMark(), 5);

    Environment::Current->AppVersion->set_major_version(99);
    OtherDevice().Play({});
    Start();
    EXPECT_EQ(Outcome(), Loc::alize(game::System, "update_body")) << "another device has saved with a newer version";
}

TEST_F(ServiceStartTest, ANewPlayerSeesAnErrorIfNoAccountCanBeCreated) {
    // A folder in place of the temporary file makes saving the account fail, as if the disk were full.
    create_directory(folder / "__identity.bin.new");
    Start();
    EXPECT_TRUE(driver.IsShown("PanicPopup"));
    std::filesystem::remove(folder / "__identity.bin.new");
    host.FailAfter(1, 503);
    Start();
    EXPECT_TRUE(driver.IsShown("PanicPopup"));
    host.Recover();
    Tap("PanicPopup/ButtonGO");
    EXPECT_EQ(Outcome(), "plays");
}

TEST_F(ServiceStartTest, HomeShowsThatSavesAreRejected) {
    Start();
    // Makes the save larger than the service accepts.
    GameState::Player->record.mutable_rewarded_progressive_debug_log()->resize(6 << 20, 'x');
    ServiceLocator::SimulationManager->ForceSave();
    RunUntilIdle();
    EXPECT_FALSE(AreSavesRefused(GameTime::Now())) << "a single rejected save is not reported";
    host.SetClockOffset(2 * 86400);
    Start();
    CloseOpenDialogs();
    EXPECT_EQ(Read("OfflineRow/title"), Loc::alize("unsaved_row"));
    GameState::Player->record.clear_rewarded_progressive_debug_log();
    Tap("OfflineRow/retry");
    engine->Step(platform::Seconds(1));
    EXPECT_FALSE(driver.IsShown("OfflineRow"));
}

TEST_F(ServiceStartTest, AnExpiredUploadAddressIsRenewed) {
    Start();
    const auto isRefused = [&] {
        ServiceLocator::SimulationManager->ForceSave();
        RunUntilIdle();
        return AreSavesRefused(GameTime::Now() + 48h);
    };
    EXPECT_FALSE(isRefused());
    host.Do([](backend::Service& service) {
        EXPECT_TRUE(service.GetContext().data.Find<backend::Id>("SELECT 1 FROM blob WHERE id LIKE '%-Archive-%'"))
            << "the service keeps one earlier save for each day";
    });
    host.Do([](backend::Service&) {
        backend::ServiceContext::SetTestDate(backend::ServiceContext::DeviceNow() + 9 * 86400);
    });
    EXPECT_TRUE(isRefused()) << "the signed URL has expired";
    EXPECT_FALSE(isRefused());
}

TEST_F(ServiceStartTest, OfflineProgressIsUploadedLater) {
    const auto port = static_cast<unsigned short>(std::stoi(host.Address().substr(host.Address().find(':') + 1)));
    Start();
    SetMark(5);
    RunUntilIdle();
    const auto id = GameState::GameAccountId;
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"no session", [&] { host.Fail("Storage/StorageSession", 4); }},
        {"a rejected account",
         [&] { host.Fail("Identity/RefreshAccount", 1, 200, R"({"Successful":false,"ErrorCode":1107})"); }},
        {"a rejected player", [&] { host.Fail("Social/Init", 1, 200, R"({"Successful":false,"ErrorCode":9100})"); }},
        {"an unreadable server time",
         [&] { host.FailAfter(0, 200, R"({"currentTimeNano":"noon","appDetails":{"appConfiguration":{}}})"); }},
        {"no service, and its cached response is damaged",
         [&] {
             host.Stop();
             ASSERT_TRUE(WriteAllText(folder.Path() / "last_discovery.json", "scribbles"));
         }},
        {"no service", [&] { host.Stop(); }},
    };
    for (const auto& [name, breakService] : cases) {
        SCOPED_TRACE(name);
        breakService();
        Start();
        ASSERT_EQ(Outcome(), "plays");
        EXPECT_EQ(GameState::GameAccountId, id);
        EXPECT_EQ(GetMark(), 5);
        EXPECT_TRUE(driver.IsShown("OfflineRow"));
        EXPECT_FALSE(driver.IsShown("ActiveMatchesEmpty")) << "online matches remain listed";
    }
    SetMark(6);
    host.Start(port);
    Tap("OfflineRow/retry");
    EXPECT_EQ(Outcome(), "plays");
    EXPECT_FALSE(driver.IsShown("OfflineRow"));
    engine.reset();
    std::filesystem::remove_all(SaveFolder());
    Start();
    EXPECT_EQ(GetMark(), 6);

    engine.reset();
    host.Stop();
    TempFolder other;
    platform::Devices::Use({other.Path()});
    Start();
    EXPECT_EQ(Outcome(), Loc::alize(game::System, "panic_offline_body")) << "the first start requires the service";
    engine.reset();
}

TEST_F(ServiceStartTest, TheLastActionIsUploadedWhenTheGameCloses) {
    const std::tuple<const char*, platform::Seconds, void (platform::Engine::*)()> cases[] = {
        {"closed at once", 0s, &platform::Engine::Quit},
        {"closed after saving", 20s, &platform::Engine::Quit},
        {"suspended", 20s, &platform::Engine::Pause},
    };
    for (int mark = 7; const auto& [name, later, leave] : cases) {
        SCOPED_TRACE(name);
        Start();
        WrapErrors(Enqueue(game::CreateSetFlagCommand("Mark", ++mark)));
        if (later > 0s) engine->RunUntilIdle(later);
        (engine.get()->*leave)();
        FinishUpload();
        engine.reset();
        std::filesystem::remove_all(SaveFolder()); // deletes the local saves, as on another device
        Start();
        EXPECT_EQ(GetMark(), mark);
        engine.reset();
    }
}

TEST_F(ServiceStartTest, ADeletedAccountLeadsToANewOne) {
    Start();
    const auto id = GameState::GameAccountId;
    {
        const auto deleted = ServiceLocator::UserAccountManager->DeleteUserAccount();
        RunUntilIdle();
        ASSERT_TRUE(deleted.Result().Successful);
    }
    engine.reset();
    engine = std::make_unique<platform::Engine>();
    StartGame(*engine); // does not wait until the game has loaded, because the dialog opens before that
    for (int i = 0; i < 1000 && !driver.IsShown("AccountDeletedDialog"); ++i) engine->Step();
    EXPECT_EQ(Outcome(), "Your account is gone for good. Thank you for playing!");
    auto& preferences = platform::Devices::Get().store.preferences;
    preferences.SetString("Name", "Robin");
    EXPECT_TRUE(HasSave(id));
    driver.Tap("AccountDeletedDialog/ButtonText");
    RunUntilIdle();
    EXPECT_EQ(Outcome(), "plays");
    EXPECT_NE(GameState::GameAccountId, id);
    EXPECT_FALSE(preferences.HasKey("Name")) << "the deleted player's preferences are removed";
    for (const auto& entry : std::filesystem::directory_iterator(SaveFolder()))
        EXPECT_FALSE(entry.path().filename().string().starts_with(std::to_string(id))) << entry.path();
}

TEST_F(ServiceStartTest, TheSettingsDeleteAnAccountOnlyIfTheServiceConfirms) {
    Start();
    Tap("SettingsButton");
    // Scrolls to the end of the list.
    ServiceLocator::UI->FindDialog<BaseDialog>()->node->GetBelow<platform::ScrollView>()->SetNormalizedPosition({});
    RunUntilIdle();
    Tap("settings_delete_account");
    Tap("ConfirmDialog/RedButton");
    Tap("DeleteAccountDialog/InputText");
    driver.Type("DELETE");
    host.Fail("Identity/DeleteAccount", 1, 200, "<html>");
    Tap("DeleteAccountDialog/deleteAccountButton");
    EXPECT_TRUE(driver.IsShown("AlertDialog")) << "a message says that the account was not deleted";
    Tap("AlertDialog/ButtonText");
    driver.Tap("DeleteAccountDialog/deleteAccountButton");
    for (int i = 0; i < 3000 && !driver.IsShown("AccountDeletedDialog"); ++i) engine->Step();
    EXPECT_EQ(Outcome(), "Your account is gone for good. Thank you for playing!");
}

TEST_F(ServiceStartTest, HomeOpensDespiteInvalidNewsAndMatches) {
    host.ChangeDiscovery({{"motdsConfiguration", "[{\"Id\": "}});
    host.Fail("Social/Match/RefreshMatches", 20, 200, "<html>");
    Start();
    EXPECT_EQ(Outcome(), "plays");
    EXPECT_TRUE(driver.IsShown("PlayButton"));
}

TEST_F(ServiceStartTest, AnotherDeviceWithTheSameAccountIsNoticedAndTheNewerSaveWins) {
    Start();
    const auto id = GameState::GameAccountId;
    auto attached = ServiceLocator::UserAccountManager->AttachEmail("anna@example.org", "secret");
    RunUntilIdle();
    ASSERT_TRUE(attached.Result().Successful) << attached.Result().ErrorCode;
    SetMark(1);
    MainGame::Instance->Restart();
    RunUntilIdle();
    engine.reset();

    // Sets the service's clock ahead. Otherwise the save of the first device could seem newer than that of the second
    // device.
    host.SetClockOffset(3600);
    TempFolder other;
    platform::Devices::Use({other.Path()});
    Start();
    EXPECT_NE(GameState::GameAccountId, id);
    const auto wrong = ServiceLocator::UserAccountManager->LoginToUserAccount("anna@example.org", "guess");
    RunUntilIdle();
    EXPECT_FALSE(wrong.Result().Successful);
    const auto login = ServiceLocator::UserAccountManager->LoginToUserAccount("anna@example.org", "secret");
    RunUntilIdle();
    ASSERT_TRUE(login.Result().DidSwitchAccounts);
    Start();
    EXPECT_EQ(GameState::GameAccountId, id);
    EXPECT_EQ(GetMark(), 1);
    SetMark(2);
    RunUntilIdle(); // waits until the save is uploaded
    MainGame::Instance->Restart();
    RunUntilIdle();
    engine.reset();

    platform::Devices::Use({folder.Path()});
    Start();
    EXPECT_EQ(GetMark(), 2);
    // Begins a new session for the same account, as another device would. This ends the session of the running game.
    const auto session = std::make_shared<StorageManager>();
    const auto begun = session->Init(ServiceLocator::UserAccountManager->Caller());
    RunUntilIdle();
    ASSERT_TRUE(begun.Result());
    WrapErrors(ServiceLocator::StorageManager->ValidateSession());
    RunUntilIdle();
    EXPECT_EQ(Outcome(), "Quibblets was opened on another device. Restart to play here.");
}

TEST_F(ServiceStartTest, TheGameContinuesWithProgressFromAnotherDevice) {
    const std::string version = game::ToVersionString(game::ApplicationVersion());
    for (const auto away : {60s, 3600s}) {
        SCOPED_TRACE(away.count());
        Start();
        SetMark(1);
        engine->Pause();
        RunUntilIdle();

        const auto session = std::make_shared<StorageManager>();
        const auto begun = session->Init(ServiceLocator::UserAccountManager->Caller());
        RunUntilIdle();
        ASSERT_TRUE(begun.Result());
        const auto cloud = std::make_shared<CloudSaves>(session, version, &GameTime::Now);
        const auto found = cloud->Init(Environment::SaveStateBlobNames());
        RunUntilIdle();
        ASSERT_TRUE(found.Result());
        game::Player player = GameState::Player->record;
        (*player.mutable_flags())["Mark"] = 2;
        const auto saved = cloud->Save(Environment::MainPlayerStateBlobName(), "", player.SerializeAsString());
        RunUntilIdle();
        ASSERT_TRUE(saved.Result());
        host.FailAfter(0, 503);
        const auto unread = cloud->Fetch(Environment::MainPlayerStateBlobName());
        RunUntilIdle();
        EXPECT_FALSE(unread.Result().Successful) << "a failed download is not reported as a missing save";
        host.Recover();

        engine->Resume(away);
        RunUntilIdle();
        if (away == 60s) { // too short for an automatic restart
            EXPECT_EQ(Outcome(), "Quibblets was opened on another device. Restart to play here.");
            MainGame::Instance->Restart();
            RunUntilIdle();
        }
        EXPECT_EQ(Outcome(), "plays");
        EXPECT_EQ(GetMark(), 2);
    }
}

TEST_F(ServiceStartTest, PlayersFindAndFollowEachOther) {
    const auto rename = [&](const char* name, const char* icon) {
        const auto named = ServiceLocator::Social->UpdateScreenName(name, icon);
        RunUntilIdle();
        return named.Result();
    };
    Start();
    const auto zebulon = GameState::GameAccountId;
    EXPECT_EQ(rename("Z\u00eb \"bulon\"", "Avatar:Fox"), ServiceError::OK);
    EXPECT_EQ(rename("Z", ""), 9001);
    engine.reset();

    TempFolder other;
    platform::Devices::Use({other.Path()});
    Start();
    ASSERT_EQ(Outcome(), "plays");
    SocialManager& social = *ServiceLocator::Social;
    EXPECT_EQ(social.Me().PlayerId, GameState::GameAccountId);
    EXPECT_FALSE(social.Bots().empty());
    EXPECT_EQ(game::FindRaceRivals(), social.Bots()) << "races require the bots of the service";

    const auto found = social.SearchForPlayers("z\u00eb");
    RunUntilIdle();
    ASSERT_EQ(found.Result()->size(), 1u);
    EXPECT_EQ(found.Result()->at(0).PlayerId, zebulon);
    EXPECT_EQ(found.Result()->at(0).ScreenName, "Z\u00eb \"bulon\"");
    EXPECT_EQ(found.Result()->at(0).AvatarUrl, "Avatar:Fox");
    const auto followed = social.UpdateFollowingStatus(true, zebulon, false);
    RunUntilIdle();
    EXPECT_EQ(followed.Result(), ServiceError::OK);
    EXPECT_THAT(social.Me().FollowingPlayerIds, testing::ElementsAre(zebulon));

    Start();
    EXPECT_TRUE(ServiceLocator::Social->IsFriend(zebulon));
    // The profile contains statistics that the client has uploaded. The client must be able to parse them.
    PlayerProfile me = ServiceLocator::Social->Me();
    me.ParseIfNecessary();
    EXPECT_TRUE(me.HasValidStats);
}

TEST_F(ServiceStartTest, CodesGiveTheirRewardOnceAndLinksAreRemembered) {
    Start();
    const auto offer = ApplyPromotionCode(" hello ");
    RunUntilIdle();
    EXPECT_TRUE(offer.Result().Successful) << offer.Result().ErrorCode;
    const auto offerInLowerCase = ApplyPromotionCode("grüße");
    RunUntilIdle();
    EXPECT_TRUE(offerInLowerCase.Result().Successful) << offerInLowerCase.Result().ErrorCode;
    const auto unknown = ServiceLocator::PromotionCodeManager->CheckPromotion("WHAT"),
               used = ServiceLocator::PromotionCodeManager->CheckPromotion("HELLO");
    RunUntilIdle();
    EXPECT_EQ(unknown.Result().ErrorCode, 5001);
    EXPECT_EQ(used.Result().ErrorCode, 5005);

    const auto link = ServiceLocator::LinkManager->CreateLink("AppAction=InvitedByPlayer", true);
    RunUntilIdle();
    ASSERT_TRUE(link.Result());
    const auto clicked = ServiceLocator::LinkManager->ClickLink(link.Result()->UniqueID);
    RunUntilIdle();
    ASSERT_TRUE(clicked.Result());
    EXPECT_EQ(clicked.Result()->CreatedByPlayer, GameState::GameAccountId);

    SetMark(5);
    host.FailAfter(0, 503);
    Start();
    ASSERT_FALSE(UnreachableHost().empty());
    const auto offlineResult = ApplyPromotionCode("GEMS");
    RunUntilIdle();
    EXPECT_EQ(offlineResult.Result().ErrorCode, int(game::Refusal::NoAnswer));
}

TEST_F(ServiceStartTest, AProfilePictureIsDownloadedIfTheCachedOneIsInvalid) {
    Start();
    const auto me = GameState::GameAccountId;
    auto* pictures = dynamic_cast<ProfileImageCache*>(PictureService::Current.get());
    ASSERT_TRUE(pictures);

    const auto uploaded = pictures->UploadCustomProfilePicture(platform::Bitmap(4, 4).ToPng());
    RunUntilIdle();
    ASSERT_TRUE(uploaded.Result());
    EXPECT_GT(ServiceLocator::Social->Me().ProfilePictureTimestamp, 0);
    const auto cachedPicture =
        folder.Path() / "Images" / fmt::format("profile_image_{}", me) / fmt::format("profile_image_{}_18.bytes", me);
    ASSERT_TRUE(std::filesystem::exists(cachedPicture));
    // Replaces the cached picture with one that is too large. Older versions stored such pictures.
    std::ofstream(cachedPicture) << platform::Bitmap(1025, 1).ToPng();
    const auto url = pictures->GetCustomProfilePictureUrl(me);
    RunUntilIdle();
    const auto loaded =
        pictures->LoadProfileImage(url.Result(), fmt::format("profile_image_{}", me),
                                   std::to_string(ServiceLocator::Social->Me().ProfilePictureTimestamp));
    RunUntilIdle();
    ASSERT_TRUE(loaded.Result().texture);
    EXPECT_EQ(loaded.Result().texture->Pixels()->Width(), 4);
}

TEST_F(ServiceStartTest, CampaignsBringTheirMessages) {
    host.ChangeSettings([](backend::Settings& files) {
        files.community["LiveOps"] = json::parse(R"([{
            "Number": 1, "FirstStart": 1704585600, "RepeatSeconds": 604800, "LengthSeconds": 604800,
            "TemplateName": "news", "Configuration": {"Effects": [
                {"EffectType": "MOTD", "MOTD": {"Template": "ImageWithTimer", "Header": "Hello", "AlwaysLive": true}},
                {"EffectType": "MOTD", "MOTD": {"Template": "Nonsense"}}]}}])");
    });
    Start();
    const auto messages = ServiceLocator::MOTDs->GetRelevantMOTDs();
    const auto hello = std::ranges::find(messages, "Hello", &MOTD::Header);
    ASSERT_NE(hello, messages.end());
    EXPECT_GT(hello->Id, 300'000'000);
    EXPECT_GT(hello->ExpiresDate, GameTime::Now());
}

TEST_F(ServiceStartTest, OnlyTheFirstSessionOfAPlayerIsTraced) {
    const auto isTraced = [&] {
        const bool found = platform::ReadFile(host.Outbox()).value_or("").contains("Load sequence completed");
        std::filesystem::remove(host.Outbox());
        return found;
    };
    Start();
    EXPECT_TRUE(isTraced());
    Start();
    EXPECT_FALSE(isTraced());
}

TEST_F(ServiceStartTest, SigningInWithGoogleRestoresTheAccount) {
    const auto signIn = [&](SignInProvider provider) {
        const auto task = SignInWith(provider);
        RunUntilIdle();
        return task.Result();
    };
    Start();
    const auto me = GameState::GameAccountId;
    EXPECT_EQ(platform::Devices::Get().messages.Topics().count(std::to_string(me)), 1u);
    for (const SignInProvider provider : {SignInProvider::Google, SignInProvider::Facebook}) {
        const SignInResult result = signIn(provider);
        EXPECT_TRUE(result.Successful) << result.ErrorCode;
        EXPECT_FALSE(result.DidSwitchAccounts);
        EXPECT_TRUE(IsSignedInWith(provider));
    }
    EXPECT_TRUE(ServiceLocator::Social->Me().FacebookUser);
    engine.reset();

    TempFolder other;
    platform::Devices::Use({other.Path()});
    Start();
    EXPECT_NE(GameState::GameAccountId, me);
    WrapErrors(ConnectWith(SignInProvider::Google));
    RunUntilIdle();
    EXPECT_EQ(GameState::Player->record.id(), me) << "the player's save is opened immediately";
    engine.reset();
}

} // namespace client
