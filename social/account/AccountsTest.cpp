// Tests how guests create accounts, sign in and return to being a guest, with a real service.
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "game/boot/LocalIdentity.h"
#include "game/boot/OtherDevice.h"
#include "game/boot/TwoGamesDialog.h"
#include "game/GameTest.h"
#include "game/KillGame.h"
#include "game/MainGame.h"
#include "match/lifecycle/OnlinePlayers.h"
#include "match/records/MatchRecords.h"
#include "platform/devices/MessageHub.h"
#include "platform/input/Input.h"
#include "platform/widgets/ScrollView.h"
#include "platform/widgets/TextField.h"
#include "services/identity/UserAccountManager.h"
#include "services/reporting/PlayerProperties.h"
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
#include "ui/Loc.h"

namespace client {

class AccountsTest : protected TestService, public GameTest {
protected:
    AccountsTest() { Start(); }
    void Open(bool isInProgressAccount) {
        WrapErrors(AccountCreationFlow::ShowAccountCreationFlow(isInProgressAccount));
        RunUntilIdle();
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
        RunUntilIdle();
    }
    bool IsAtHome() const { return driver.IsShown("PlayButton"); }
    /// Plays a turn, and sets the player's number of coins to `coins`.
    static void PlayFor(int coins) {
        WrapErrors(Enqueue(game::CreateLogTurnTakenCommand({})));
        GiveCoins(coins - CoinsHeld());
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    }

    /// Restarts the game on another phone, whose files are in the folder `phone`.
    void TakePhone(const TempFolder& phone) {
        engine.reset();
        platform::Devices::Use({phone.Path()});
        Start();
    }
    static int Pack() {
        return GameState::Player->Templates()
            .GetEntityTemplateByNameThisIsExpensive("e_iap_gem_bundle_01")
            ->entity_template_id();
    }
    /// Orders a product whose payment is still pending.
    void BuyForLater() {
        platform::Devices::Get().bridge.Script(
            "ProductStore.Buy", {.error = platform::DeviceError{platform::ProductStore::pending}, .times = 1});
        WrapErrors(PurchaseProduct(Pack(), "test"));
        RunUntilIdle();
    }
    static int Payments() { return game::GetIAPPackagePurchasedCount(*GameState::Player, Pack()); }
    void CreateAccount() {
        Open(true);
        Tap("email");
        Type("PasswordText", "secret "); // keyboards add a space after a word
        EXPECT_EQ(ErrorAfter("anna@example.org"), "");
    }
    /// Creates an account with some progress, and uploads its save. Returns its id.
    std::int64_t HaveAccount() {
        PlayFor(700);
        CreateAccount();
        MainGame::Instance->Restart();
        RunUntilIdle();
        return GameState::GameAccountId;
    }
    void SignIn(const std::string& password = "secret") {
        Open(true);
        if (driver.IsShown("login")) Tap("login");
        Type("PasswordText", password);
        ErrorAfter("anna@example.org");
    }
    void OpenSetting(const char* line, bool isAtTop = false) {
        Tap("SettingsButton");
        ServiceLocator::UI->FindDialog<BaseDialog>()->node->GetBelow<platform::ScrollView>()->SetNormalizedPosition(
            {0, isAtTop ? 1.f : 0.f});
        RunUntilIdle();
        Tap(line);
    }
    /// Opens the link in the latest mail.
    void TapPasswordLink() {
        const std::string mails = platform::ReadFile(host.Outbox()).value();
        const auto mail = ParseJsonObject(mails.substr(mails.rfind('\n', mails.size() - 2) + 1)).value();
        EXPECT_TRUE(platform::Devices::Get().messages.OpenLink(SafeGetString(mail, "Link")));
    }
    void OpenPasswordLink() {
        TapPasswordLink();
        RunUntilIdle();
    }
    void ChoosePassword(const std::string& password) {
        Type("ChangePasswordDialog/PasswordText", password + " ");
        Type("ChangePasswordDialog/PasswordTextConfirm", password);
        Tap("ChangePasswordDialog/submit");
    }
    /// Starts the game and waits until this dialog is shown. The game continues to load behind the dialog.
    void StartUntil(const char* dialog) {
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        WaitFor(dialog);
    }
    void WaitFor(const char* dialog) {
        for (int i = 0; i < 3000 && !driver.IsShown(dialog); ++i) engine->Step();
        EXPECT_TRUE(driver.IsShown(dialog)) << dialog;
    }
};

TEST_F(AccountsTest, AGuestGetsANameAndIsNotAskedAgain) {
    EXPECT_TRUE(AccountCreationFlow::IsSetupDue());
    Open(false);
    driver.Back();
    RunUntilIdle();
    Tap("LoginButton");
    EXPECT_TRUE(driver.IsShown("PasswordText")) << "a phone without an account shows the sign-in form";
    PressBack();
    const std::string given = driver.Find("InputText")->Get<platform::TextField>()->GetText();
    driver.Tap("InputText");
    driver.Tap("AvatarOptions/CanonicalItem[0]");
    EXPECT_EQ(driver.Find("InputText")->Get<platform::TextField>()->GetText(), given)
        << "choosing a picture does not change the name";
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
    TapCard("UI/Carousel/AccountCtaCarouselItem", "keep");
    Tap("email");
    EXPECT_EQ(ErrorAfter("  "), "Please enter your e-mail address.");
    EXPECT_EQ(ErrorAfter("anna@"), "This doesn't look like an e-mail address.");
    Type("PasswordText", "x");
    EXPECT_EQ(ErrorAfter("anna@example.org"), "This password is too short.");
    Type("PasswordText", "secret");
    host.LoseAnswers("Identity/AttachCredentials", 4);
    EXPECT_NE(ErrorAfter("anna@example.org"), "");
    EXPECT_EQ(ErrorAfter(" anna@example.org "), "") << "retrying with the player's own address succeeds";
    EXPECT_TRUE(IsAtHome()) << "an existing player is not asked for a name";
    EXPECT_FALSE(AccountCreationFlow::IsGuest());
    DescribePlayerForAnalytics([](StatsUserProp, const json::value& sentProperty) {
        EXPECT_FALSE(json::serialize(sentProperty).contains("anna")) << "analytics must not contain the email address";
    });
    const auto me = GameState::GameAccountId;

    TempFolder other;
    TakePhone(other);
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
    host.Fail("Identity/ResetPassword", 4);
    EXPECT_EQ(ErrorAfter("anna@example.org"), "We can't reach the service. Are you online?");
    EXPECT_EQ(ErrorAfter("anna@example.org"), "");
    EXPECT_TRUE(driver.IsShown("EmailSentDialog"));
    EXPECT_NE(GameState::GameAccountId, me);

    // The link in the e-mail lets the player choose a new password, which then signs in to the account.
    OpenPasswordLink();
    ChoosePassword("a new secret");
    Tap("AlertDialog/ButtonText");
    EXPECT_EQ(GameState::GameAccountId, me);
    engine.reset();
}

TEST_F(AccountsTest, AGuestWhoSignsInLosesNeitherGame) {
    const auto me = HaveAccount();

    const int product = GameState::Player->Templates()
                            .GetEntityTemplateByNameThisIsExpensive("e_iap_gem_bundle_01")
                            ->entity_template_id();
    std::list<TempFolder> phones;
    for (const bool goesOnAsGuest : {true, false}) {
        SCOPED_TRACE(goesOnAsGuest);
        TakePhone(phones.emplace_back());
        WrapErrors(Enqueue(game::CreateFinalizeAccountSetupCommand()));
        PlayFor(250);
        WrapErrors(PurchaseProduct(product, "test"));
        WrapErrors(ServiceLocator::Social->UpdateFollowingStatus(true, ServiceLocator::Social->Bots().at(phones.size()),
                                                                 false));
        RunUntilIdle();
        Open(true);
        Tap("login");
        Type("PasswordText", "guess");
        EXPECT_NE(ErrorAfter("anna@example.org"), "");
        EXPECT_FALSE(driver.IsShown("TwoGamesDialog")) << "no choice of games before the password is correct";
        Type("PasswordText", "secret");
        Tap("submit");
        ASSERT_TRUE(driver.IsShown("TwoGamesDialog"));
        EXPECT_NE(GameState::GameAccountId, me);
        Tap(goesOnAsGuest ? "TwoGamesDialog/here" : "TwoGamesDialog/elsewhere");
        EXPECT_EQ(GameState::GameAccountId, me);
        EXPECT_EQ(CoinsHeld(), goesOnAsGuest ? 250 : 700);
        EXPECT_EQ(ServiceLocator::Social->Me().FollowingPlayerIds.size(), 1u)
            << "the account takes over friends only from a guest's game that was kept";
        const int bought = int(phones.size());
        EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, product), bought)
            << "purchases of the guest are kept";
        TurnDownAll(); // closes the announcement of missions
        OpenSetting("settings_other_game");
        ServiceLocator::UI->CloseAllDialogs();
        RunUntilIdle();
        EXPECT_EQ(CoinsHeld(), goesOnAsGuest ? 250 : 700) << "closing the dialog changes nothing";
        OpenSetting("settings_other_game");
        GiveCoins(1);
        Tap("TwoGamesDialog/elsewhere");
        EXPECT_EQ(CoinsHeld(), goesOnAsGuest ? 700 : 250);
        EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, product), bought);
        TurnDownAll();
        OpenSetting("settings_other_game");
        EXPECT_EQ(Read("sides[1]/coins"), goesOnAsGuest ? "251" : "701")
            << "the other game includes its latest changes";
    }
    TakePhone(phones.emplace_back());
    WrapErrors(Enqueue(game::CreateSetCounterCommand(game::Counter_MatchesStarted, 2)));
    PlayFor(5);
    SignIn();
    EXPECT_EQ(GameState::GameAccountId, me) << "a guest in the second match is not asked which game to keep";
    EXPECT_GE(CoinsHeld(), 250) << "the account's game continues";
    engine.reset();
}

TEST_F(AccountsTest, BothGamesAreThereWheneverTheProgramEndsWhileAGuestSignsIn) {
    const auto anna = HaveAccount();
    const TempFolder phone;
    TakePhone(phone);
    WrapErrors(Enqueue(game::CreateFinalizeAccountSetupCommand()));
    PlayFor(250);
    for (int frames = 0; GameState::GameAccountId != anna && !HasFailure(); ++frames) {
        SCOPED_TRACE(frames);
        TurnDownAll();
        EXPECT_EQ(CoinsHeld(), 250);
        SignIn();
        const auto* question = ServiceLocator::UI->FindDialog<TwoGamesDialog>();
        ASSERT_TRUE(question);
        EXPECT_EQ(question->GetGames().elsewhere.wallet().at(game::KnownETs::Coins), 700);
        driver.Tap("TwoGamesDialog/here");
        for (int i = 0; i < frames; ++i) engine->Step();
        KillGame(engine, phone.Path());
        Start();
    }
    std::set<int> kept;
    for (const game::Player& game : FindGamesOn(phone.Path())) kept.insert(game.wallet().at(game::KnownETs::Coins));
    EXPECT_TRUE(kept.contains(700) && kept.contains(250));
    engine.reset();
}

TEST_F(AccountsTest, AGuestStaysWhoHeIsWhileTheDiskIsFull) {
    const auto anna = HaveAccount();
    const TempFolder phone;
    TakePhone(phone);
    const auto guest = GameState::GameAccountId;
    PlayFor(250);
    host.Fail("Storage/StorageSession", 100);
    SignIn();
    EXPECT_NE(Read("ErrorText"), "") << "an error is shown while the account's save cannot be loaded";
    EXPECT_EQ(GameState::GameAccountId, guest);
    host.Fail("Storage/StorageSession", 0);
    TurnDownAll();
    // A folder with the name of the save's temporary file makes saving fail.
    const auto noRoom = SaveFolder() / fmt::format("{}.bytes.new", anna);
    std::filesystem::create_directory(noRoom);
    SignIn();
    EXPECT_NE(Read("ErrorText"), "");
    Start();
    EXPECT_EQ(GameState::GameAccountId, guest);
    EXPECT_EQ(CoinsHeld(), 250);
    std::filesystem::remove(noRoom);
    TurnDownAll();
    for (int failingRequest = 0; GameState::GameAccountId == guest && failingRequest < 20; ++failingRequest) {
        host.FailAfter(failingRequest, 503);
        SignIn();
        host.Recover();
        TurnDownAll();
    }
    EXPECT_EQ(GameState::GameAccountId, anna);
    EXPECT_EQ(CoinsHeld(), 700) << "the account's game continues after any lost response";
    engine.reset();
}

TEST_F(AccountsTest, WhoeverLendsHisDeviceHasHisOwnGameAfterwards) {
    CreateAccount();
    const auto anna = GameState::GameAccountId;
    const TempFolder phone;
    TakePhone(phone);
    const auto owner = GameState::GameAccountId;
    WrapErrors(Enqueue(game::CreateFinalizeAccountSetupCommand()));
    GiveCoins(333 - CoinsHeld());
    for (const char* reason : {"the player asks for it", "the account is deleted"}) {
        SCOPED_TRACE(reason);
        SignIn();
        ASSERT_EQ(GameState::GameAccountId, anna);
        EXPECT_NE(CoinsHeld(), 333);
        if (reason == std::string_view("the player asks for it")) {
            OpenSetting("settings_create_account", true);
            Tap("guest");
            PressBack();
            EXPECT_EQ(GameState::GameAccountId, anna) << "cancelling keeps the account signed in";
            Tap("guest");
            WrapErrors(Enqueue(game::CreateSetFlagCommand("played here last", 1)));
            Tap("ConfirmDialog/GreenButton");
            EXPECT_TRUE(ReadCloudSave(host, anna).flags().contains("played here last"))
                << "the account's save was uploaded before the switch";
        } else {
            OpenSetting("settings_delete_account");
            Tap("ConfirmDialog/RedButton");
            for (const char* typed : {"", "del"}) {
                Type("DeleteAccountDialog/InputText", typed);
                RunUntilIdle();
                EXPECT_FALSE(driver.Find("deleteAccountButton")->Get<platform::Button>()->interactable) << typed;
            }
            Type("DeleteAccountDialog/InputText", "delete");
            Type("DeleteAccountDialog/PasswordText", "guess");
            Tap("DeleteAccountDialog/deleteAccountButton");
            EXPECT_EQ(Read("DeleteAccountDialog/ErrorText"), "This isn't your password.");
            Type("DeleteAccountDialog/PasswordText", "secret");
            host.Fail("Identity/DeleteAccount", 1, 200, R"({"Successful":false,"ErrorCode":1000})");
            Tap("DeleteAccountDialog/deleteAccountButton");
            EXPECT_EQ(Read("DeleteAccountDialog/ErrorText"), Loc::alize("delete_account_refused"));
            host.Fail("Identity/DeleteAccount", 9);
            Tap("DeleteAccountDialog/deleteAccountButton");
            Tap("AlertDialog/ButtonText"); // closes the message that the account still exists
            host.Fail("Identity/DeleteAccount", 0);
            driver.Tap("DeleteAccountDialog/deleteAccountButton");
            WaitFor("AccountDeletedDialog");
            EXPECT_TRUE(platform::Devices::Get().messages.Scheduled().empty())
                << "a deleted account has no scheduled notifications";
            Tap("AccountDeletedDialog/ButtonText");
        }
        EXPECT_EQ(GameState::GameAccountId, owner);
        EXPECT_EQ(CoinsHeld(), 333);
    }
    engine.reset();
}

TEST_F(AccountsTest, ANewPasswordShutsOutWhoeverHadTheOldOne) {
    CreateAccount();
    const auto anna = GameState::GameAccountId;
    const TempFolder tablet, friends;
    TakePhone(tablet);
    const auto guest = GameState::GameAccountId;
    SignIn();
    EXPECT_EQ(GameState::GameAccountId, anna);

    // On a friend's phone, the link changes the password but does not switch the account.
    TakePhone(friends);
    Open(true);
    Tap("email");
    Type("PasswordText", "another");
    EXPECT_EQ(ErrorAfter("boris@example.org"), "");
    const auto boris = GameState::GameAccountId;
    const auto openNewLink = [this] {
        // Resets the limit of one password e-mail per minute.
        host.Do([](backend::Service& service) { service.GetContext().passwordMails.clear(); });
        const auto sent = ServiceLocator::UserAccountManager->SendEmailRecovery("anna@example.org");
        RunUntilIdle();
        OpenPasswordLink();
    };
    openNewLink();
    Type("ChangePasswordDialog/PasswordText", "the newone");
    Type("ChangePasswordDialog/PasswordTextConfirm", "the new one");
    Tap("ChangePasswordDialog/submit");
    EXPECT_NE(Read("ChangePasswordDialog/ErrorText"), "") << "the two passwords differ";
    ChoosePassword("the new one");
    Tap("AlertDialog/ButtonText");
    EXPECT_EQ(GameState::GameAccountId, boris);
    OpenPasswordLink();
    ChoosePassword("once more");
    EXPECT_EQ(Read("ChangePasswordDialog/ErrorText"), "This link no longer works. Ask for a new one.");

    engine.reset();
    platform::Devices::Use({folder.Path()});
    StartUntil("SignInAgainDialog");
    Type("SignInAgainDialog/PasswordText", "secret");
    driver.Tap("SignInAgainDialog/submit");
    for (int i = 0; i < 3000 && Read("SignInAgainDialog/ErrorText").empty(); ++i) engine->Step();
    EXPECT_TRUE(driver.IsShown("SignInAgainDialog"));
    // Resets the limit of one password e-mail per minute.
    host.Do([](backend::Service& service) { service.GetContext().passwordMails.clear(); });
    std::filesystem::remove(host.Outbox());
    driver.Tap("SignInAgainDialog/forgot");
    const std::string sent = Loc::alize("account_mail_sent_body");
    for (int i = 0; i < 3000 && Read("SignInAgainDialog/ErrorText") != sent; ++i) engine->Step();
    EXPECT_TRUE(platform::ReadFile(host.Outbox()).value_or("").contains("anna@example.org"));
    TapPasswordLink();
    WaitFor("ChangePasswordDialog");
    ServiceLocator::UI->OnEscapePressed(); // closes the dialog without choosing a password
    Type("SignInAgainDialog/PasswordText", "the new one");
    Tap("SignInAgainDialog/submit");
    EXPECT_EQ(GameState::GameAccountId, anna);
    openNewLink();
    host.LoseAnswers("Identity/ChangePasswordWithToken", 1);
    ChoosePassword("the last one");
    EXPECT_FALSE(driver.IsShown("SessionPanicPopup")) << "the player's own change must not report another device";
    const std::string session = GameState::SessionId;
    Tap("AlertDialog/ButtonText");
    EXPECT_NE(GameState::SessionId, session) << "the password change ends the old session";
    EXPECT_EQ(GameState::GameAccountId, anna) << "the player stays signed in to the account";

    // If the player does not enter the new password, the tablet returns to its guest.
    engine.reset();
    platform::Devices::Use({tablet.Path()});
    StartUntil("SignInAgainDialog");
    Tap("SignInAgainDialog/leave");
    EXPECT_EQ(GameState::GameAccountId, guest);
    EXPECT_TRUE(AccountCreationFlow::IsGuest());
    engine.reset();
}

TEST_F(AccountsTest, WhoFollowsAStrangersPasswordLinkKeepsHisGame) {
    PlayFor(250);
    WrapErrors(Enqueue(game::CreateFinalizeAccountSetupCommand())); // the guest has completed the account setup
    const auto guest = GameState::GameAccountId;
    backend::ServiceClient stranger(host.Address());
    stranger.SignIn();
    stranger.Ask(
        "Identity/AttachCredentials",
        {{"appId", 47},
         {"credentials", {{"credentialType", 2}, {"credentialKey", "x@example.org"}, {"credentialValue", "secret"}}}});
    stranger.Ask("Identity/ResetPassword", {{"email", "x@example.org"}});
    OpenPasswordLink(); // a link that was sent to the stranger, who has passed it on
    ChoosePassword("the new one");
    Tap("AlertDialog/ButtonText");
    EXPECT_EQ(GameState::GameAccountId, guest);
    EXPECT_TRUE(AccountCreationFlow::IsGuest()) << "the guest's game is not attached to the other account";

    // Resets the limit of one password e-mail per minute.
    host.Do([](backend::Service& service) { service.GetContext().passwordMails.clear(); });
    const auto sent = ServiceLocator::UserAccountManager->SendEmailRecovery("X@example.org");
    RunUntilIdle();
    OpenPasswordLink(); // a link that the player has requested
    ChoosePassword("another one");
    Tap("AlertDialog/ButtonText");
    EXPECT_EQ(GameState::GameAccountId, stranger.id) << "the link signs the player in to the account";
}

TEST_F(AccountsTest, WhatIsPaidLaterIsHisWhoHasPaid) {
    for (const char* address : {"anna@example.org", "boris@example.org"}) {
        backend::ServiceClient account(host.Address());
        account.SignIn();
        account.Ask(
            "Identity/AttachCredentials",
            {{"appId", 47},
             {"credentials", {{"credentialType", 2}, {"credentialKey", address}, {"credentialValue", "secret"}}}});
    }
    const auto signInAs = [&](const char* address) {
        const auto signedIn = ServiceLocator::UserAccountManager->LoginToUserAccount(address, "secret");
        RunUntilIdle();
        ASSERT_TRUE(signedIn.Result().DidSwitchAccounts);
        Start();
    };
    signInAs("anna@example.org");
    BuyForLater();
    host.SetClockOffset(60); // gives the next game a different start time
    signInAs("boris@example.org");
    platform::Devices::Get().products.PayPendingPurchases();
    Start();
    EXPECT_EQ(Payments(), 0) << "a purchase is not delivered to another player on the same phone";
    EXPECT_FALSE(platform::Devices::Get().products.UnfinishedPurchases().empty())
        << "the purchase is kept for the account that paid";
    for (int start = 0; start < 2; ++start) {
        signInAs(start ? "boris@example.org" : "anna@example.org");
        EXPECT_EQ(Payments(), start ? 0 : 1);
        EXPECT_EQ(ServiceLocator::UI->IsDialogOpen<IAPCelebrationDialog>(), !start);
        TurnDownAll();
    }
    EXPECT_TRUE(ServiceLocator::UserAccountManager->HasGuest())
        << "the phone's guest is kept after other players signed in";

    const TempFolder played, phone;
    for (const TempFolder* taken : {&played, &phone}) {
        host.SetClockOffset(taken == &played ? 120 : 180);
        TakePhone(*taken);
        if (taken == &played) PlayFor(250);
        BuyForLater();
        signInAs("anna@example.org");
        platform::Devices::Get().products.PayPendingPurchases();
        Start();
        EXPECT_EQ(Payments(), taken == &played ? 2 : 3) << "the account gets purchases that its guest made";
        ASSERT_TRUE(ServiceLocator::UserAccountManager->SwitchToGuest());
        Start();
        EXPECT_EQ(Payments(), 1) << "the guest also gets the purchase";
    }

    BuyForLater();
    const TempFolder anew; // a new device that has only the store's pending purchases
    std::filesystem::copy_file(phone.Path() / "PendingPurchases.json", anew.Path() / "PendingPurchases.json");
    host.SetClockOffset(backend::day);
    TakePhone(anew);
    platform::Devices::Get().products.PayPendingPurchases();
    Start();
    EXPECT_EQ(Payments(), 1) << "the purchase is delivered after a reinstallation";
    engine.reset();
}

TEST_F(AccountsTest, WhatIsPaidLaterWaitsForHisPhoneThoughOthersHaveTheSameStoreAccount) {
    const TempFolder childs, payers, payersNext;
    TakePhone(childs);
    host.SetClockOffset(60);
    TakePhone(payers);
    BuyForLater();
    for (const TempFolder* other : {&childs, &payersNext})
        std::filesystem::copy_file(payers.Path() / "PendingPurchases.json", other->Path() / "PendingPurchases.json");
    const struct {
        const char* name;
        const TempFolder& phone;
        int daysLater, payments;
    } starts[] = {{"a phone of another player gets nothing", childs, 5, 0},
                  {"the payer's phone gets the purchase", payers, 6, 1},
                  {"a new phone of the payer gets the purchase", payersNext, 7, 1},
                  {"the purchase is delivered elsewhere if the payer never returns", childs, 70, 1}};
    for (const auto& start : starts) {
        SCOPED_TRACE(start.name);
        host.SetClockOffset(start.daysLater * backend::day);
        TakePhone(start.phone);
        platform::Devices::Get().products.PayPendingPurchases();
        Start();
        EXPECT_EQ(Payments(), start.payments);
        EXPECT_EQ(platform::Devices::Get().products.UnfinishedPurchases().empty(), start.payments > 0);
    }
    engine.reset();
}

TEST_F(AccountsTest, ConnectingPaysOnce) {
    const int reward = game::Tuning(*GameState::Player).fb_connect_coins_rewarded(), before = CoinsHeld();
    for (int i = 0; i < 2; ++i) WrapErrors(Enqueue(game::CreateClaimIncentivizedFacebookConnectReward()));
    RunUntilIdle();
    EXPECT_GT(reward, 0);
    EXPECT_EQ(CoinsHeld(), before + reward);
}

} // namespace client
