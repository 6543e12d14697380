#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/TestTemplates.h"
#include "lobby/rate_app/RateAppManager.h"
#include "platform/devices/Devices.h"
#include "simulation/TestSimulation.h"
#include "state/Flags.h"
#include "state/RemoteConfigurationManager.h"
#include "state/TestHook.h"
#include "ui/places/ForcedPresentations.h"

#include <gtest/gtest.h>

namespace client {

using namespace std::chrono_literals;
using platform::Devices;
using platform::MainLoop;
using platform::Task;

class RateAppTest : public testing::Test {
protected:
    RateAppTest() {
        Devices::Use({});
        const auto simulation = std::make_shared<TestSimulation>();
        AddFlagCommands(simulation->commands);
        AddForcedPresentationCommands(simulation->commands);
        ServiceLocator::SimulationManager = simulation;
        ServiceLocator::Time = std::make_shared<TimeManager>();
        ServiceLocator::RemoteConfiguration = std::make_shared<RemoteConfigurationManager>();
        GameState::Player = std::make_shared<game::LivePlayer>(std::make_shared<TestTemplates>());
    }
    ~RateAppTest() override { MainLoop::Get().CancelAllWaits(); }
    RateAppResult Prompt(bool givesFiveStars, bool force = false) {
        hasFiveStars = givesFiveStars;
        const auto prompt = manager->PromptForRating(force);
        MainLoop::Get().RunReady();
        return prompt.Result();
    }
    static void AdvanceClock(TimeSpan time) {
        ServiceLocator::Time->SetTimeOffset(ServiceLocator::Time->TimeOffset() + time);
    }
    static size_t CountReviewRequests() { return Devices::Get().bridge.CallsOf("SystemServices.AskForReview").size(); }

    // Simulates a developer build, because release builds cannot change the clock.
    const game::TestHook<bool> developerBuild{GameConstants::IsReleaseBuild, false};
    bool hasFiveStars = false;
    int promptCount = 0;
    const std::shared_ptr<RateAppManager> manager = std::make_shared<RateAppManager>([this]() -> Task<bool> {
        ++promptCount;
        platform::Promise<bool> answer;
        answer.Resolve(hasFiveStars);
        return answer.Wait();
    });
};

TEST_F(RateAppTest, AsksAgainAfterTwoWeeksUntilThereAreFiveStars) {
    EXPECT_FALSE(manager->HasShownOnce());
    EXPECT_EQ(Prompt(false), RateAppResult::SoftSkip);
    EXPECT_TRUE(manager->HasShownOnce());
    AdvanceClock(14 * 24h - 1s);
    EXPECT_EQ(Prompt(true), RateAppResult::DidNotPrompt);
    EXPECT_EQ(promptCount, 1);
    AdvanceClock(1s);
    EXPECT_EQ(CountReviewRequests(), 0u);
    EXPECT_EQ(Prompt(true), RateAppResult::SoftAccept);
    EXPECT_EQ(CountReviewRequests(), 1u);

    AdvanceClock(365 * 24h);
    EXPECT_FALSE(manager->CanShow());
    ServiceLocator::RemoteConfiguration->OverrideValue("rate_app_version", "4");
    EXPECT_TRUE(manager->CanShow()) << "a new version of the prompt is shown again";
}

TEST_F(RateAppTest, ForceIgnoresCooldown) {
    Prompt(false);
    EXPECT_EQ(Prompt(false, true), RateAppResult::SoftSkip);
    EXPECT_EQ(promptCount, 2);
}

} // namespace client
