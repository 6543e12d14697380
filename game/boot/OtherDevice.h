#pragma once

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/TempFolder.h"
#include "content/EntityTemplateManager.h"
#include "game/boot/LocalIdentity.h"
#include "platform/scene/Engine.h"
#include "services/identity/UserAccountManager.h"
#include "services/storage/CloudSaves.h"
#include "simulation/LocalSimulationManager.h"
#include "ui/Features.h"

namespace client {

/// Another device of the player whose game runs in this test: it has no screen, but a folder, a session and a game of
/// its own.
class OtherDevice {
public:
    /// How he answers there when he is asked with which game he goes on; none: he is not to be asked.
    std::optional<bool> staysThere;
    int asked = 0;

    /// He opens the game there, does something, and closes it. What follows `isPlaying` is his own doing.
    void Play(const std::vector<game::PlayerCommand>& commands, bool isPlaying = true) {
        const std::string version = game::ToVersionString(*Environment::Current->AppVersion);
        const auto storage = std::make_shared<StorageManager>();
        Await(storage->Init(ServiceLocator::UserAccountManager->Caller()));
        const auto cloud = std::make_shared<CloudSaves>(storage, version, &GameTime::Now);
        Await(cloud->Init(Environment::SaveStateBlobNames()));

        SaveSettings settings = GetSaveSettings();
        settings.folder = folder.Path();
        settings.isPlaying = [isPlaying] { return isPlaying; };
        settings.choose = [this](const game::Player&, const game::Player&) {
            ++asked;
            EXPECT_TRUE(staysThere) << "he was asked there";
            platform::Promise<bool> answer;
            answer.Resolve(staysThere.value_or(true));
            return answer.Wait();
        };
        const auto simulation = std::make_shared<LocalSimulationManager>(
            platform::Engine::Get().Part<Features>().commands, ServiceLocator::GlobalEntityTemplateManager, settings);
        const auto opened = Await(simulation->Init(GameState::GameAccountId, version, cloud));
        ASSERT_TRUE(opened.Successful) << opened.ErrorMessage;
        // Some rules ask who plays.
        const std::shared_ptr here = std::exchange(GameState::Player, opened.PlayerState);
        simulation->Update();
        for (const game::PlayerCommand& command : commands)
            EXPECT_TRUE(Await(simulation->EnqueueCommand(command)).successful());
        simulation->Suspend();
        while (simulation->IsSending()) Frame();
        record = opened.PlayerState->record;
        GameState::Player = here;
    }

    game::Player record; // as he left it

private:
    static void Frame() {
        platform::MainLoop::Get().Advance(platform::Seconds(.01));
        platform::MainLoop::Get().RunReady();
        platform::MainLoop::Get().RunDue();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    template <class T> static T Await(platform::Task<T> task) {
        for (int i = 0; i < 10'000 && !task.IsReady(); ++i) Frame();
        return task.Result();
    }

    TempFolder folder;
};

} // namespace client
