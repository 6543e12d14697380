#include "app/ServiceLocator.h"
#include "game/GameTest.h"
#include "lobby/rate_app/RateAppSoftPromptDialog.h"
#include "ui/TextsThatDoNotFit.h"
#include "ui/UIManager.h"

namespace client {

TEST_F(GameTest, OnlyFiveStarsLeadToTheStore) {
    Start();
    const struct {
        std::vector<const char*> taps;
        bool expected;
        size_t mails;
    } cases[] = {{{"star5"}, true, 0},
                 {{"star4", "OnFeedbackDismissed"}, false, 0},
                 {{"CancelButtonLabel"}, false, 0},
                 {{"star1", "FeedbackButtonLabel"}, false, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.taps.front());
        const auto answer = RateAppSoftPromptDialog::Display();
        for (const char* name : c.taps) {
            driver.Wait(platform::Seconds(1));
            EXPECT_EQ(TextsThatDoNotFit(*ServiceLocator::UI->Canvases().SystemCanvas), "");
            driver.Tap(name);
        }
        driver.Wait(platform::Seconds(1));
        ASSERT_TRUE(answer.IsReady());
        EXPECT_EQ(answer.Result(), c.expected);
        EXPECT_EQ(platform::Devices::Get().bridge.CallsOf("SystemServices.ComposeMail").size(), c.mails);
    }
}

} // namespace client
