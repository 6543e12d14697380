#include "app/logging/LogSources.h"
#include "game/GameTest.h"
#include "platform/devices/DeviceBridge.h"

namespace client {

TEST_F(GameTest, WithoutConsentNoPersonalDataIsSent) {
    platform::DeviceBridge& bridge = platform::Devices::Get().bridge;
    bridge.Script("ConsentGate.IsRequired", {.answer = true});
    bridge.Script("ConsentGate.ShowForm", {.error = platform::DeviceError{}, .times = 1});
    Start();
    EXPECT_FALSE(LogSources::Get().MayIdentify())
        << "logs are anonymous until the player has answered the consent form";
    bridge.Script("ConsentGate.ShowForm", {.answer = false, .delay = std::chrono::seconds(3)});
    Start();
    EXPECT_EQ(bridge.CallsOf("ConsentGate.ShowForm").size(), 2u);
    UnlockByTurns(100);
    Tap("PlayButton");
    ComeBackAfter(std::chrono::minutes(1));
    for (const auto& call : bridge.Calls())
        for (const std::string_view forbidden :
             {"Telemetry.Product", "Telemetry.Messaging", "Telemetry.Attribution", "Telemetry.StartAttribution",
              "Telemetry.InstallSource", "AdNetwork.", "DeviceHost.AdvertisingId"})
            EXPECT_FALSE(call.operation.starts_with(forbidden)) << call.operation;
    EXPECT_FALSE(LogSources::Get().MayIdentify()) << "logs are anonymous if the player refuses";
}

} // namespace client
