#include "ui/dialogs/ShareDialog.h"

#include "game/GameTest.h"
#include "ui/dialogs/AlertDialog.h"

namespace client {

TEST_F(RunningGameTest, WhatIsSharedWithoutAPhoneIsSeen) {
    ShowShareSheets();
    for (const char way : {'s', 'c'}) {
        ShareText(way, "Tea", "Five o'clock");
        ComeToRest();
        EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<AlertDialog>()) << way;
        PressBack();
    }
}

} // namespace client
