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

/// Another device of the player whose game runs in this test: it has no screen, but a folder, a session and a game of
/// its own.
class OtherDevice {
public:
    /// With which game he goes on there when he is asked: that of the other device, or the one that came from here. By
    /// itself he is not to be asked.
    std::function<bool(const game::Player& there, const game::Player& here)> choose;

    /// What only he does himself; flags alone are notes of the game.
    static game::PlayerCommand Deed() { return game::CreateSetCustomCountryCommand("GB", false); }

    /// He opens the game there, does something, and closes it. Without a connection only that device knows of it.
    void Play(const std::vector<game::PlayerCommand>& commands, bool isOnline = true) { Run(commands, isOnline, true); }
    /// Only the game itself does something.
    void Open(const std::vector<game::PlayerCommand>& commands = {}) { Run(commands, true, false); }

    /// His last save from here is on its way to the service when he plays there. It arrives before he does anything,
    /// after he has closed the game there, or never.
    void Hurry(backend::Server& service, Random& dice, const std::function<void()>& play) {
        const auto fate = backend::Server::Fate(dice.Next(3));
        service.HoldNextSave();
        platform::Engine::Get().Pause();
        while (!service.IsHolding() && GoOnSending(platform::Seconds(.01)))
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        if (!service.IsHolding()) service.LetGo(fate); // nor is there any other
        if (dice.Next(2)) opened = [&] { service.LetGo(fate); };
        play();
        opened = {};
        service.LetGo(fate);
        platform::Engine::Get().Resume(std::chrono::minutes(1));
    }

    game::Player record; // as he left it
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
        const auto begun = Await(simulation->Init(GameState::GameAccountId, version, cloud));
        ASSERT_TRUE(begun.Successful) << begun.ErrorMessage;
        const std::shared_ptr here = std::exchange(GameState::Player, begun.PlayerState); // some rules ask who plays
        simulation->Update();
        if (opened) opened();
        std::vector<game::PlayerCommand> all = commands;
        if (isPlaying) all.push_back(Deed());
        for (const game::PlayerCommand& command : all)
            EXPECT_TRUE(Await(simulation->EnqueueCommand(command)).successful());
        simulation->Suspend();
        for (int i = 0; i < 10'000 && simulation->IsSending(); ++i) Frame();
        record = begun.PlayerState->record;
        GameState::Player = here;
    }
    SaveSettings Settings(bool isPlaying) {
        SaveSettings settings = GetSaveSettings();
        settings.folder = folder.Path();
        settings.isPlaying = [isPlaying] { return isPlaying; };
        settings.choose = [this](const game::Player& there, const game::Player& here) {
            EXPECT_TRUE(choose) << "he was asked there";
            platform::Promise<bool> answer;
            answer.Resolve(!choose || choose(there, here));
            return answer.Wait();
        };
        return settings;
    }
    static void Frame() {
        platform::MainLoop::Get().Advance(platform::Seconds(.01));
        platform::MainLoop::Get().RunReady();
        platform::MainLoop::Get().RunDue();
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    template <class T> static T Await(platform::Task<T> task) {
        for (int i = 0; i < 50'000 && !task.IsReady(); ++i) Frame();
        return task.Result();
    }

    std::function<void()> opened; // called when he has opened the game there, before he does anything
};

/// Every game that lies on a device, whosever it is and whether it goes on or not.
inline std::vector<game::Player> FindGamesOn(const std::filesystem::path& device) {
    std::vector<game::Player> games;
    for (const auto& file : std::filesystem::recursive_directory_iterator(device)) {
        const std::string name = file.path().filename();
        const bool isSave = name.ends_with(SaveFiles::game) || name.contains(SaveFiles::other);
        game::SaveState state;
        if (isSave && state.ParseFromString(ReadAllText(file.path()).value_or("")))
            games.emplace_back().ParseFromString(state.pay_load_binary());
    }
    return games;
}

/// What the service has of somebody's game.
inline game::Player ReadSaveInCloud(backend::ServiceHost& host, std::int64_t account) {
    game::SaveState state;
    game::Player player;
    host.Do([&](backend::Service& service) {
        const backend::Blob save{account, "GameSave", GetSaveSettings().blobName};
        state.ParseFromString(ReadBlob(service.GetWorld(), save).value_or(""));
    });
    player.ParseFromString(state.pay_load_binary());
    return player;
}

} // namespace client
