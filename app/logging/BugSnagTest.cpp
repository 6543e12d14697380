#include "app/logging/BugSnagManager.h"
#include "app/logging/LogSources.h"
#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace client {

using platform::Devices;

class BugSnagTest : public testing::Test {
protected:
    ~BugSnagTest() override {
        LogSources::Get() = {};
        Devices::Use({});
    }
    bool Start(const char* settings) {
        std::filesystem::create_directories(folder / "Environment");
        EXPECT_TRUE(WriteAllText(folder / "Environment/offline_instruments_config.json", settings));
        Devices::Use({.profile = folder.Path(), .installed = folder.Path()});
        return manager->Init();
    }
    std::string ReportText() const {
        std::string text;
        const auto reports = folder / "CrashReports";
        if (exists(reports))
            for (const auto& file : GatherFiles(reports, true)) text += ReadAllText(file).value();
        return text;
    }

    TempFolder folder;
    platform::Engine engine;
    const std::shared_ptr<BugSnagManager> manager = std::make_shared<BugSnagManager>();
};

TEST_F(BugSnagTest, StaysOffWithoutGoodSettings) {
    for (const char* settings : {"", "[1]", "{}", R"({"BugSnag": 1})", R"({"BugSnag": {"Enabled": false}})"}) {
        EXPECT_FALSE(Start(settings)) << settings;
        manager->LogBreadCrumb("a crumb");
        manager->Notify();
    }
    EXPECT_EQ(ReportText(), "");
}

TEST_F(BugSnagTest, AnUncaughtErrorIsReportedWithItsPlayer) {
    ASSERT_TRUE(Start(R"({"BugSnag": {"Enabled": true, "ApiToken": "key"}})"));
    LogSources::Get().playerId = [] { return std::optional<std::int64_t>(42); };
    LogSources::Get().gameAccountId = [] { return 42; };
    LogSources::Get().screenName = [] { return "Robin"; };
    LogSources::Get().geoIp = [] {
        game::GeoIpInformation location;
        location.set_ip_raw("192.0.2.1");
        return location;
    };
    manager->Notify();
    for (const char* secret : {"Robin", "192.0.2.1"})
        EXPECT_FALSE(ReportText().contains(secret)) << "no personal data without the player's consent";
    LogSources::Get().mayIdentify = [] { return true; };
    manager->LogBreadCrumb("opened the shop");
    platform::MainLoop::Get().RunGuarded("a test", [] { throw std::runtime_error("the roof leaks"); });
    const std::string report = ReportText();
    for (const char* fact : {"the roof leaks", "opened the shop", R"("id":"42","email":"none","name":"Robin")"})
        EXPECT_TRUE(report.contains(fact)) << report;
}

} // namespace client
