#include "app/Environment.h"

#include "app/ServiceLocator.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "platform/core/Files.h"
#include "platform/devices/Devices.h"
#include "state/RemoteConfigurationManager.h"

#include <gtest/gtest.h>

namespace client {

static std::string VersionOf(const Environment& environment) {
    return environment.AppVersion ? ToVersionString(*environment.AppVersion) : "none";
}

TEST(EnvironmentTest, ParsesItsFile) {
    const auto environment =
        Environment::Parse("version=2.5.7\r\nbuilt_on=Tue 1 Apr\r\n\r\nother\r\nbl_version=4.1", "prod").value();
    EXPECT_EQ(VersionOf(environment), "2.5.007");
    EXPECT_EQ(environment.BuiltOnString, "Tue 1 Apr");
    EXPECT_EQ(environment.BirchloftVersion, "4.1");
    EXPECT_TRUE(environment.IsProduction());
    EXPECT_EQ(environment.MinLogLevel, LogLevel::Error);

    EXPECT_EQ(VersionOf(*Environment::Parse("version = 2.5.7", "")), "none");
    EXPECT_EQ(VersionOf(*Environment::Parse("version=1.2.3=4", "")), "1.2.003");
    EXPECT_EQ(VersionOf(*Environment::Parse("version=soon", "")), "0.0.000");
    EXPECT_FALSE(Environment::Parse("version", ""));
}

TEST(EnvironmentTest, ABuildIsReviewableWhileNothingNewerIsPublished) {
    Environment environment = *Environment::Parse("version=2.5.8", "prod");
    EXPECT_TRUE(environment.IsReviewableBuild());
    environment.LatestVersion = game::ParseApplicationVersion("2.5.7");
    EXPECT_TRUE(environment.IsReviewableBuild());
    environment.LatestVersion = environment.AppVersion;
    EXPECT_FALSE(environment.IsReviewableBuild());
}

TEST(EnvironmentTest, TogglesTestAds) {
    Environment environment = *Environment::Parse("", "prod");
    for (const bool expected : {false, true, false}) {
        EXPECT_EQ(environment.AdTestMode(), expected);
        EXPECT_EQ(environment.DoSimulatedAds(), expected);
        environment.ToggleAdTestModeOverride();
    }
    EXPECT_TRUE(Environment::Parse("", "dev")->DoSimulatedAds());
    EXPECT_FALSE(Environment::AdjustSandboxMode()) << "in the sandbox, purchases are not attributed to ad campaigns";
}

TEST(EnvironmentTest, SuspendReloadSecondsCanBeChangedRemotely) {
    EXPECT_EQ(Environment::SuspendReloadSeconds(), 900);
    ServiceLocator::RemoteConfiguration = std::make_shared<RemoteConfigurationManager>();
    EXPECT_EQ(Environment::SuspendReloadSeconds(), 900);
    ServiceLocator::RemoteConfiguration->OverrideValue("suspend_reload_seconds", "60");
    EXPECT_EQ(Environment::SuspendReloadSeconds(), 60);
    ServiceLocator::RemoteConfiguration.reset();
}

TEST(EnvironmentTest, MapsLocalesToLanguageCodesOfTheServices) {
    const struct {
        const char *locale, *code;
    } cases[] = {{"pt_BR", "PT"}, {"he_IL", "IW"}, {"nb_NO", "NO"}, {"hr_HR", "SH"},
                 {"hi_IN", "EN"}, {"zh", "ZH"},    {"zh_TW", "EN"}, {"", "EN"}};
    for (const auto& c : cases) {
        platform::Devices::Use({}).bridge.Script("DeviceHost.Facts", {.answer = {{"locale", c.locale}}});
        EXPECT_EQ(Environment::DeviceLanguageApproximate(), c.code) << c.locale;
    }
    platform::Devices::Use({});
}

class PackedEnvironmentTest : public testing::Test {
protected:
    PackedEnvironmentTest() {
        platform::Devices::Use({.profile = folder.Path(), .installed = platform::AssetsFolder()});
    }
    ~PackedEnvironmentTest() override {
        Environment::Current.reset();
        platform::Devices::Use({});
    }

    TempFolder folder;
};

TEST_F(PackedEnvironmentTest, SettingsInTheDataFolderOverrideInstalledOnes) {
    ASSERT_TRUE(Environment::Load());
    EXPECT_EQ(Environment::Current->DozoZaduSessionId().size(), 32u);
    EXPECT_EQ(Environment::Current->XCodeBuildVersion().size(), 36u);

    ASSERT_TRUE(WriteAllText(folder / "settings.json", R"({"AdjustAndroidKey": "mine"})"));
    ASSERT_TRUE(Environment::Load());
    EXPECT_EQ(Environment::Current->AdjustToken(), "mine");
    EXPECT_EQ(Environment::Current->DozoZaduSessionId().size(), 32u);

    ASSERT_TRUE(WriteAllText(folder / "settings.json", "{broken"));
    EXPECT_FALSE(Environment::Load());
}

TEST_F(PackedEnvironmentTest, ContentComesFromTheDiscoveredHost) {
    ASSERT_TRUE(Environment::Load());
    Environment::Current->Configuration.emplace().set_cdn_url("content.example");
    EXPECT_EQ(Environment::Current->AssetPath(), "https://content.example/Assets/prod/android/");
    EXPECT_EQ(Environment::MainPlayerStateBlobName(), "PlayerState-11");
}

} // namespace client
