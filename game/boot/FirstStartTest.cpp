#include "app/logging/LogSources.h"
#include "game/GameTest.h"
#include "platform/devices/DeviceDesk.h"

namespace client {

TEST_F(GameTest, NothingIsToldAboutAPlayerWhoRefuses) {
    platform::DeviceDesk& desk = platform::Devices::Get().desk;
    desk.Script("ConsentGate.IsRequired", {.answer = true});
    desk.Script("ConsentGate.ShowForm", {.error = platform::DeviceError{}, .times = 1});
    Start();
    EXPECT_FALSE(LogSources::Get().MayIdentify()) << "he could not be asked yet";
    desk.Script("ConsentGate.ShowForm", {.answer = false, .delay = std::chrono::seconds(3)});
    Start();
    EXPECT_EQ(desk.CallsOf("ConsentGate.ShowForm").size(), 2u);
    HavePlayed(100);
    Tap("PlayButton");
    ComeBackAfter(std::chrono::minutes(1));
    for (const auto& call : desk.Calls())
        for (const std::string_view forbidden :
             {"Telemetry.Product", "Telemetry.Messaging", "Telemetry.Attribution", "Telemetry.StartAttribution",
              "Telemetry.InstallSource", "AdNetwork.", "DeviceHost.AdvertisingId"})
            EXPECT_FALSE(call.operation.starts_with(forbidden)) << call.operation;
    EXPECT_FALSE(LogSources::Get().MayIdentify()) << "nor do the game's own logs say where he is";
}

} // namespace client
