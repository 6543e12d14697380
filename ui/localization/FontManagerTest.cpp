#include "ui/localization/FontManager.h"

#include "app/util/TempFolder.h"
#include "platform/devices/Devices.h"
#include "platform/draw/TextLayout.h"
#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace client {

TEST(FontManagerTest, InstallsFontThatLanguageNeeds) {
    platform::Engine engine;
    const struct {
        const char *name, *locale;
        int bytesLeft;
        bool isPacked, early, late;
        int changes;
    } cases[] = {
        {"the language needs no font of its own", "fr", 0, false, true, true, 0},
        {"the font must be downloaded", "ru", 500, true, true, true, 1},
        {"the font is already on the device", "ru", 0, true, true, true, 0},
        {"the font file is missing", "ja", 0, false, false, false, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const TempFolder emptyFolder;
        auto& bridge = platform::Devices::Use(c.isPacked ? platform::DeviceFolders()
                                                         : platform::DeviceFolders{{}, emptyFolder.Path()})
                           .bridge;
        bridge.Script("DeviceStore.DownloadSize", {.answer = c.bytesLeft});
        const int before = platform::FontsRevision();
        const auto fonts = std::make_shared<FontManager>();
        const auto early = fonts->EarlyInit(c.locale);
        engine.RunUntilIdle();
        EXPECT_EQ(early.Result(), c.early);
        if (c.bytesLeft) EXPECT_EQ(platform::FontsRevision(), before);
        EXPECT_EQ(fonts->Init(c.locale).Result(), c.late);
        EXPECT_EQ(platform::FontsRevision() - before, c.changes);
    }
    platform::Devices::Use({});
}

} // namespace client
