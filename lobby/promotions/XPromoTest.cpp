#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Json.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "lobby/promotions/XPromoCommands.h"
#include "lobby/promotions/XPromoDialog.h"
#include "lobby/promotions/XPromoManager.h"
#include "platform/core/Dates.h"
#include "platform/devices/Devices.h"
#include "simulation/TestSimulation.h"
#include "state/Feature.h"
#include "state/Grants.h"
#include "state/Resources.h"
#include "state/TestHook.h"

#include <gtest/gtest.h>

namespace client {

using namespace std::chrono_literals;

class XPromoTest : public testing::Test {
protected:
    XPromoTest() {
        platform::Devices::Use({});
        const auto simulation = std::make_shared<TestSimulation>();
        AddFeatureCommands(simulation->commands);
        AddXPromoCommands(simulation->commands);
        ServiceLocator::SimulationManager = simulation;
        ServiceLocator::Time = std::make_shared<TimeManager>();
        const auto templates = std::make_shared<TestTemplates>();
        templates->Add(KnownETs::FeatureXPromo, "e_feature_xpromo", R"({"feature": {}})");
        templates->Add(7, "e_resource_coin", R"({"resource": {"storage": 1, "maxValue": 900}})");
        GameState::Player = std::make_shared<game::LivePlayer>(templates);
        GameState::GeoIp.reset();
    }
    ~XPromoTest() override {
        GameState::ProductConfiguration.Clear();
        GameState::GeoIp.reset();
    }

    static json::object Promotion(int id, json::object members = {}, platform::TimeSpan start = -1h) {
        json::object payload{{"Prefab", "UI/Dialogs/XPromoDialog"},
                             {"ActionUrl", "https://example.com/app"},
                             {"SplashImage", "https://example.com/app.png"},
                             {"Rewards", {{{"grantSubjectId", "e_resource_coin"}, {"grantAmount", 50}}}}};
        for (auto& [key, value] : members) payload[key] = value;
        const auto now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
        return {{"Id", id},
                {"StartTime", now + std::chrono::duration_cast<std::chrono::seconds>(start).count()},
                {"EndTime", now + 3600},
                {"JsonPayload", json::serialize(payload)}};
    }
    void Receive(const json::array& list) {
        GameState::ProductConfiguration.set_x_promos_configuration(json::serialize(list));
        manager.emplace().Init();
    }
    int GetOfferedId() const {
        const XPromo* promo = manager->GetXPromo();
        return promo ? int(promo->Id) : 0;
    }
    static void AdvanceClock(TimeSpan time) {
        ServiceLocator::Time->SetTimeOffset(ServiceLocator::Time->TimeOffset() + time);
    }

    // Simulates a developer build, because the clock cannot be changed in a release build.
    const game::TestHook<bool> developerBuild{GameConstants::IsReleaseBuild, false};
    std::optional<XPromoManager> manager;
};

TEST_F(XPromoTest, OffersFirstAvailablePromotion) {
    Receive({"nonsense", Promotion(1, {{"Rewards", {{{"grantSubjectId", "e_tea"}, {"grantAmount", 1}}}}}),
             Promotion(2, {{"ActionUrl", "file:///etc/passwd"}}), Promotion(3, {}, 1min),
             Promotion(4, {{"Countries", {"US"}}}), Promotion(5)});
    EXPECT_EQ(GetOfferedId(), 5);
    GameState::GeoIp.emplace().set_country_iso("US");
    EXPECT_EQ(GetOfferedId(), 4);
    AdvanceClock(2h);
    EXPECT_EQ(GetOfferedId(), 0) << "all promotions have ended";
}

TEST_F(XPromoTest, WaitsForCooldownAndEndsWithReward) {
    Receive({Promotion(1, {{"CooldownSeconds", 100}})});
    platform::WrapErrors(Enqueue(game::CreateRecordXPromoImpressionCommand(1)));
    AdvanceClock(98s);
    EXPECT_EQ(GetOfferedId(), 0);
    AdvanceClock(2s);
    ASSERT_EQ(GetOfferedId(), 1);
    const game::GrantList reward = manager->GetXPromo()->Grants;
    for (int i = 0; i < 2; ++i) platform::WrapErrors(Enqueue(game::CreateClaimXPromoRewardCommand(1, reward)));
    EXPECT_EQ(game::GetResourceValue(*GameState::Player, 7, GameTime::Now()), 50);
    EXPECT_EQ(GetOfferedId(), 0);
}

TEST_F(RunningGameTest, OpeningPromotedPageGivesReward) {
    XPromo promotion{.Id = 1, .ActionUrl = "https://example.com/app"};
    promotion.DialogAsset = "UI/Dialogs/XPromoDialog";
    promotion.SplashImage = "Art/Icons/CoinsSome";
    *promotion.Grants.Add() = game::MakeGrant(game::ResourceGrant, KnownETs::Coins, 50);
    const int coinsBefore = CoinsHeld();
    platform::WrapErrors(XPromoDialog::Display(std::move(promotion)));
    RunUntilIdle();
    Tap("XPromoDialog/go");
    EXPECT_EQ(CoinsHeld(), coinsBefore + 50);
    EXPECT_EQ(platform::Devices::Get().bridge.CallsOf("SystemServices.OpenUrl").size(), 1);
}

} // namespace client
