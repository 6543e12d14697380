#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/Panic.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/GameFile.h"
#include "game/boot/LocalIdentity.h"
#include "game/boot/MainLoadingScreen.h"
#include "game/GameTest.h"
#include "game/MainGame.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/board/BoardLayout.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Text.h"
#include "platform/input/Input.h"
#include "platform/sound/Sound.h"
#include "simulation/SaveFiles.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/Resources.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/localization/LocalizationManager.h"
#include "ui/UIManager.h"

namespace client {

using namespace std::chrono_literals;

class BootTest : public GameTest {
protected:
    ~BootTest() override { GameConstants::IsReleaseBuild = true; }
};

TEST_F(BootTest, OpensTheFirstSceneAndFindsThePlayerAgain) {
    platform::LogRecorder log;
    Start();
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
    EXPECT_FALSE(driver.IsShown("MainLoadingScreen"));
    const auto player = GameState::Player->record.id();
    const auto version = GameState::Player->record.save_version();
    EXPECT_EQ(log.Count("Uncaught"), 0) << fmt::format("{}", fmt::join(log.Lines(), "\n"));

    MainGame::Instance->Restart();
    EXPECT_TRUE(GameState::IsRestarting);
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
    EXPECT_FALSE(GameState::IsRestarting);

    Start();
    EXPECT_EQ(GameState::Player->record.id(), player);
    EXPECT_GT(GameState::Player->record.save_version(), version);
}

TEST_F(BootTest, FindsThePlayerByTheSaveAlone) {
    Start();
    const auto player = GameState::GameAccountId;
    auto& preferences = platform::Devices::Get().store.preferences;
    preferences.DeleteKey("GameAccountId");
    preferences.Save();
    const auto olderSave = SaveFiles::SavePathOf(SaveFolder(), player + 2);
    copy_file(SaveFiles::SavePathOf(SaveFolder(), player), olderSave);
    last_write_time(olderSave, last_write_time(olderSave) - 24h);
    Start();
    EXPECT_EQ(GameState::GameAccountId, player);
    preferences.SetString("GameAccountId", std::to_string(player + 1));
    preferences.Save();
    Start();
    EXPECT_EQ(GameState::GameAccountId, player) << "without a save for the stored id, the game opens the newest save";
}

TEST_F(BootTest, ARestartKeepsTheLastCommandAndUsesTheNewLanguage) {
    Start();
    WrapErrors(Enqueue(game::CreateSetFlagCommand("HasSeenTheMoon", 8)));
    ServiceLocator::LocalizationManager = std::make_shared<EditorLocalizationManager>("ru");
    MainGame::Instance->Restart();
    RunUntilIdle();
    EXPECT_EQ(game::GetFlag(*GameState::Player, "HasSeenTheMoon", 0), 8);
    const auto& screen = *MainGame::Instance->LoadingScreen->node;
    EXPECT_EQ(screen.Find("StaticLoadingLabel")->Get<platform::Text>()->GetText(),
              Loc::alize(game::System, "loading_title_main"));

    WrapErrors(Enqueue(game::CreateSetFlagCommand("HasSeenTheMoon", 9)));
    WrapErrors(AlertDialog::Display("Hello", "He reads", {}, true));
    MainGame::Instance->OnStorageSessionInvalidated();
    EXPECT_FALSE(Enqueue(game::CreateSetFlagCommand("HasSeenTheMoon", 10)).Result().successful())
        << "commands are rejected after another device has taken over";
    driver.Tap("SessionPanicPopup/ButtonGO"); // the popup appears above any dialog
    RunUntilIdle();
    EXPECT_EQ(game::GetFlag(*GameState::Player, "HasSeenTheMoon", 0), 9) << "changes from before the takeover are kept";
}

TEST_F(BootTest, ARewardThatIsStillDueComesBeforeTheFirstScene) {
    Start();
    const int coins = game::GetCoins(*GameState::Player, GameTime::Now());
    WrapErrors(Enqueue(game::CreateSetFlagCommand("freecash_status", 1)));
    MainGame::Instance->Restart();
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("LobbyScene"));
    driver.Tap("SingleRewardCelebrationDialog/GreenButton");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
    EXPECT_GT(game::GetCoins(*GameState::Player, GameTime::Now()), coins);
}

TEST_F(BootTest, LeadsToABoardWhereLettersCanBePlaced) {
    Start();
    driver.Tap("PlayButton");
    driver.Tap("StartGameBtn");
    RunUntilIdle();
    const platform::Node& scene = *ServiceLocator::UI->ActiveScene()->node;
    const auto tray = scene.GetBelow<TurnLetters>()->LettersIn(LetterPlace::Tray);
    ASSERT_EQ(tray.size(), 5u);
    for (const auto* tile : scene.GetBelow<BoardLayout>()->Tiles()) {
        if (!tile->IsLetterCell() || tile->IsSolved() || !tile->IsAnswer(tray[0]->Letter())) continue;
        driver.Drag(tray[0]->node->Name(), tile->node->Name());
        RunUntilIdle();
        EXPECT_TRUE(tray[0]->place == LetterPlace::On(tile->Cell()));
        return;
    }
    FAIL() << "no free cell accepts the letter";
}

TEST_F(BootTest, AMatchCanBeStartedAgainAfterABoardWasMissing) {
    engine = std::make_unique<platform::Engine>();
    StartGame(*engine);
    while (!ServiceLocator::LevelTemplates) engine->Step();
    ServiceLocator::LevelTemplates->KnownLevelsByDifficulty.clear();
    (*GameState::Player->record.mutable_experiment_overrides())["curated_level_ftue_01"] = 0;
    RunUntilIdle();
    driver.Tap("PlayButton");
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("Tile_0_0"));
    driver.Tap("AlertDialog/ButtonText");
    RunUntilIdle();
    driver.Tap("PlayButton");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("Tile_0_0"));
}

TEST_F(BootTest, TheGameCanBeQuitDuringStartup) {
    engine = std::make_unique<platform::Engine>();
    StartGame(*engine);
    while (!ServiceLocator::UI) engine->Step();
    platform::Input::Get().PressKey(platform::Key::Back);
    engine->Step();
    EXPECT_EQ(Read("HeaderText"), "Are you sure?");
    driver.timeout = 400ms; // the button must react this early, since the loading screen soon disappears
    driver.Tap("RedButton");
    EXPECT_TRUE(engine->IsQuitting());
}

TEST_F(BootTest, DamagedFilesDoNotPreventTheStart) {
    Start();
    const auto player = GameState::Player->record.id();
    // Waits for the save, so that no other thread writes files during the test.
    ASSERT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    const auto files = GatherFiles(folder.Path(), true);
    EXPECT_GE(files.size(), 5u);
    for (const auto& file : files) {
        SCOPED_TRACE(file.string());
        const std::string content = ReadAllText(file).value();
        for (const std::string& damaged : {content.substr(0, content.size() / 2), std::string("\xff{\0", 3)}) {
            engine.reset();
            std::ofstream(file) << damaged;
            platform::Devices::Use({folder.Path()});
            Start();
            EXPECT_TRUE(driver.IsShown("LobbyScene")) << damaged.size() << " bytes of " << content.size();
            EXPECT_EQ(GameState::Player->record.id(), player);
        }
    }
}

TEST_F(BootTest, ALongSuspensionRestartsTheGame) {
    Start();
    const struct {
        const char* name;
        platform::Seconds away;
        bool restarts;
    } cases[] = {{"short absence", 899s, false}, {"long absence", 901s, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto session = GameState::SessionId;
        ComeBackAfter(c.away);
        EXPECT_EQ(GameState::SessionId != session, c.restarts);
        EXPECT_TRUE(driver.IsShown("LobbyScene"));
    }
    const auto session = GameState::SessionId;
    engine->StepAfter(901s);
    RunUntilIdle();
    EXPECT_NE(GameState::SessionId, session) << "the game also restarts if the device was asleep for a long time";
}

TEST_F(BootTest, TheLoadingScreenCanCoverTheRunningGame) {
    Start();
    const auto loaded = MainGame::Instance->LoadingScreen->BeginLoad(true);
    engine->Step();
    EXPECT_TRUE(driver.IsShown("AdLoadingText"));
    WrapErrors(MainGame::Instance->LoadingScreen->EndFakeLoad(200ms));
    driver.Wait(300ms);
    EXPECT_TRUE(loaded.IsReady());
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("MainLoadingScreen"));
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
}

TEST_F(BootTest, APanicOffersItsSolution) {
    const struct {
        const char* name;
        PanicSolution solution;
        bool isRelease;
        const char *header, *body, *button, *second;
    } cases[] = {
        {"failure in a release build", PanicSolution::Restart, true, "Oops", "Come back later", "panic_restart", ""},
        {"failure in a development build", PanicSolution::Restart, false, "Oops", "Come back later\n\nE 7",
         "panic_restart", "delete_user_blob"},
        {"maintenance", PanicSolution::AppDown, true, "Oops", "Come back later", "panic_restart", ""},
        {"outdated version", PanicSolution::Update, true, "Oops", "Come back later", "panic_go_to_store", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        GameConstants::IsReleaseBuild = c.isRelease;
        Start();
        Panic({"First", "", "overtaken by the second", PanicSolution::Restart});
        Panic({"Oops", "Come back later", "E 7", c.solution});
        engine->Step();
        EXPECT_EQ(Read("HeaderText"), c.header);
        EXPECT_EQ(Read("BodyText"), c.body);
        EXPECT_EQ(Read("ButtonText"), Loc::alize(game::System, c.button));
        EXPECT_EQ(Read("SecondaryButtonText"), *c.second ? Loc::alize(game::System, c.second) : "");
        platform::Input::Get().PressKey(platform::Key::Back);
        engine->Step();
        EXPECT_TRUE(MainGame::Instance->IsPanicked()) << "the back key does not close the popup";
        driver.Tap("ButtonGO");
        RunUntilIdle();
        if (c.solution == PanicSolution::Update) {
            EXPECT_EQ(platform::Devices::Get().bridge.CallsOf("SystemServices.OpenUrl").size(), 1u)
                << "the button opens the store";
            continue;
        }
        EXPECT_FALSE(MainGame::Instance->IsPanicked());
        EXPECT_TRUE(driver.IsShown("LobbyScene"));
    }
}

TEST_F(BootTest, AFullDiskIsExplained) {
    Start();
    Panic({"Oops", "An error occurred", "Save failure Disk full. Path 7.bytes", PanicSolution::Restart});
    Panic({"Oops", "", "and therefore this failed as well", PanicSolution::Restart});
    engine->Step();
    const std::string fullDisk = Loc::alize(game::System, "disk_full_body");
    EXPECT_EQ(Read("BodyText"), fullDisk);
    EXPECT_EQ(Read("HeaderText"), Loc::alize(game::System, "disk_full_header"));

    for (const char* name : {"GameData.zip", "HintDatabase.1.0.000.txt"}) {
        SCOPED_TRACE(name);
        const auto file = folder / name, replacement = folder / (std::string(name) + ".new");
        ASSERT_TRUE(std::filesystem::remove(file)) << "the first start has created the file";
        std::filesystem::create_symlink("/dev/full", replacement);
        Start();
        EXPECT_EQ(Read("BodyText"), fullDisk);
        std::filesystem::remove(replacement);
    }
}

TEST_F(BootTest, TheServiceMayPreventTheStart) {
    GameConstants::IsReleaseBuild = false;
    Start();
    const auto player = GameState::GameAccountId;
    const struct {
        const char *name, *answer, *header, *button;
    } cases[] = {
        {"outdated version", R"({"appDetails": {"appConfiguration": {"Android": {"minVersion": "99.0.0"}}}})",
         "update_header", "panic_go_to_store"},
        {"unreadable response", "[", "panic_offline_header", "panic_restart"},
        {"maintenance and blocked country",
         R"({"isGeoRestricted": true, "appDetails": {"appConfiguration": {"appDown": true}}})", "maintenance_header",
         "panic_restart"},
        {"blocked country", R"({"isGeoRestricted": true, "appDetails": {"appConfiguration": {}}})", "not_here_header",
         "panic_restart"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::ofstream(folder / "discovery.json") << c.answer;
        Start();
        EXPECT_TRUE(GameState::LoadComplete);
        EXPECT_EQ(Read("HeaderText"), Loc::alize(game::System, c.header));
        EXPECT_EQ(Read("ButtonText"), Loc::alize(game::System, c.button));
    }

    std::filesystem::remove(folder / "discovery.json");
    driver.Tap("ResetButton");
    driver.Tap("ConfirmDialog/RedButton");
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("LobbyScene"));
    EXPECT_NE(GameState::GameAccountId, player) << "the reset creates a new account";
}

TEST_F(BootTest, SoundIsPausedDuringASuspension) {
    Start();
    const auto& sound = dynamic_cast<const platform::SilentSound&>(platform::Sound::Get());
    ServiceLocator::Preferences->SetHapticsEnabled(false);
    engine->Pause();
    EXPECT_EQ(platform::Devices({folder.Path()}).store.preferences.GetInt("Haptics", 1), 0)
        << "settings are saved when the game is suspended";
    EXPECT_TRUE(sound.isPaused);
    engine->Resume(platform::Seconds(5));
    EXPECT_FALSE(sound.isPaused);
}

} // namespace client
