#include "economy/regenerating_resource/RegeneratingResource.h"

#include "app/ServiceLocator.h"
#include "app/ViewEventBus.h"
#include "content/TestTemplates.h"
#include "economy/regenerating_resource/RegeneratingResourceManager.h"
#include "simulation/TestSimulation.h"
#include "state/Resources.h"

#include <gtest/gtest.h>

namespace client {

using namespace std::chrono_literals;
using game::GrantContextType, game::GetResourceValue;

namespace {
constexpr int ticket = 7, doubleResource = 8, cappedResource = 9;
}

class RegeneratingResourceTest : public testing::Test {
protected:
    RegeneratingResourceTest() {
        const auto templates = std::make_shared<TestTemplates>();
        templates->Add(ticket, "e_ticket",
                       R"({"resource": {"storage": 1, "maxValue": 9, "regenerateResourceSeconds": 600,
            "regenerateResourceMaxAmount": 5, "regenerateResourceReachedMaxNotification":
                {"notifications": [{"title": {"key": "tickets"}, "body": {"key": "tickets_full"}}]}}})",
                       {game::RegeneratingResource});
        templates->Add(doubleResource, "e_twins",
                       R"({"resource": {"storage": 1, "maxValue": 5, "regenerateResourceSeconds": 60,
            "regenerateResourceAmount": 2}})");
        templates->Add(cappedResource, "e_narrow",
                       R"({"resource": {"storage": 1, "maxValue": 2, "regenerateResourceSeconds": 1,
            "regenerateResourceMaxAmount": 3}})");
        ServiceLocator::SimulationManager = simulation;
        AddRegeneratingResourceCommands(simulation->commands);
        AddResourceCommands(simulation->commands);
        ServiceLocator::Time = std::make_shared<TimeManager>();
        (void)ServiceLocator::Time->Synchronize("1772445600000000000");
        ServiceLocator::ViewEvents = std::make_shared<ViewEventBus>();
        GameState::Player = std::make_shared<game::LivePlayer>(templates);
        GameState::LoadComplete = true;
    }
    ~RegeneratingResourceTest() override {
        platform::MainLoop::Get().CancelAllWaits();
        GameState::LoadComplete = false;
    }

    int Tickets() const { return GetResourceValue(*GameState::Player, ticket, GameTime::Now()); }
    int SecondsLeft() const { return game::GetSecondsUntilNextResource(*GameState::Player, ticket, GameTime::Now()); }
    void Give(int etid, int amount) {
        GrantResource(*GameState::Player, etid, amount, GameTime::Now(), GrantContextType::Admin);
    }
    void SetDue(int etid, platform::TimeSpan ago) {
        (*GameState::Player->record.mutable_regenerating_resource_state())[etid] =
            game::ToTimestamp(GameTime::Now() - ago);
    }
    void Regenerate(int etid) { platform::WrapErrors(Enqueue(game::CreateRegenerateResourcesCommand({etid}))); }
    void AdvanceTime(std::chrono::milliseconds time) {
        auto& loop = platform::MainLoop::Get();
        loop.Advance(time);
        ServiceLocator::Time->Update();
        loop.RunTimers();
        loop.RunReady();
    }

    const std::shared_ptr<TestSimulation> simulation = std::make_shared<TestSimulation>();
};

TEST_F(RegeneratingResourceTest, GrantsDueUnitsUpToTheLimit) {
    Regenerate(ticket);
    EXPECT_EQ(Tickets(), 0) << "the first call only starts the timer";
    EXPECT_EQ(SecondsLeft(), 600);
    Give(ticket, 1);
    SetDue(ticket, 1500s);
    Regenerate(ticket);
    EXPECT_EQ(Tickets(), 4);
    EXPECT_EQ(SecondsLeft(), 300);
    SetDue(ticket, 24h);
    Regenerate(ticket);
    EXPECT_EQ(Tickets(), 5) << "regeneration stops at its own limit";
    EXPECT_EQ(SecondsLeft(), -1);

    Give(doubleResource, 4);
    SetDue(doubleResource, 1s);
    Regenerate(doubleResource);
    EXPECT_EQ(GetResourceValue(*GameState::Player, doubleResource, GameTime::Now()), 5);
    SetDue(cappedResource, 24h * 365 * 20);
    Regenerate(cappedResource); // must return quickly, although 20 years are due
    EXPECT_EQ(GetResourceValue(*GameState::Player, cappedResource, GameTime::Now()), 2);
    Regenerate(12345);
    EXPECT_TRUE(simulation->results.back().successful());
}

TEST_F(RegeneratingResourceTest, ManagerRegeneratesAfterSpending) {
    Give(ticket, 5);
    const auto manager = std::make_shared<RegeneratingResourceManager>();
    manager->Init();
    manager->Update();
    EXPECT_TRUE(simulation->results.empty());

    platform::WrapErrors(Enqueue(game::CreateGrantResourceCommand(ticket, -2, "test")));
    EXPECT_EQ(SecondsLeft(), 600);
    AdvanceTime(501ms);
    for (int minute = 0; minute < 11; ++minute) {
        AdvanceTime(60s);
        manager->Update();
    }
    EXPECT_EQ(Tickets(), 4);

    std::string scheduled;
    manager->ScheduleLocalNotifications([&](platform::Time at, std::string title, std::string body) {
        EXPECT_EQ(at, GameTime::Now() + 600s);
        scheduled += title + '|' + body;
    });
    EXPECT_TRUE(scheduled.ends_with("tickets_full")) << scheduled;

    // A new TimeManager has not asked the service for the time yet. Tickets must be restored nevertheless.
    ServiceLocator::Time = std::make_shared<TimeManager>();
    SetDue(ticket, 1s);
    manager->Update();
    EXPECT_EQ(Tickets(), 5);

    Give(ticket, -1);
    SetDue(ticket, -9999h);
    manager->OnResume();
    EXPECT_EQ(SecondsLeft(), 600) << "a timestamp in the future must restart the timer";
}

} // namespace client
