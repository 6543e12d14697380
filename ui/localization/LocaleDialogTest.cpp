#include "ui/localization/LocaleDialog.h"

#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "simulation/CommandRunner.h"
#include "ui/Loc.h"
#include "ui/localization/CountryList.h"
#include "ui/localization/FlagDisplay.h"
#include "ui/localization/LanguageCommands.h"

namespace client {

class LocaleDialogTest : public GameTest {};

TEST_F(LocaleDialogTest, SavingNewLanguageRestartsGame) {
    Start();
    const std::string session = GameState::SessionId;
    platform::WrapErrors(ServiceLocator::Social->PushNotifs->SubscribeToTopic("news"));
    GameState::Player->record.add_ftue_levels("first");
    const auto closed = LocaleDialog::Display(true);
    const auto isSaveEnabled = [&] { return driver.Find("SaveButton")->Get<platform::OpacityGroup>()->interactable; };
    driver.Wait(platform::Seconds(1));
    EXPECT_FALSE(isSaveEnabled());
    driver.Tap("CanonicalItem[1]");
    EXPECT_TRUE(isSaveEnabled());
    EXPECT_TRUE(Read("boardsNote").starts_with("Слова")) << "the note about English boards is in the new language";
    Tap("SaveButton/caption");
    Tap("ConfirmDialog/GreyButton");
    EXPECT_FALSE(isSaveEnabled()) << "cancelling resets the selection";
    Tap("CanonicalItem[1]");
    Tap("SaveButton/caption");
    {
        const game::TestHook fails(game::FeatureHooks::UnsubscribeFromTopics,
                                   []() -> platform::Task<void> { throw std::runtime_error("no room"); });
        Tap("ConfirmDialog/GreenButton");
    }
    Tap("AlertDialog/ButtonText");
    EXPECT_EQ(ServiceLocator::Preferences->Locale(), "en-US");

    Tap("SaveButton/caption");
    driver.Tap("ConfirmDialog/GreenButton");
    driver.Wait(platform::Seconds(5));
    RunUntilIdle();
    EXPECT_NE(GameState::SessionId, session);
    EXPECT_TRUE(closed.Result());
    EXPECT_FALSE(PushNotificationManager::IsSubscribedToTopic("news"));
    EXPECT_EQ(ServiceLocator::Preferences->Locale(), "ru");
    EXPECT_TRUE(GameState::Player->record.ftue_levels().empty()) << "the player's first boards must be chosen again";
    EXPECT_EQ(Loc::alize(game::Embedded, "buttontext_cancel"), "Отмена");
    ServiceLocator::Preferences->SetLocale("en-US");
}

TEST_F(LocaleDialogTest, ShowsFlagOfPlayersCountry) {
    Start();
    game::Player& player = GameState::Player->record;
    player.set_id(1);
    player.set_custom_country("GB-ENG");
    auto& flag = platform::Node::Create("flag").Add<FlagDisplay>();
    flag.Image = flag.node->Add<platform::Image>();
    const struct {
        FlagOwner owner;
        const char* country; // null if no flag is shown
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

TEST(CountryListTest, KnowsEveryCountryAndItsFlag) {
    platform::Engine engine; // required for loading pictures
    std::vector<std::size_t> sizes;
    for (const Region& region : GetCountryOptions()) sizes.push_back(region.Options.size());
    EXPECT_EQ(sizes, (std::vector<std::size_t>{2, 46, 53, 37, 37}));
}

TEST(LanguageCommandTest, ClearsFirstBoards) {
    game::CommandTable commands;
    game::AddLanguageCommands(commands);
    game::LivePlayer player(std::make_shared<TestTemplates>());
    player.record.add_ftue_levels("first");
    EXPECT_TRUE(game::RunCommand(commands, player, game::CreateLanguageChangedCommand()).successful());
    EXPECT_EQ(player.record.ftue_levels_size(), 0);
}

} // namespace client
