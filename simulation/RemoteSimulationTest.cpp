#include "simulation/RemoteSimulationManager.h"

#include "app/Environment.h"
#include "app/net/HttpRequestManager.h"
#include "app/Panic.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/TestTemplates.h"
#include "platform/net/TestServer.h"

#include <gtest/gtest.h>

namespace client {

using game::PlayerCommandResult;
using platform::TestServer;

class RemoteSimulationTest : public testing::Test {
protected:
    RemoteSimulationTest() {
        game::AddDummyCommand(*commands);
        // This command runs only on the server. If it runs on the device, the test fails.
        commands->Add(
            *game::CurrentCase(game::Command(game::InitialHandshakeCommand())),
            [](const game::PlayerCommand&, game::CommandScope&) { return game::ErrorResult("not here"); },
            game::SavePolicy::UrgentAndServerOnly);
        ServiceLocator::Requests = std::make_shared<HttpRequestManager>();
        ServiceLocator::Time = std::make_shared<TimeManager>();
        Environment::Current = std::make_shared<Environment>();
        server.Serve([this](const TestServer::Request& request) { return Execute(request); });
        simulation = std::make_shared<RemoteSimulationManager>(commands, std::make_shared<TestTemplates>(),
                                                               CommandServer{server.Url(""), "game", "user"});
    }
    ~RemoteSimulationTest() override {
        platform::MainLoop::Get().CancelAllWaits();
        Environment::Current.reset();
        TakePanic();
    }

    /// Responds to a request like the server that executes commands.
    TestServer::Reply Execute(const TestServer::Request& request) {
        if (failures > 0 && failures--) return {.body = "scribbles"};
        game::PlayerCommandBatch batch;
        if (!batch.ParseFromString(request.body) || batch.header().session_token() != "game") return {.status = 400};
        game::PlayerCommandBatchResult batchResult;
        batchResult.set_all_successful(true);
        for (const auto& command : batch.commands()) {
            PlayerCommandResult& result = *batchResult.add_results();
            *result.mutable_for_command() = command.header();
            result.set_successful(true);
            if (command.has_initial_handshake())
                result.mutable_initial_handshake_result()->mutable_player_state()->set_id(42);
            else
                result.set_error_message("from the server");
        }
        return {.body = batchResult.SerializeAsString()};
    }
    SimulationInitializationResult Start() { return TestServer::Await(simulation->Init(0, {}, nullptr)); }

    const std::shared_ptr<game::CommandTable> commands = std::make_shared<game::CommandTable>();
    std::atomic<int> failures = 0;
    TestServer server;
    std::shared_ptr<RemoteSimulationManager> simulation;
};

TEST_F(RemoteSimulationTest, ReturnsTheServersResults) {
    EXPECT_FALSE(simulation->EnqueueCommand(game::CreateDummyCommand()).Result().successful()) << "not started yet";
    const auto started = Start();
    ASSERT_TRUE(started.Successful);
    EXPECT_EQ(started.PlayerState->record.id(), 42);

    const auto first = simulation->EnqueueCommand(game::CreateDummyCommand());
    // This command has to wait for the next batch.
    const auto second = simulation->EnqueueCommand(game::CreateDummyCommand());
    EXPECT_EQ(TestServer::Await(second).error_message(), "from the server");
    EXPECT_TRUE(first.IsReady());
    EXPECT_EQ(server.Requests().size(), 3u);
    EXPECT_THROW(simulation->SetPersistenceEnabled(false), std::logic_error);
}

TEST_F(RemoteSimulationTest, TriesFourTimesThenStopsTheGame) {
    failures = 3;
    ASSERT_TRUE(Start().Successful);
    failures = 4;
    (void)simulation->EnqueueCommand(game::CreateDummyCommand());
    const auto stopped = []() -> platform::Task<std::string> {
        while (true) {
            if (const auto panic = TakePanic()) co_return panic->message;
            co_await platform::NextFrame();
        }
    }();
    EXPECT_EQ(TestServer::Await(stopped), "Failed to process command");
    EXPECT_FALSE(simulation->EnqueueCommand(game::CreateDummyCommand()).Result().successful());
}

} // namespace client
