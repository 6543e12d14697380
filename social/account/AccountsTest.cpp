// From a guest to an account and back again, at a real service.
#include "economy/store/StorePurchaseFlow.h"
#include "game/GameTest.h"
#include "game/MainGame.h"
#include "match/lifecycle/OnlinePlayers.h"
#include "match/records/MatchRecords.h"
#include "platform/devices/MessageHub.h"
#include "platform/input/Input.h"
#include "platform/widgets/ScrollView.h"
#include "platform/widgets/TextField.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "social/account/AccountCommands.h"
#include "social/account/AccountCreationFlow.h"
#include "social/account/AccountFormView.h"
#include "social/profile/ProfileEditor.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/Purchases.h"
#include "state/Tuning.h"

namespace client {

class AccountsTest : protected TestService, public GameTest {
protected:
    AccountsTest() { Start(); }
    void Open(bool isInProgressAccount) {
        WrapErrors(AccountCreationFlow::ShowAccountCreationFlow(isInProgressAccount));
        ComeToRest();
    }
    void Type(const std::string& field, const std::string& text) {
        driver.Find(field)->Get<platform::TextField>()->SetText(text);
    }
    std::string ErrorAfter(const std::string& address) {
        Type("EmailText", address);
        Tap("submit");
        return Read("ErrorText");
    }
    void TypeAndPressEnter(const std::string& text) {
        driver.Type(text);
        platform::Input::Get().PressKey(platform::Key::Enter);
        ComeToRest();
    }
    bool IsAtHome() const { return driver.IsShown("PlayButton"); }
};

TEST_F(AccountsTest, AGuestGetsANameAndIsNotAskedAgain) {
    EXPECT_TRUE(AccountCreationFlow::IsSetupDue());
    Open(false);
    driver.Back();
    ComeToRest();
    Tap("LoginButton");
    EXPECT_TRUE(driver.IsShown("PasswordText")) << "on a new phone";
    PressBack();
    const std::string given = driver.Find("InputText")->Get<platform::TextField>()->GetText();
    driver.Tap("InputText");
    driver.Tap("AvatarOptions/CanonicalItem[0]");
    EXPECT_EQ(driver.Find("InputText")->Get<platform::TextField>()->GetText(), given) << "he typed nothing";
    driver.Tap("InputText");
    TypeAndPressEnter("Al");
    EXPECT_EQ(Read("ErrorText"), "This name is too short.");
    Type("InputText", " Albert ");
    Tap("save");
    EXPECT_EQ(ServiceLocator::Social->Me().ScreenNameWithoutSuffix(), "Albert");
    EXPECT_FALSE(AccountCreationFlow::IsSetupDue());
    EXPECT_TRUE(AccountCreationFlow::IsGuest());
}

TEST_F(AccountsTest, AnAddressKeepsTheGameAndLeadsBackToIt) {
    Open(true);
    Tap("email");
    EXPECT_EQ(ErrorAfter("  "), "Please enter your e-mail address.");
    EXPECT_EQ(ErrorAfter("anna@"), "This doesn't look like an e-mail address.");
    Type("PasswordText", "x");
    EXPECT_EQ(ErrorAfter("anna@example.org"), "This password is too short.");
    Type("PasswordText", "secret");
    EXPECT_EQ(ErrorAfter(" anna@example.org "), "");
    EXPECT_TRUE(IsAtHome()) << "who plays already needs no name";
    EXPECT_FALSE(AccountCreationFlow::IsGuest());
    const auto me = GameState::GameAccountId;

    engine.reset();
    TempFolder other;
    platform::Devices::Use({other.Path()});
    Start();
    Open(true);
    Tap("email");
    Type("PasswordText", "secret");
    EXPECT_EQ(ErrorAfter("anna@example.org"), "This e-mail address already has an account.");
    PressBack();
    Tap("login");
    Tap("EmailText");
    TypeAndPressEnter("berta@example.org");
    TypeAndPressEnter("guess");
    EXPECT_EQ(Read("ErrorText"), "We don't know this e-mail address.");
    Tap("forgot");
    EXPECT_EQ(ErrorAfter("anna@example.org"), "");
    EXPECT_TRUE(driver.IsShown("EmailSentDialog"));
    EXPECT_NE(GameState::GameAccountId, me);

    // The link in the mail leads to a new password, and that to the player who has the address.
    const std::string mails = platform::ReadFile(host.Outbox()).value();
    const auto mail = ParseJsonObject(mails.substr(mails.rfind('\n', mails.size() - 2) + 1)).value();
    EXPECT_TRUE(platform::Devices::Get().messages.OpenLink(SafeGetString(mail, "Link")));
    ComeToRest();
    Type("ChangePasswordDialog/PasswordText", "a new secret");
    Type("ChangePasswordDialog/PasswordTextConfirm", "a new secret");
    Tap("ChangePasswordDialog/submit");
    Tap("AlertDialog/ButtonText");
    EXPECT_EQ(GameState::GameAccountId, me);
    engine.reset();
}

TEST_F(AccountsTest, AGuestWhoSignsInLosesNeitherGame) {
    const auto play = [](int coins) {
        WrapErrors(Enqueue(game::CreateLogTurnTakenCommand({})));
        GiveCoins(coins - CoinsHeld());
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    };
    play(700);
    Open(true);
    Tap("email");
    Type("PasswordText", "secret");
    EXPECT_EQ(ErrorAfter("anna@example.org"), "");
    const auto me = GameState::GameAccountId;
    MainGame::Instance->Restart(); // brings the save to the cloud
    ComeToRest();

    const int product = GameState::Player->Templates()
                            .GetEntityTemplateByNameThisIsExpensive("e_iap_gem_bundle_01")
                            ->entity_template_id();
    std::list<TempFolder> phones;
    for (const bool goesOnAsGuest : {true, false}) {
        SCOPED_TRACE(goesOnAsGuest);
        engine.reset();
        platform::Devices::Use({phones.emplace_back().Path()});
        Start();
        play(250);
        WrapErrors(PurchaseProduct(product, "test"));
        ComeToRest();
        Open(true);
        Tap("login");
        Type("PasswordText", "guess");
        EXPECT_NE(ErrorAfter("anna@example.org"), "");
        EXPECT_FALSE(driver.IsShown("TwoGamesDialog")) << "he has not proved yet who he is";
        Type("PasswordText", "secret");
        Tap("submit");
        ASSERT_TRUE(driver.IsShown("TwoGamesDialog"));
        EXPECT_NE(GameState::GameAccountId, me);
        Tap(goesOnAsGuest ? "TwoGamesDialog/here" : "TwoGamesDialog/elsewhere");
        EXPECT_EQ(GameState::GameAccountId, me);
        EXPECT_EQ(CoinsHeld(), goesOnAsGuest ? 250 : 700);
        const int bought = int(phones.size());
        EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, product), bought) << "that stays his";
        Tap("SettingsButton");
        ServiceLocator::UI->FindDialog<BaseDialog>()->node->GetBelow<platform::ScrollView>()->SetNormalizedPosition({});
        ComeToRest();
        Tap("settings_other_game");
        Tap("TwoGamesDialog/elsewhere");
        EXPECT_EQ(CoinsHeld(), goesOnAsGuest ? 700 : 250);
        EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, product), bought);
    }
    engine.reset();
    platform::Devices::Use({phones.emplace_back().Path()});
    Start();
    WrapErrors(Enqueue(game::CreateSetCounterCommand(game::Counter_MatchesStarted, 1))); // the first lesson
    Open(true);
    Tap("login");
    Type("PasswordText", "secret");
    EXPECT_EQ(ErrorAfter("anna@example.org"), "");
    EXPECT_EQ(GameState::GameAccountId, me) << "he has played nothing here: there is nothing to ask";
    engine.reset();
}

TEST_F(AccountsTest, WhatLiesOnAGuestsTablesIsHisAgainWhereverHisGameGoesOn) {
    const auto gems = [] { return game::GetGems(*GameState::Player, GameTime::Now()); };
    const auto play = [] { WrapErrors(Enqueue(game::CreateLogTurnTakenCommand({}))); };
    play();
    Open(true);
    Tap("email");
    Type("PasswordText", "secret");
    EXPECT_EQ(ErrorAfter("anna@example.org"), "");
    engine.reset();
    TempFolder phone;
    platform::Devices::Use({phone.Path()});
    Start();
    play();
    const int before = gems();
    const auto begin = [] {
        return ServiceLocator::Matches->Starter().BeginMatch({.difficulty = "Easy", .stakes = 12});
    };
    ASSERT_TRUE(AwaitAnswer<CreateMatchResult>(*engine, begin()));
    EXPECT_EQ(gems(), before - 12);
    Open(true);
    Tap("login");
    Type("PasswordText", "secret");
    EXPECT_EQ(ErrorAfter("anna@example.org"), "");
    Tap("TwoGamesDialog/here");
    EXPECT_FALSE(AccountCreationFlow::IsGuest());
    EXPECT_EQ(gems(), before);
    engine.reset();
}

TEST_F(AccountsTest, ConnectingPaysOnce) {
    const int reward = game::Tuning(*GameState::Player).fb_connect_coins_rewarded(), before = CoinsHeld();
    for (int i = 0; i < 2; ++i) WrapErrors(Enqueue(game::CreateClaimIncentivizedFacebookConnectReward()));
    ComeToRest();
    EXPECT_GT(reward, 0);
    EXPECT_EQ(CoinsHeld(), before + reward);
}

} // namespace client
