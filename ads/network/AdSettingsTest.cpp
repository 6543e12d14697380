#include "ads/network/AdSettings.h"
#include "game/GameTest.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"

namespace client {

namespace {

/// Returns settings with these placements for Android.
std::string CreateSettingsJson(const std::string& placements,
                               const std::string& iosSettings = R"({"MediationKey": "key"})") {
    return R"({"applovin": {"iOS": )" + iosSettings + R"(, "Android": {"Enabled": true, "MediationKey": "key", )" +
           placements + "}}}";
}

std::string UnitsOf(const AdSettings& settings) {
    std::string units;
    for (const AdPlacement& placement : settings.Placements) units += placement.Unit + " ";
    return units;
}

} // namespace

TEST(AdSettingsTest, InvalidListEntriesAreSkippedButInvalidSettingsRejected) {
    const struct {
        const char* name;
        std::string json;
        const char* units; // expected units; null if the settings must be rejected as a whole
    } cases[] = {
        {"a single placement and a list", CreateSettingsJson(R"("Placements": {"A": {"PlacementName": "a"},
            "B": [{"PlacementName": "b1"}, {}, 7, {"PlacementName": "b2"}]})"),
         "a b1 b2 "},
        {"a placement without an ad unit", CreateSettingsJson(R"("Placements": {"A": {"Enabled": true}})"), nullptr},
        {"a placement that is a string", CreateSettingsJson(R"("Placements": {"A": "a"})"), nullptr},
        {"no key for the other platform", CreateSettingsJson(R"("Placements": {})", "{}"), nullptr},
        {"no section for the ad network", R"({"iOS": {"MediationKey": "k"}, "Android": {"MediationKey": "k"}})", ""},
        {"invalid JSON", "{", nullptr},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto settings = AdSettings::Parse(c.json, "Android");
        ASSERT_EQ(settings.has_value(), c.units != nullptr);
        if (settings) EXPECT_EQ(UnitsOf(*settings), c.units);
    }
}

class AdRotationTest : public RunningGameTest {};

TEST_F(AdRotationTest, AdUnitsTakeTurnsOnlyUnderTheExperiment) {
    const auto settings = AdSettings::Parse(CreateSettingsJson(R"("Placements": {"Video": [
        {"PlacementName": "a", "Enabled": true}, {"PlacementName": "off"}, {"PlacementName": "b", "Enabled": true}]},
        "Configuration": {"Partner": {"ApiKey": "secret", "AppId": "47"}, "Broken": 1})"),
                                            "Android");
    ASSERT_TRUE(settings);
    EXPECT_EQ(settings->Providers.size(), 1U);
    EXPECT_EQ(settings->Providers.at("Partner").AppId, "47");
    const struct {
        const char *last, *next, *nextInTurns;
    } cases[] = {{"", "a", "a"}, {"a", "a", "b"}, {"b", "b", "a"}, {"unknown", "a", "a"}};
    for (const bool inTurns : {false, true}) {
        WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"cycle_ad_units", inTurns}})));
        for (const auto& c : cases)
            EXPECT_EQ(settings->Next("Video", c.last)->Unit, inTurns ? c.nextInTurns : c.next) << c.last;
    }
    EXPECT_FALSE(settings->Next("Other", ""));
}

TEST(AdSettingsTest, AnOverrideComesFirstAndStaysEnabled) {
    auto settings =
        AdSettings::Parse(CreateSettingsJson(R"("Placements": {"Video": {"PlacementName": "a", "Enabled": true,
        "PlacementStatsName": "highcpm", "ExperimentToSetEnabled": "high_cpm_rvs"}})"),
                          "Android");
    ASSERT_TRUE(settings);
    for (int i = 0; i < 2; ++i) settings->AddOverride("a", "b");
    settings->AddOverride("a", "advised", true);
    settings->OnPlayerExperimentsLoaded();
    EXPECT_EQ(UnitsOf(*settings), "b a advised ");
    EXPECT_EQ(settings->FindFirstEnabled("Video")->Unit, "b");
    EXPECT_EQ(settings->GetStatsName("b"), "highcpm");
}

} // namespace client
