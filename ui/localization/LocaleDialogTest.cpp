#include "ui/localization/LocaleDialog.h"

#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/LocalText.h"
#include "app/util/TempFolder.h"
#include "app/ViewEventBus.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "platform/run/Driver.h"
#include "platform/scene/Engine.h"
#include "simulation/CommandRunner.h"
#include "ui/Loc.h"
#include "ui/localization/CountryList.h"
#include "ui/localization/FlagDisplay.h"
#include "ui/localization/LanguageCommands.h"
#include "ui/localization/Localization.h"
#include "ui/localization/LocalizationManager.h"
#include "ui/UI.h"
#include "ui/UIManager.h"

#include <gtest/gtest.h>

namespace client {

class LocaleDialogTest : public testing::Test {
protected:
    LocaleDialogTest() {
        platform::Devices::Use({.profile = folder.Path()});
        Features features;
        RegisterUI(features);
        RegisterLocalization(features);
        ServiceLocator::Time = std::make_shared<TimeManager>();
        ServiceLocator::ViewEvents = std::make_shared<ViewEventBus>();
        ServiceLocator::Preferences = std::make_shared<PlayerPreferencesManager>();
        ServiceLocator::LocalizationManager = std::make_shared<LocalizationManager>();
        ServiceLocator::UI = std::make_shared<UIManager>();
        engine.SetStart([this] {
            ++starts;
            ServiceLocator::UI->Init(*platform::Assets::Get().Create("Main")->Get<SceneBindings>());
        });
        templates->Add(KnownETs::FeatureLocalization, "e_feature_localization", R"({"feature": {}})");
        GameState::Player = player;
        platform::WrapErrors(ServiceLocator::LocalizationManager->EarlyInit(folder.Path()));
        platform::WrapErrors(ServiceLocator::LocalizationManager->Init());
        engine.Step();
    }
    ~LocaleDialogTest() override {
        GameState::Player = nullptr;
        ServiceLocator::UI = nullptr;
        ServiceLocator::LocalizationManager = nullptr;
        ServiceLocator::Preferences = nullptr;
        ServiceLocator::ViewEvents = nullptr;
        ServiceLocator::Time = nullptr;
        SetLocalTextSource({});
        platform::Devices::Use({});
        platform::SetTextLanguage("en-US");
    }

    TempFolder folder;
    platform::Engine engine;
    platform::Driver finger;
    std::shared_ptr<TestTemplates> templates = std::make_shared<TestTemplates>();
    std::shared_ptr<game::LivePlayer> player = std::make_shared<game::LivePlayer>(templates);
    int starts = 0;
};

TEST_F(LocaleDialogTest, ANewLanguageRestartsTheGame) {
    platform::MessageHub& messages = platform::Devices::Get().messages;
    platform::WrapErrors(messages.Subscribe("news-en-US"));
    const auto closed = LocaleDialog::Display();
    const auto mayChange = [&] { return finger.Find("SaveButton")->Get<platform::OpacityGroup>()->interactable; };
    engine.RunUntilIdle();
    EXPECT_FALSE(mayChange());
    finger.Tap("CanonicalItem[1]");
    EXPECT_TRUE(mayChange());
    EXPECT_EQ(ServiceLocator::Preferences->Locale(), "en-US");

    finger.Tap("SaveButton/caption");
    engine.RunUntilIdle();
    EXPECT_EQ(starts, 2);
    EXPECT_TRUE(closed.Result());
    EXPECT_TRUE(messages.Topics().empty());
    EXPECT_EQ(ServiceLocator::Preferences->Locale(), "ru");
    EXPECT_EQ(Loc::alize(game::Embedded, "buttontext_cancel"), "Отмена");
}

TEST_F(LocaleDialogTest, AFlagTellsWhereAPlayerIsFrom) {
    auto& flag = platform::Node::Create("flag").Add<FlagDisplay>();
    flag.Image = flag.node->Add<platform::Image>();
    player->record.set_id(1);
    player->record.set_custom_country("GB-ENG");
    const struct {
        FlagOwner owner;
        const char* country; // none shows no flag
    } cases[] = {
        {{.playerId = 1, .country = "DE"}, "gb-eng"},
        {{.playerId = 2, .country = "DE"}, "de"},
        {{.playerId = 2, .country = "BOT", .isBot = true}, "us"},
        {{.playerId = 2, .country = "DE", .hideCountry = true}, nullptr},
        {{.playerId = 2, .country = "DE", .isDeleted = true}, nullptr},
        {{.playerId = 2, .country = ""}, nullptr},
        {{.playerId = 2, .country = "??"}, nullptr},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.owner.country);
        EXPECT_EQ(flag.Render(&c.owner), c.country != nullptr);
        EXPECT_EQ(flag.Image->sprite.texture, c.country ? FindFlag(c.country).texture : nullptr);
    }
    EXPECT_FALSE(flag.Render(nullptr));
}

TEST_F(LocaleDialogTest, KnowsEveryCountryAndItsFlag) {
    std::vector<std::size_t> sizes;
    for (const Region& region : GetCountryOptions()) sizes.push_back(region.Options.size());
    EXPECT_EQ(sizes, (std::vector<std::size_t>{2, 46, 53, 37, 37}));
}

TEST(LanguageCommandTest, ChoosesTheFirstBoardsAnew) {
    game::CommandTable commands;
    game::AddLanguageCommands(commands);
    game::LivePlayer player(std::make_shared<TestTemplates>());
    player.record.add_ftue_levels("first");
    EXPECT_TRUE(game::RunCommand(commands, player, game::CreateLanguageChangedCommand()).successful());
    EXPECT_EQ(player.record.ftue_levels_size(), 0);
}

} // namespace client
