#include "services/reporting/AdjustManager.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ComplianceManager.h"
#include "analytics/providers/Attribution.h"
#include "app/Environment.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/TempFolder.h"
#include "content/TestTemplates.h"
#include "platform/devices/Devices.h"
#include "services/reporting/SeasonMilestones.h"
#include "simulation/TestSimulation.h"
#include "state/Flags.h"

#include <gmock/gmock.h>

namespace client {

using platform::Devices;
using testing::ElementsAre;

class AdjustManagerTest : public testing::Test {
protected:
    AdjustManagerTest() {
        Devices::Use({folder.Path()});
        Environment::Current = std::make_shared<Environment>();
        const auto simulation = std::make_shared<TestSimulation>();
        AddFlagCommands(simulation->commands);
        AddInstallLabelCommand(simulation->commands);
        ServiceLocator::SimulationManager = simulation;
        ServiceLocator::Time = std::make_shared<TimeManager>();
        ServiceLocator::Compliance = std::make_shared<ComplianceManager>();
        ServiceLocator::Analytics = std::make_shared<AnalyticsManager>();
        ServiceLocator::Analytics->AddProvider(std::make_shared<Attribution>());
        GameState::Player = std::make_shared<game::LivePlayer>(std::make_shared<TestTemplates>());
    }
    ~AdjustManagerTest() override {
        platform::MainLoop::Get().CancelAllWaits();
        Environment::Current.reset();
    }

    void Start() {
        platform::WrapErrors(manager->Init());
        platform::WrapErrors(ServiceLocator::Compliance->Init(true));
        for (int i = 0; i < 180; ++i) PassFrame();
    }
    void PassFrame() {
        platform::MainLoop& loop = platform::MainLoop::Get();
        loop.Advance(platform::Seconds(1. / 60));
        loop.RunReady();
        loop.RunTimers();
        static_cast<IUpdateable&>(*manager).Update();
        ServiceLocator::Compliance->Update();
        ServiceLocator::Analytics->Update();
    }
    static std::vector<std::string> SentEvents() {
        std::vector<std::string> names;
        for (const auto& call : Devices::Get().bridge.CallsOf("Telemetry.AttributionEvent"))
            names.emplace_back(call.at("name").as_string());
        return names;
    }

    TempFolder folder;
    const std::shared_ptr<AdjustManager> manager = std::make_shared<AdjustManager>();
};

TEST_F(AdjustManagerTest, ReportsSomeMilestonesOncePerPlayer) {
    Start();
    manager->LogEvent("match_completed");
    EXPECT_TRUE(manager->LogEventOnce("match_1_completed"));
    EXPECT_FALSE(manager->LogEventOnce("match_1_completed"));
    manager->LogEvent("match_completed");
    EXPECT_THAT(SentEvents(), ElementsAre("load_start", "match_completed", "match_1_completed", "match_completed"));
}

TEST_F(AdjustManagerTest, ReportsSeasonResults) {
    ServiceLocator::Adjust = manager;
    Start();
    for (const int position : {1, 7}) LogSeasonResult("Champion", position);
    LogSeasonResult("Kettle", 1);
    EXPECT_THAT(SentEvents(), ElementsAre("load_start", "league_champion", "top_5_champion", "top_1_champion"));
    ServiceLocator::Adjust.reset();
}

TEST_F(AdjustManagerTest, StoresTheInstallSource) {
    EXPECT_EQ(manager->InstallNetwork(), "Unknown");
    EXPECT_EQ(manager->GetCPIPennies(), -1);
    Devices::Get().bridge.Script(
        "Telemetry.InstallSource",
        {.answer = {
             {"network", "Mistplay_US"}, {"clickLabel", "aunt"}, {"costAmount", 1.75}, {"costCurrency", "USD"}}});
    Start();
    EXPECT_TRUE(manager->IsIncentivized());
    EXPECT_FALSE(manager->IsGreatPlayIncentivized());
    EXPECT_EQ(manager->GetCPIPennies(), 100) << "whole dollars";
    EXPECT_EQ(GameState::Player->record.adjust_attribution_label(), "aunt");
}

TEST_F(AdjustManagerTest, WithdrawnConsentTakesEffectAtOnce) {
    auto& bridge = Devices::Get().bridge;
    bridge.Script("ConsentGate.IsRequired", {.answer = true});
    bridge.Script("ConsentGate.ShowForm", {.answer = true});
    Start();
    const auto reportInstall = [this](const char* label) {
        Devices::Get().telemetry.installSourceChanged(platform::InstallSource{.clickLabel = label});
        for (int i = 0; i < 10; ++i) PassFrame();
        return GameState::Player->record.adjust_attribution_label();
    };
    EXPECT_EQ(reportInstall("aunt"), "aunt");
    bridge.Script("ConsentGate.ShowOptions", {.answer = false});
    platform::WrapErrors([](auto answer) -> platform::Task<void> {
        co_await answer;
    }(ServiceLocator::Compliance->OnPrivacySettingsClicked()));
    for (int i = 0; i < 10; ++i) PassFrame();
    EXPECT_EQ(reportInstall("uncle"), "aunt");
}

} // namespace client
