#include "app/ServiceLocator.h"
#include "lobby/rate_app/RateAppManager.h"
#include "lobby/rate_app/RateAppSoftPromptDialog.h"
#include "platform/devices/Devices.h"
#include "platform/run/Driver.h"
#include "platform/scene/Engine.h"
#include "ui/TextsThatDoNotFit.h"
#include "ui/UI.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

namespace client {

TEST(RateAppDialogTest, OnlyFiveStarsLeadToTheStore) {
    const struct {
        std::vector<const char*> taps;
        bool expected;
        size_t mails;
    } cases[] = {{{"star5"}, true, 0},
                 {{"star4", "OnFeedbackDismissed"}, false, 0},
                 {{"star1", "FeedbackButtonLabel"}, false, 1},
                 {{"CancelButtonLabel"}, false, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.taps.front());
        auto& desk = platform::Devices::Use({}).desk;
        platform::Engine engine;
        Features features;
        RegisterUI(features);
        RegisterRateApp(features);
        ServiceLocator::UI = std::make_shared<UIManager>();
        ServiceLocator::UI->Init(*platform::Assets::Get().Create("Main")->Get<SceneBindings>());

        const auto answer = RateAppSoftPromptDialog::Display();
        platform::Driver driver;
        for (const char* name : c.taps) {
            engine.RunUntilIdle();
            EXPECT_EQ(TextsThatDoNotFit(*ServiceLocator::UI->Canvases().node), "");
            driver.Tap(name);
        }
        engine.RunUntilIdle();
        ASSERT_TRUE(answer.IsReady());
        EXPECT_EQ(answer.Result(), c.expected);
        EXPECT_EQ(desk.CallsOf("SystemSheets.ComposeMail").size(), c.mails);
        ServiceLocator::UI = nullptr;
    }
}

} // namespace client
