#include "analytics/AnalyticsManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "simulation/TestSimulation.h"
#include "state/experiments/ExperimentField.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/RemoteConfigurationManager.h"
#include "state/RequirementValues.h"

#include <gtest/gtest.h>

namespace client {

using namespace std::chrono_literals;

class ExperimentsTest : public testing::Test {
protected:
    ExperimentsTest() {
        GameState::Player = player;
        ServiceLocator::SimulationManager = simulation;
        game::AddExperimentCommands(simulation->commands);
        ServiceLocator::Time = std::make_shared<TimeManager>();
        SetInstalled(platform::StartOf(2021y / 1 / 1));
        game::InitializeExperiments(*player, "{}");
    }
    ~ExperimentsTest() override {
        platform::MainLoop::Get().CancelAllWaits();
        platform::Devices::Use({});
    }

    void SetInstalled(game::Time time) { *player->record.mutable_install_date() = game::ToTimestamp(time); }
    void Receive(const TextMap& configuration) { player->experiments->ReceiveRemoteConfig(configuration); }
    int Variant(std::string_view name, int defaultValue = 0) const {
        return game::GetExperimentVariant(*player, ExperimentName(name), defaultValue);
    }
    void Execute(const game::PlayerCommand& command) {
        EXPECT_TRUE(simulation->EnqueueCommand(command).Result().successful());
    }

    const std::shared_ptr<game::LivePlayer> player =
        std::make_shared<game::LivePlayer>(std::make_shared<TestTemplates>());
    const std::shared_ptr<TestSimulation> simulation = std::make_shared<TestSimulation>();
    const platform::LogRecorder log;
};

TEST_F(ExperimentsTest, VariantComesFromTheSourceWithTheHighestPriority) {
    EXPECT_EQ(Variant(ExperimentNames::UiNewGame, 7), 7);
    Receive({{"ui_new_game", " 3 "}, {"vip_ad_interstitial", "9"}, {"localization", "on"}, {"ftue", "1"}});
    EXPECT_EQ(Variant(ExperimentNames::UiNewGame), 3);
    game::Requirement requirement;
    requirement.set_requirement_type(game::ExperimentVariantRequirement);
    requirement.set_check_subject("ui_new_game");
    EXPECT_EQ(game::GetCurrentRequirementsValue(*player, requirement, {}), 3);
    EXPECT_EQ(Variant(ExperimentNames::Localization, 5), 5) << "not a number";
    EXPECT_EQ(Variant(ExperimentNames::VipAdInterstitial), 2) << "permanent";
    EXPECT_EQ(Variant(ExperimentNames::Ftue), 1) << "permanent only for players who installed the game later";
    SetInstalled(platform::StartOf(2022y / 2 / 3));
    EXPECT_EQ(Variant(ExperimentNames::Ftue), 3);

    (*player->record.mutable_experiment_overrides())["ftue"] = 8;
    EXPECT_EQ(Variant(ExperimentNames::Ftue), 3) << "overrides apply only after the configuration has been received";
    player->experiments->ReceiveTarnwickConfig({});
    EXPECT_EQ(Variant(ExperimentNames::Ftue), 8);
    EXPECT_EQ(player->experiments->GetVariant("ftue", 0, false), 3);
}

TEST_F(ExperimentsTest, WeakDevicesAreLeftOutAndCountedOnce) {
    const struct {
        const char* name;
        const char* facts;
        const char* tier;
        bool isRestricted;
    } cases[] = {
        {"too little memory", R"({"memoryMB": 2048})", R"({"MinSystemMemorySize": 3000})", true},
        {"enough memory", R"({"memoryMB": 3000})", R"({"MinSystemMemorySize": 3000})", false},
        {"unknown memory", R"({"memoryMB": 0})", R"({"MinSystemMemorySize": 3000})", false},
        {"no limit", R"({"memoryMB": 1})", R"({"MinSystemMemorySize": -1})", false},
        {"too few processors", R"({"processorCount": 2})", R"({"MinProcessorCount": 4})", true},
        {"older system", R"({"system": "Android OS 12 / API-31"})", R"({"AndroidMinOSVersion": "13"})", true},
        {"same system", R"({"system": "Android OS 12 / API-31"})", R"({"AndroidMinOSVersion": "12"})", false},
        {"only the major version is read", R"({"system": "Android OS 8.1.0 / API-27"})",
         R"({"AndroidMinOSVersion": "8.1"})", true},
        {"no version", R"({"system": "Android OS 8"})", R"({"AndroidMinOSVersion": "abc"})", false},
        {"another system", R"({"system": "Linux 6"})", R"({"AndroidMinOSVersion": "99"})", false},
    };
    int reports = 0;
    ServiceLocator::Analytics = std::make_shared<AnalyticsManager>();
    ServiceLocator::Analytics->AddProvider([&](StatsAction action, const StatsProps& properties) {
        reports += action == StatsAction::experiment_device_restricted;
        EXPECT_EQ(std::get<std::string>(properties.at(StatsProp::tier_name)), "high");
    });
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        reports = 0;
        platform::Devices::Use({}).bridge.Script("DeviceHost.Facts", {.answer = json::parse(c.facts)});
        game::InitializeExperiments(*player, fmt::format(R"({{"Experiments": {{"ExperimentRestrictions": {{
            "DeviceTiers": {{"high": {}}},
            "ExperimentDisabledConfigs": {{"ftue": {{"device_tier": "high"}}, "varav": {{"device_tier": "none"}}}}}}}}}})",
                                                         c.tier));
        Receive({{"ftue", "1"}, {"varav", "1"}});
        EXPECT_EQ(Variant(ExperimentNames::Ftue), c.isRestricted ? 0 : 1);
        EXPECT_EQ(Variant(ExperimentNames::Varav), 1) << "the device tier does not exist, so there is no restriction";
        EXPECT_EQ(reports, c.isRestricted);
    }
}

TEST_F(ExperimentsTest, NewOverridesResetTheStateOfTheirExperiments) {
    auto& record = player->record;
    (*record.mutable_wallet())[game::KnownETs::Coins] = 500;
    (*record.mutable_flags())["duel_journey_ftue"] = 1;
    record.add_ftue_levels("first");
    Execute(game::CreateSetExperimentOverridesCommand({{"mini_ftue_board", 1}}));
    EXPECT_EQ(record.ftue_levels_size(), 0);
    EXPECT_TRUE(record.wallet().contains(game::KnownETs::Coins));

    record.add_ftue_levels("second");
    Execute(game::CreateSetExperimentOverridesCommand({{"mini_ftue_board", 1}, {"duel_journey_ftue", 1}}));
    EXPECT_EQ(record.ftue_levels_size(), 1) << "the variant has not changed, so the levels are kept";
    EXPECT_FALSE(record.wallet().contains(game::KnownETs::Coins));
    EXPECT_FALSE(record.flags().contains("duel_journey_ftue"));

    Execute(game::CreateSetExperimentOverridesCommand({}));
    EXPECT_TRUE(record.experiment_overrides().empty());
}

TEST_F(ExperimentsTest, ScreensChooseByVariant) {
    const ExperimentField<int> field{.control = 2, .fieldVariants = {{"shop_ux_v3", 1, 10}, {"shop_ux_v3", 2, 20}}};
    EXPECT_EQ(field.Get(), 2);
    Receive({{"shop_ux_v3", "2"}, {"direct_reveal_powerup", "1"}});
    EXPECT_EQ(field.Get(), 20);
    EXPECT_EQ(FTUEExperiments::DirectRevealPowerup(), 1);
    Receive({{"shop_ux_v3", "3"}, {"direct_reveal_powerup_02", "3"}});
    EXPECT_EQ(field.Get(), 2);
    EXPECT_EQ(FTUEExperiments::DirectRevealPowerup(), 2);
}

// --- Experiments that override configuration values.

class ConfigurationOverridesTest : public ExperimentsTest {
protected:
    ConfigurationOverridesTest() {
        configuration.set_experiment_name("tea");
        configuration.set_hash_rate(100);
        configuration.set_treatments_raw(R"([
            {"Weight": 0, "RemoteConfigChanges": [{"RemoteConfigKey": "cups", "NewValue": "1"}]},
            {"Weight": 5, "RemoteConfigChanges": [{"RemoteConfigKey": "cups", "NewValue": "2"}]}])");
    }
    /// Loads the experiments as the game does at each start, and returns the player's variant. Returns none if the
    /// player is not in the experiment.
    std::optional<int> StartGame() {
        game::ServiceDiscoveryResponse discovered;
        (*discovered.mutable_remote_config())["cups"].set_int_val(7);
        (*discovered.mutable_experiments())["key"] = configuration;
        RemoteConfigurationManager manager;
        manager.Init(discovered);
        manager.LoadTarnwickExperiments(*player, discovered);
        cups = manager.GetInt("cups");
        const auto& assigned = manager.AssignedExperiments();
        return assigned.contains("tea") ? std::optional(assigned.at("tea")) : std::nullopt;
    }
    game::ExperimentState& StoredState() { return (*player->record.mutable_experiment_states())["tea"]; }

    game::ExperimentConfiguration configuration;
    int cups = 0;
};

TEST_F(ConfigurationOverridesTest, ADecisionIsMadeOnceAndKept) {
    EXPECT_EQ(StartGame(), 2);
    EXPECT_EQ(cups, 2);
    EXPECT_EQ(StoredState().assigned_treatment(), 2);
    StoredState().set_hash_roll(40);

    // The player's roll of 40 is outside the experiment at a hash rate of 30, and inside at 50.
    configuration.set_hash_rate(30);
    EXPECT_EQ(StartGame(), std::nullopt);
    EXPECT_EQ(cups, 7);
    configuration.set_hash_rate(50);
    StoredState().set_assigned_treatment(1);
    EXPECT_EQ(StartGame(), 1);
    EXPECT_EQ(cups, 1);
    EXPECT_EQ(simulation->results.size(), 1u);

    // Simulates a player who was first excluded from the experiment, and so has no stored variant. Now the player is
    // included, so the game chooses a variant and stores it.
    StoredState().set_has_assigned_treatment(false);
    EXPECT_EQ(StartGame(), 2);
    EXPECT_EQ(simulation->results.size(), 2u);
}

TEST_F(ConfigurationOverridesTest, NothingIsDecidedBeforeItsTime) {
    configuration.set_start_time(std::int64_t(platform::ToUnixTime(GameTime::Now())) + 60);
    EXPECT_EQ(StartGame(), std::nullopt);
    configuration.set_start_time(std::int64_t(platform::ToUnixTime(GameTime::Now())));
    configuration.set_experiment_status(1); // the experiment is paused
    EXPECT_EQ(StartGame(), std::nullopt);
    configuration.set_experiment_status(0);
    configuration.set_requirements_raw(R"([{"requirementType": "FlagRequirement", "checkType": "EqualTo",
                                            "checkSubject": "host", "checkAmount": 1}])");
    EXPECT_EQ(StartGame(), std::nullopt);
    EXPECT_FALSE(player->record.experiment_states().contains("tea"));
    (*player->record.mutable_flags())["host"] = 1;
    EXPECT_EQ(StartGame(), 2);
}

TEST_F(ConfigurationOverridesTest, AFaultDropsTheExperiment) {
    const std::pair<const char*, const char*> cases[] = {
        {"", "Experiment key had empty treatments"},
        {"[]", "Experiment key had no treatments"},
        {"[3]", "Failed to parse key raw treatment was null/not a dictionary"},
        {R"([{"Weight": -1}])", "negative weight"},
        {R"([{"Weight": 1}])", "config changes was null or empty"},
        {R"([{"RemoteConfigChanges": [{"RemoteConfigKey": "cups", "NewValue": 5}]}])", "override value was empty cups"},
    };
    for (const auto& [treatments, error] : cases) {
        configuration.set_treatments_raw(treatments);
        EXPECT_EQ(StartGame(), std::nullopt) << treatments;
        EXPECT_EQ(log.Count(error), 1) << error;
    }
    configuration.set_treatments_raw(R"([{"RemoteConfigChanges": [{"RemoteConfigKey": "a", "NewValue": "b"}]}])");
    configuration.set_requirements_raw(R"([{"requirementType": "NoSuchRequirement"}])");
    EXPECT_EQ(StartGame(), std::nullopt);
    configuration.set_requirements_raw("[]");
    EXPECT_EQ(StartGame(), 0) << "no treatment has a weight";
}

} // namespace client
