#pragma once

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/Lists.h"
#include "app/util/TempFolder.h"
#include "backend/Blobs.h"
#include "backend/ServiceHost.h"
#include "content/EntityTemplateManager.h"
#include "game/boot/LocalIdentity.h"
#include "game/Game.h"
#include "platform/scene/Engine.h"
#include "services/identity/UserAccountManager.h"
#include "services/storage/CloudSaves.h"
#include "simulation/LocalSimulationManager.h"
#include "simulation/SaveFiles.h"
#include "social/profile/CustomCountryDialog.h"
#include "ui/Features.h"

namespace client {

/// Simulates a second device of the player. In this class, "here" is the device of the test's game, and "there" is the
/// second device.
class OtherDevice {
public:
    /// Answers for the player when the second device asks which save to continue. Returns true for the second device's
    /// own save.
    std::function<bool(const game::Player& there, const game::Player& here)> choose;

    /// Creates a command that the game regards as an action of the player. A command that sets a flag would not count.
    static game::PlayerCommand CreatePlayerAction() { return game::CreateSetCustomCountryCommand("GB", false); }

    void Play(const std::vector<game::PlayerCommand>& commands, bool isOnline = true) { Run(commands, isOnline, true); }
    /// Opens the game on the second device, runs these commands without any action of the player, and closes it.
    void Open(const std::vector<game::PlayerCommand>& commands = {}) { Run(commands, true, false); }

    /// Calls `play`, which must play on the second device, while the test's game is still uploading its last save.
    void PlayDuringUpload(backend::Server& service, Random& dice, const std::function<void()>& play) {
        const auto uploadOutcome = backend::Server::Fate(dice.Next(3));
        service.HoldNextSave();
        platform::Engine::Get().Pause();
        while (!service.IsHoldingSave() && ContinueUpload(platform::Seconds(.01)))
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // If the game had nothing to upload, cancels HoldNextSave, which would otherwise hold back a later save.
        if (!service.IsHoldingSave()) service.ReleaseHeldSave(uploadOutcome);
        if (dice.Next(2)) onGameOpened = [&] { service.ReleaseHeldSave(uploadOutcome); };
        play();
        onGameOpened = {};
        service.ReleaseHeldSave(uploadOutcome);
        platform::Engine::Get().Resume(std::chrono::minutes(1));
    }

    game::Player record; // the player's record when the second device last closed the game
    const TempFolder folder;

private:
    void Run(const std::vector<game::PlayerCommand>& commands, bool isOnline, bool isPlaying) {
        const std::string version = game::ToVersionString(*Environment::Current->AppVersion);
        std::shared_ptr<CloudSaves> cloud;
        if (isOnline) {
            const auto storage = std::make_shared<StorageManager>();
            ASSERT_TRUE(Await(storage->Init(ServiceLocator::UserAccountManager->Caller())));
            cloud = std::make_shared<CloudSaves>(storage, version, &GameTime::Now);
            ASSERT_TRUE(Await(cloud->Init(Environment::SaveStateBlobNames())));
        }
        const auto simulation =
            std::make_shared<LocalSimulationManager>(platform::Engine::Get().Part<Features>().commands,
                                                     ServiceLocator::GlobalEntityTemplateManager, Settings(isPlaying));
        const auto loaded = Await(simulation->Init(GameState::GameAccountId, version, cloud));
        ASSERT_TRUE(loaded.Successful) << loaded.ErrorMessage;
        // Some rules read GameState::Player, so it holds the second device's player while the commands run.
        const std::shared_ptr here = std::exchange(GameState::Player, loaded.PlayerState);
        simulation->Update();
        if (onGameOpened) onGameOpened();
        std::vector<game::PlayerCommand> allCommands = commands;
        if (isPlaying) allCommands.push_back(CreatePlayerAction());
        for (const game::PlayerCommand& command : allCommands)
            EXPECT_TRUE(Await(simulation->EnqueueCommand(command)).successful());
        simulation->Suspend();
        for (int i = 0; i < 10'000 && simulation->IsUploading(); ++i) Frame();
        record = loaded.PlayerState->record;
        GameState::Player = here;
    }
    SaveSettings Settings(bool isPlaying) {
        SaveSettings settings = GetSaveSettings();
        settings.folder = folder.Path();
        settings.isPlaying = [isPlaying] { return isPlaying; };
        settings.chooseSave = [this](const game::Player& there, const game::Player& here) {
            EXPECT_TRUE(choose) << "the second device should not ask which save to keep";
            platform::Promise<bool> answer;
            answer.Resolve(!choose || choose(there, here));
            return answer.Wait();
        };
        return settings;
    }
    static void Frame() {
        platform::MainLoop::Get().Advance(platform::Seconds(.01));
        platform::MainLoop::Get().RunReady();
        platform::MainLoop::Get().RunTimers();
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    template <class T> static T Await(platform::Task<T> task) {
        for (int i = 0; i < 50'000 && !task.IsReady(); ++i) Frame();
        return task.Result();
    }

    std::function<void()> onGameOpened; // called when the second device has loaded the save, before its first command
};

/// Returns each player's current save on a device, and the saves that a player did not choose to continue. Leaves out
/// backups.
inline std::vector<game::Player> FindSavesOn(const std::filesystem::path& device) {
    std::vector<game::Player> games;
    for (const auto& file : std::filesystem::recursive_directory_iterator(device)) {
        const std::string name = file.path().filename();
        const bool isSave = name.ends_with(SaveFiles::currentSave) || name.contains(SaveFiles::other);
        game::SaveState state;
        if (isSave && state.ParseFromString(ReadAllText(file.path()).value_or("")))
            games.emplace_back().ParseFromString(state.pay_load_binary());
    }
    return games;
}

/// Returns the save that the service stores for this account.
inline game::Player ReadCloudSave(backend::ServiceHost& host, std::int64_t account) {
    game::SaveState state;
    game::Player player;
    host.Do([&](backend::Service& service) {
        const backend::Blob save{account, "GameSave", GetSaveSettings().blobName};
        state.ParseFromString(ReadBlob(service.GetContext(), save).value_or(""));
    });
    player.ParseFromString(state.pay_load_binary());
    return player;
}

} // namespace client
