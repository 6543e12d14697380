#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/LocalText.h"
#include "app/util/TempFolder.h"
#include "game/FeatureList.h"
#include "platform/devices/Devices.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Engine.h"
#include "ui/localization/LocalizationManager.h"

#include <gtest/gtest.h>

namespace client {

/// Every layout as it stands in its file, in one language after the other.
class TextsFitTest : public testing::TestWithParam<const char*> {
protected:
    TextsFitTest() {
        platform::Devices::Use({.profile = folder.Path()});
        ServiceLocator::Preferences = std::make_shared<PlayerPreferencesManager>();
        ServiceLocator::Preferences->SetLocale(GetParam());
        ServiceLocator::LocalizationManager = std::make_shared<LocalizationManager>();
        platform::WrapErrors(ServiceLocator::LocalizationManager->EarlyInit(folder.Path()));
    }
    ~TextsFitTest() override {
        SetLocalTextSource({});
        ServiceLocator::LocalizationManager = nullptr;
        ServiceLocator::Preferences->SetLocale("en-US");
        ServiceLocator::Preferences = nullptr;
        platform::Devices::Use({});
    }

    TempFolder folder;
    platform::Engine engine;
};

TEST_P(TextsFitTest, IntoTheirRooms) {
    RegisterFeatures();
    auto& assets = platform::Assets::Get();
    for (const std::string& path : assets.Layouts()) {
        platform::Node& screen = platform::Node::Create("screen");
        screen.Add<platform::Canvas>();
        assets.Create(path, &screen);
        engine.LayoutNow();
        for (const auto* text : screen.GetAllBelow<platform::Text>()) {
            if (!text->node->IsActiveInTree() || text->GetText().empty()) continue;
            const auto room = text->node->Size(), size = text->Layout().Size();
            constexpr float tolerance = 2;
            EXPECT_TRUE(size.x <= room.x + tolerance && size.y <= room.y + tolerance)
                << path << ": \"" << text->GetText() << "\" in " << text->node->Path() << " takes " << size.x << "x"
                << size.y << ", but has " << room.x << "x" << room.y;
        }
        platform::DestroyNow(&screen);
    }
}
INSTANTIATE_TEST_SUITE_P(Languages, TextsFitTest, testing::Values("en-US", "ru"));

} // namespace client
