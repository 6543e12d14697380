#include "app/logging/LoggingConfigurationManager.h"
#include "app/logging/LogglyAppender.h"
#include "app/logging/LogSources.h"
#include "app/logging/LogSpooler.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/net/TestServer.h"

#include <gtest/gtest.h>

namespace client {

using platform::Devices;
using platform::MainLoop;
using platform::TestServer;
namespace Manager = LoggingConfigurationManager;
namespace json = boost::json;

class LoggingTest : public testing::Test {
protected:
    LoggingTest() {
        Devices::Use({folder.Path()});
        LogSpooler::Init();
        Manager::EarlyConfigure();
        server.Answer({{}});
    }
    ~LoggingTest() override {
        LogSpooler::CloseStreamIfOpen();
        LogSources::Get() = {};
        Environment::Current.reset();
        platform::SetLogLevel(spdlog::level::info);
        MainLoop::Get().CancelAllWaits();
        Devices::Use({});
    }
    static void SetPlayer(std::int64_t id) {
        LogSources::Get().playerId = [id] { return std::optional(id); };
    }
    std::string LogFileText() const { return ReadAllText(LogSpooler::LogPath()).value(); }

    /// Waits for `count` requests and returns the records that the log collector received.
    std::vector<std::string> ReceivedRecords(LogglyAppender& loggly, size_t count) {
        MainLoop::Get().Advance(std::chrono::seconds(6));
        loggly.Update();
        const auto isWaiting = [&] { return server.Requests().size() < count || platform::HttpClient::Get().IsBusy(); };
        for (int i = 0; i < 5000 && isWaiting(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            MainLoop::Get().RunTimers();
        }
        std::vector<std::string> bodies;
        for (const auto& request : server.Requests()) bodies.push_back(request.body);
        return bodies;
    }

    TempFolder folder;
    TestServer server;
    const std::shared_ptr<LogglyAppender> loggly = std::make_shared<LogglyAppender>(server.Url("/inputs/token/"));
    const platform::Log kettle{"client.Kettle"}, engine{"platform.Engine"};
};

TEST_F(LoggingTest, LogFileContainsOnlyErrorsByDefault) {
    kettle.Warn("lukewarm");
    kettle.Error("it whistles");
    LogSpooler::SetMaxLogLevel(LogLevel::Warn);
    kettle.Warn("cooling");
    const std::string text = LogFileText();
    EXPECT_FALSE(text.contains("lukewarm"));
    EXPECT_TRUE(text.contains(" GMT - Error - it whistles\n")) << text;
    EXPECT_TRUE(text.contains(" GMT - Warn - cooling\n"));
}

TEST_F(LoggingTest, EachDayBeginsANewFile) {
    kettle.Error("today");
    LogSpooler::Init();
    EXPECT_TRUE(LogFileText().contains("today"));
    Devices::Get().store.preferences.SetInt("LogDayIndex", platform::DayIndex(platform::UtcClock::now()) - 1);
    LogSpooler::Init();
    EXPECT_EQ(LogFileText(), "");
}

TEST_F(LoggingTest, GrabsTheLatestLines) {
    for (int i = 1; i <= 3; ++i) kettle.Error("cup {}", i);
    EXPECT_EQ(LogSpooler::GrabLogs().size(), 4u) << "three lines and the empty text after the last line break";
    for (int i = 4; i <= 2000; ++i) kettle.Error("cup {}", i);
    const auto lines = LogSpooler::GrabLogs();
    EXPECT_EQ(lines.size(), 1000u);
    EXPECT_TRUE(lines[998].ends_with("cup 2000")) << lines[998];
    LogSpooler::ClearLogs();
    kettle.Error("afterwards");
    EXPECT_TRUE(LogFileText().ends_with("afterwards\n"));
    EXPECT_EQ(std::ranges::count(LogFileText(), '\n'), 1);
}

TEST_F(LoggingTest, UploadsToTheAddressItWasGiven) {
    ServiceLocator::Requests = std::make_shared<HttpRequestManager>();
    kettle.Error("steam");
    EXPECT_FALSE(TestServer::Await(LogSpooler::UploadLogs()));
    EXPECT_FALSE(TestServer::Await(LogSpooler::LoadStorageLink()));

    std::string requestedBlob;
    LogSources::Get().requestUploadUrl = [&](std::string name, std::string id) {
        requestedBlob = name + "/" + id;
        platform::Promise<std::optional<StorageUrl>> answer;
        answer.Resolve(StorageUrl{.Action = SignedUrlAction::Post, .FullUrl = server.Url("/log")});
        return answer.Wait();
    };
    EXPECT_TRUE(TestServer::Await(LogSpooler::LoadStorageLink("mine")));
    EXPECT_EQ(requestedBlob, "LogFile/mine");
    EXPECT_TRUE(TestServer::Await(LogSpooler::UploadLogs()));
    ASSERT_EQ(server.Requests().size(), 1u);
    EXPECT_EQ(server.Requests()[0].method, "PUT");
    EXPECT_TRUE(server.Requests()[0].body.contains("steam"));
    EXPECT_FALSE(LogSpooler::TodaysBlobId().contains('/'));
    server.Answer({{.status = 403}});
    EXPECT_FALSE(TestServer::Await(LogSpooler::UploadLogs())) << "the upload fails with status 403";
}

TEST_F(LoggingTest, SamplesWholePlayers) {
    Manager::LoadInstrumentationSettings(json::parse(R"({"BaseSampleRate": 50, "Samplers": [
        {"Logger": "client.Kettle", "Rate": 34}, {"Logger": "", "Rate": 1}, {"Logger": "client.Cup"}, 7]})")
                                             .as_object());
    EXPECT_EQ(Manager::GetSampleRate("client.Kettle"), 34);
    EXPECT_EQ(Manager::GetSampleRate("client.Cup"), 50);
    const struct {
        int rate;
        std::optional<std::int64_t> player;
        bool passes;
    } cases[] = {{34, 1234, true}, {33, 1234, false}, {100, 1299, true}, {0, std::nullopt, true}, {0, -5, true}};
    for (const auto& c : cases) EXPECT_EQ(Manager::IsSampled(c.rate, c.player), c.passes) << c.rate;
    Manager::UnstructuredSampleRate = 100;
}

TEST_F(LoggingTest, SendsEachErrorInARequestOfItsOwn) {
    Environment::Current = std::make_shared<Environment>();
    SetPlayer(1234);
    LogSources::Get().geoIp = [] {
        game::GeoIpInformation location;
        location.set_country("New Zealand");
        location.set_city("Napier");
        location.set_ip("192.0.2.1");
        return location;
    };
    loggly->HandleLog("-[client.Kettle] " + std::string(6000, 'x'), {}, "Error");
    loggly->HandleLog("only a warning", {}, "Warning");
    loggly->HandleLog("spilled & gone", "at Cup\n", "Exception");
    const auto records = ReceivedRecords(*loggly, 2);
    ASSERT_EQ(records.size(), 2u);
    EXPECT_TRUE(records[0].starts_with("LEVEL=Error&Message=-%5Bclient.Kettle%5D%20xxx"));
    EXPECT_EQ(std::ranges::count(records[0], 'x'), 4997 - 17);
    EXPECT_TRUE(records[1].starts_with("LEVEL=Exception&Message=spilled%20%26%20gone&Stack_Trace=at%20Cup%0A&"));
    EXPECT_TRUE(records[1].contains("&AppId=47&")) << records[1];
    EXPECT_TRUE(records[1].ends_with("&Player_Id=1234&Country=New%20Zealand"))
        << "without the player's consent, only the ID and the country are sent";

    EXPECT_TRUE(LogFileText().contains("Exception - spilled & gone\nat Cup\n"));
    EXPECT_FALSE(LogFileText().contains("xxx")) << "lines from loggers are not written twice";
}

TEST_F(LoggingTest, EngineErrorsAreLoggedAndTraced) {
    Environment::Current = std::make_shared<Environment>();
    Environment::Current->LogToTraceService = true;
    Manager::ConfigureLogging(); // without the setting LogCollectorUrl, nothing is sent to a log collector
    SetPlayer(1234);
    std::vector<std::string> traced;
    LogSources::Get().trace = [&](const std::string& line) {
        traced.push_back(line);
        kettle.Error("traced {}", traced.size());
    };
    kettle.Error("it whistles");
    engine.Error("Uncaught error in a frame: no water");
    MainLoop::Get().RunReady();
    EXPECT_TRUE(LogFileText().contains(" - Error - it whistles\n"));
    EXPECT_TRUE(LogFileText().contains(" - Exception - Uncaught error in a frame: no water\n"));
    EXPECT_EQ(traced, (std::vector<std::string>{"-[client.Kettle] it whistles",
                                                "Exception Uncaught error in a frame: no water\n"}));
}

TEST_F(LoggingTest, WaitsSomeSecondsBetweenBatches) {
    loggly->HandleLog("first", {}, "Error");
    EXPECT_EQ(ReceivedRecords(*loggly, 1).size(), 1u);
    loggly->HandleLog("second", {}, "Error");
    MainLoop::Get().RunTimers();
    loggly->Update();
    EXPECT_FALSE(platform::HttpClient::Get().IsBusy());
    EXPECT_EQ(ReceivedRecords(*loggly, 2).size(), 2u);
}

} // namespace client
