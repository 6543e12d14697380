#include "ui/dialogs/ShareDialog.h"

#include "game/GameTest.h"
#include "platform/devices/SystemServices.h"
#include "platform/draw/Text.h"

namespace client {

TEST_F(RunningGameTest, DesktopShowsSharedTextsInDialogs) {
    SimulateShareSheets();
    auto& systemServices = platform::Devices::Get().systemServices;
    const struct {
        const char *name, *text;
        std::function<void()> share;
    } cases[] = {
        {"share", "Five o'clock", [] { ShareText('s', "Tea", "Five o'clock"); }},
        {"message", "https://tea.example?for=Ann%26Bob",
         [] { ShareText('p', "Tea", "https://tea.example?for=Ann%26Bob"); }},
        {"mail", "Five\nTea: https://tea.example",
         [] { ShareText('e', "Tea", "Five<br/><a href=\"https://tea.example\">Tea</a>"); }},
        {"mail with a recipient", "me@tea.example",
         [&] { systemServices.ComposeMail({"Tea", "Five", true, "me@tea.example"}, ""); }},
        {"page", "https://tea.example", [&] { systemServices.OpenUrl("https://tea.example"); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.share();
        RunUntilIdle();
        EXPECT_EQ(Read("ConfirmDialog/BodyText"), c.text);
        Tap("ConfirmDialog/GreenButton");
        const auto copied = platform::Devices::Get().bridge.CallsOf("SystemServices.CopyText");
        ASSERT_FALSE(copied.empty());
        EXPECT_EQ(copied.back().at("text"), c.text);
    }
    const struct {
        const char *text, *title, *body;
        bool isInvitation;
    } clipboardCases[] = {
        {"Six", "Copied!", "You can now paste your message to a friend", false},
        {"Six https://tea.example", "Link Copied!", "You can now paste your message to a friend", false},
        {"Come! https://tea.example", "Link Copied!", "You can now paste your invite link to a friend", true}};
    for (const auto& c : clipboardCases) {
        ShareText('c', "Tea", c.text, c.isInvitation);
        RunUntilIdle();
        EXPECT_EQ(Read("AlertDialog/HeaderText"), c.title);
        EXPECT_EQ(Read("AlertDialog/BodyText"), c.body);
        PressBack();
    }
}

} // namespace client
