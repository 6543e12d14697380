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
    void OpenAccountSetup(bool isInProgressAccount) {
        WrapErrors(AccountCreationFlow::ShowAccountCreationFlow(isInProgressAccount));
        RunUntilIdle();
    }
    void EnterText(const std::string& field, const std::string& text) {
        driver.Find(field)->Get<platform::TextField>()->SetText(text);
    }
    std::string SubmitAddress(const std::string& address) {
        EnterText("EmailText", address);
        Tap("submit");
        return Read("ErrorText");
    }
    void TypeAndPressEnter(const std::string& text) {
        driver.Type(text);
        platform::Input::Get().PressKey(platform::Key::Enter);
        RunUntilIdle();
    }
    bool IsAtHome() const { return driver.IsShown("PlayButton"); }
    /// Records a turn as played, sets the player's coins to `coins`, and saves the player.
    static void RecordTurnAndSetCoins(int coins) {
        WrapErrors(Enqueue(game::CreateLogTurnTakenCommand({})));
        GiveCoins(coins - CoinsHeld());
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
    }

    /// Restarts the game on another phone, whose files are in the folder `phone`.
    void RestartOnPhone(const TempFolder& phone) {
        engine.reset();
        platform::Devices::Use({phone.Path()});
        Start();
    }
    static int GemPackId() {
        return GameState::Player->Templates()
            .GetEntityTemplateByNameThisIsExpensive("e_iap_gem_bundle_01")
            ->entity_template_id();
    }
    /// Buys a product. The payment stays pending.
    void StartPendingPurchase() {
        platform::Devices::Get().bridge.Script(
            "ProductStore.Buy", {.error = platform::DeviceError{platform::ProductStore::pending}, .times = 1});
        WrapErrors(PurchaseProduct(GemPackId(), "test"));
        RunUntilIdle();
    }
    static int CountDeliveredPurchases() { return game::GetIAPPackagePurchasedCount(*GameState::Player, GemPackId()); }
    void CreateAccount() {
        OpenAccountSetup(true);
        Tap("email");
        EnterText("PasswordText", "secret "); // keyboards add a space after a word
        EXPECT_EQ(SubmitAddress("anna@example.org"), "");
    }
    /// Creates an account with some progress, and uploads its save. Returns its id.
    std::int64_t CreateAccountWithProgress() {
        RecordTurnAndSetCoins(700);
        CreateAccount();
        MainGame::Instance->Restart();
        RunUntilIdle();
        return GameState::GameAccountId;
    }
    void SignIn(const std::string& password = "secret") {
        OpenAccountSetup(true);
        if (driver.IsShown("login")) Tap("login");
        EnterText("PasswordText", password);
        SubmitAddress("anna@example.org");
    }
    void OpenSetting(const char* rowName, bool isAtTop = false) {
        Tap("SettingsButton");
        ServiceLocator::UI->FindDialog<BaseDialog>()->node->GetBelow<platform::ScrollView>()->SetNormalizedPosition(
            {0, isAtTop ? 1.f : 0.f});
        RunUntilIdle();
        Tap(rowName);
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
        EnterText("ChangePasswordDialog/PasswordText", password + " ");
        EnterText("ChangePasswordDialog/PasswordTextConfirm", password);
        Tap("ChangePasswordDialog/submit");
    }
    /// Starts the game and waits until this dialog is shown. The game continues to load behind the dialog.
    void StartAndWaitForDialog(const char* dialog) {
        engine = std::make_unique<platform::Engine>();
        StartGame(*engine);
        WaitForDialog(dialog);
    }
    void WaitForDialog(const char* dialog) {
        for (int i = 0; i < 3000 && !driver.IsShown(dialog); ++i) engine->Step();
        EXPECT_TRUE(driver.IsShown(dialog)) << dialog;
    }
};

TEST_F(AccountsTest, GuestChoosesANameOnce) {
    EXPECT_TRUE(AccountCreationFlow::IsSetupDue());
    OpenAccountSetup(false);
    driver.Back();
    RunUntilIdle();
    Tap("LoginButton");
    EXPECT_TRUE(driver.IsShown("PasswordText")) << "a phone without an account shows the sign-in form";
    PressBack();
    const std::string generatedName = driver.Find("InputText")->Get<platform::TextField>()->GetText();
    driver.Tap("InputText");
    driver.Tap("AvatarOptions/CanonicalItem[0]");
    EXPECT_EQ(driver.Find("InputText")->Get<platform::TextField>()->GetText(), generatedName)
        << "choosing a picture does not change the name";
    driver.Tap("InputText");
    TypeAndPressEnter("Al");
    EXPECT_EQ(Read("ErrorText"), "This name is too short.");
    EnterText("InputText", " Albert ");
    Tap("save");
    EXPECT_EQ(ServiceLocator::Social->Me().ScreenNameWithoutSuffix(), "Albert");
    EXPECT_FALSE(AccountCreationFlow::IsSetupDue());
    EXPECT_TRUE(AccountCreationFlow::IsGuest());
}

TEST_F(AccountsTest, EmailAccountKeepsTheSaveAndCanBeRecovered) {
    TapCard("UI/Carousel/AccountCtaCarouselItem", "keep");
    Tap("email");
    EXPECT_EQ(SubmitAddress("  "), "Please enter your e-mail address.");
    EXPECT_EQ(SubmitAddress("anna@"), "This doesn't look like an e-mail address.");
    EnterText("PasswordText", "x");
    EXPECT_EQ(SubmitAddress("anna@example.org"), "This password is too short.");
    EnterText("PasswordText", "secret");
    host.LoseAnswers("Identity/AttachCredentials", 4);
    EXPECT_NE(SubmitAddress("anna@example.org"), "");
    EXPECT_EQ(SubmitAddress(" anna@example.org "), "") << "retrying with the player's own address succeeds";
    EXPECT_TRUE(IsAtHome()) << "an existing player is not asked for a name";
    EXPECT_FALSE(AccountCreationFlow::IsGuest());
    DescribePlayerForAnalytics([](StatsUserProp, const json::value& sentProperty) {
        EXPECT_FALSE(json::serialize(sentProperty).contains("anna")) << "analytics must not contain the email address";
    });
    const auto me = GameState::GameAccountId;

    TempFolder other;
    RestartOnPhone(other);
    OpenAccountSetup(true);
    Tap("email");
    EnterText("PasswordText", "secret");
    EXPECT_EQ(SubmitAddress("anna@example.org"), "This e-mail address already has an account.");
    PressBack();
    Tap("login");
    Tap("EmailText");
    TypeAndPressEnter("berta@example.org");
    TypeAndPressEnter("guess");
    EXPECT_EQ(Read("ErrorText"), "We don't know this e-mail address.");
    Tap("forgot");
    host.Fail("Identity/ResetPassword", 4);
    EXPECT_EQ(SubmitAddress("anna@example.org"), "We can't reach the service. Are you online?");
    EXPECT_EQ(SubmitAddress("anna@example.org"), "");
    EXPECT_TRUE(driver.IsShown("EmailSentDialog"));
    EXPECT_NE(GameState::GameAccountId, me);

    // The link in the e-mail lets the player choose a new password. The game then signs in to the account.
    OpenPasswordLink();
    ChoosePassword("a new secret");
    Tap("AlertDialog/ButtonText");
    EXPECT_EQ(GameState::GameAccountId, me);
    engine.reset();
}

TEST_F(AccountsTest, SigningInKeepsBothTheGuestAndTheAccountSave) {
    const auto me = CreateAccountWithProgress();

    const int product = GameState::Player->Templates()
                            .GetEntityTemplateByNameThisIsExpensive("e_iap_gem_bundle_01")
                            ->entity_template_id();
    std::list<TempFolder> phones;
    for (const bool keepsGuestGame : {true, false}) {
        SCOPED_TRACE(keepsGuestGame);
        RestartOnPhone(phones.emplace_back());
        WrapErrors(Enqueue(game::CreateFinalizeAccountSetupCommand()));
        RecordTurnAndSetCoins(250);
        WrapErrors(PurchaseProduct(product, "test"));
        WrapErrors(ServiceLocator::Social->UpdateFollowingStatus(true, ServiceLocator::Social->Bots().at(phones.size()),
                                                                 false));
        RunUntilIdle();
        OpenAccountSetup(true);
        Tap("login");
        EnterText("PasswordText", "guess");
        EXPECT_NE(SubmitAddress("anna@example.org"), "");
        EXPECT_FALSE(driver.IsShown("TwoGamesDialog")) << "no choice of games before the password is correct";
        EnterText("PasswordText", "secret");
        Tap("submit");
        ASSERT_TRUE(driver.IsShown("TwoGamesDialog"));
        EXPECT_NE(GameState::GameAccountId, me);
        Tap(keepsGuestGame ? "TwoGamesDialog/here" : "TwoGamesDialog/elsewhere");
        EXPECT_EQ(GameState::GameAccountId, me);
        EXPECT_EQ(CoinsHeld(), keepsGuestGame ? 250 : 700);
        EXPECT_EQ(ServiceLocator::Social->Me().FollowingPlayerIds.size(), 1u)
            << "the account takes over friends only from a guest's game that was kept";
        const int purchaseCount = int(phones.size());
        EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, product), purchaseCount)
            << "purchases of the guest are kept";
        CloseOpenDialogs(); // closes the announcement of missions
        OpenSetting("settings_other_game");
        ServiceLocator::UI->CloseAllDialogs();
        RunUntilIdle();
        EXPECT_EQ(CoinsHeld(), keepsGuestGame ? 250 : 700) << "closing the dialog changes nothing";
        OpenSetting("settings_other_game");
        GiveCoins(1);
        Tap("TwoGamesDialog/elsewhere");
        EXPECT_EQ(CoinsHeld(), keepsGuestGame ? 700 : 250);
        EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, product), purchaseCount);
        CloseOpenDialogs();
        OpenSetting("settings_other_game");
        EXPECT_EQ(Read("sides[1]/coins"), keepsGuestGame ? "251" : "701")
            << "the other game includes its latest changes";
    }
    RestartOnPhone(phones.emplace_back());
    WrapErrors(Enqueue(game::CreateSetCounterCommand(game::Counter_MatchesStarted, 2)));
    RecordTurnAndSetCoins(5);
    SignIn();
    EXPECT_EQ(GameState::GameAccountId, me) << "a guest in the second match is not asked which game to keep";
    EXPECT_GE(CoinsHeld(), 250) << "the account's game continues";
    engine.reset();
}

TEST_F(AccountsTest, CrashDuringSignInKeepsBothSaves) {
    const auto anna = CreateAccountWithProgress();
    const TempFolder phone;
    RestartOnPhone(phone);
    WrapErrors(Enqueue(game::CreateFinalizeAccountSetupCommand()));
    RecordTurnAndSetCoins(250);
    for (int framesBeforeKill = 0; GameState::GameAccountId != anna && !HasFailure(); ++framesBeforeKill) {
        SCOPED_TRACE(framesBeforeKill);
        CloseOpenDialogs();
        EXPECT_EQ(CoinsHeld(), 250);
        SignIn();
        const auto* question = ServiceLocator::UI->FindDialog<TwoGamesDialog>();
        ASSERT_TRUE(question);
        EXPECT_EQ(question->GetGames().elsewhere.wallet().at(game::KnownETs::Coins), 700);
        driver.Tap("TwoGamesDialog/here");
        for (int i = 0; i < framesBeforeKill; ++i) engine->Step();
        KillGame(engine, phone.Path());
        Start();
    }
    std::set<int> savedCoins;
    for (const game::Player& game : FindSavesOn(phone.Path()))
        savedCoins.insert(game.wallet().at(game::KnownETs::Coins));
    EXPECT_TRUE(savedCoins.contains(700) && savedCoins.contains(250));
    engine.reset();
}

TEST_F(AccountsTest, FailedSignInKeepsTheGuestAndTheSave) {
    const auto anna = CreateAccountWithProgress();
    const TempFolder phone;
    RestartOnPhone(phone);
    const auto guest = GameState::GameAccountId;
    RecordTurnAndSetCoins(250);
    host.Fail("Storage/StorageSession", 100);
    SignIn();
    EXPECT_NE(Read("ErrorText"), "") << "an error is shown while the account's save cannot be loaded";
    EXPECT_EQ(GameState::GameAccountId, guest);
    host.Fail("Storage/StorageSession", 0);
    CloseOpenDialogs();
    // A folder with the name of the save's temporary file makes saving fail.
    const auto blockingFolder = SaveFolder() / fmt::format("{}.bytes.new", anna);
    std::filesystem::create_directory(blockingFolder);
    SignIn();
    EXPECT_NE(Read("ErrorText"), "");
    Start();
    EXPECT_EQ(GameState::GameAccountId, guest);
    EXPECT_EQ(CoinsHeld(), 250);
    std::filesystem::remove(blockingFolder);
    CloseOpenDialogs();
    for (int failingRequest = 0; GameState::GameAccountId == guest && failingRequest < 20; ++failingRequest) {
        host.FailAfter(failingRequest, 503);
        SignIn();
        host.Recover();
        CloseOpenDialogs();
    }
    EXPECT_EQ(GameState::GameAccountId, anna);
    EXPECT_EQ(CoinsHeld(), 700) << "the account's game continues after any lost response";
    engine.reset();
}

TEST_F(AccountsTest, GuestSaveReturnsAfterSignOutOrAccountDeletion) {
    CreateAccount();
    const auto anna = GameState::GameAccountId;
    const TempFolder phone;
    RestartOnPhone(phone);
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
                EnterText("DeleteAccountDialog/InputText", typed);
                RunUntilIdle();
                EXPECT_FALSE(driver.Find("deleteAccountButton")->Get<platform::Button>()->interactable) << typed;
            }
            EnterText("DeleteAccountDialog/InputText", "delete");
            EnterText("DeleteAccountDialog/PasswordText", "guess");
            Tap("DeleteAccountDialog/deleteAccountButton");
            EXPECT_EQ(Read("DeleteAccountDialog/ErrorText"), "This isn't your password.");
            EnterText("DeleteAccountDialog/PasswordText", "secret");
            host.Fail("Identity/DeleteAccount", 1, 200, R"({"Successful":false,"ErrorCode":1000})");
            Tap("DeleteAccountDialog/deleteAccountButton");
            EXPECT_EQ(Read("DeleteAccountDialog/ErrorText"), Loc::alize("delete_account_refused"));
            host.Fail("Identity/DeleteAccount", 9);
            Tap("DeleteAccountDialog/deleteAccountButton");
            Tap("AlertDialog/ButtonText"); // closes the message that the account still exists
            host.Fail("Identity/DeleteAccount", 0);
            driver.Tap("DeleteAccountDialog/deleteAccountButton");
            WaitForDialog("AccountDeletedDialog");
            EXPECT_TRUE(platform::Devices::Get().messages.Scheduled().empty())
                << "a deleted account has no scheduled notifications";
            Tap("AccountDeletedDialog/ButtonText");
        }
        EXPECT_EQ(GameState::GameAccountId, owner);
        EXPECT_EQ(CoinsHeld(), 333);
    }
    engine.reset();
}

TEST_F(AccountsTest, NewPasswordSignsOutOtherDevices) {
    CreateAccount();
    const auto anna = GameState::GameAccountId;
    const TempFolder tablet, friendsPhone;
    RestartOnPhone(tablet);
    const auto guest = GameState::GameAccountId;
    SignIn();
    EXPECT_EQ(GameState::GameAccountId, anna);

    // On a friend's phone, Boris is signed in. The link from Anna's password e-mail changes the password of Anna's
    // account, but does not switch to this account.
    RestartOnPhone(friendsPhone);
    OpenAccountSetup(true);
    Tap("email");
    EnterText("PasswordText", "another");
    EXPECT_EQ(SubmitAddress("boris@example.org"), "");
    const auto boris = GameState::GameAccountId;
    const auto openNewLink = [this] {
        // Resets the limit of one password e-mail per minute.
        host.Do([](backend::Service& service) { service.GetContext().passwordMails.clear(); });
        const auto sent = ServiceLocator::UserAccountManager->SendEmailRecovery("anna@example.org");
        RunUntilIdle();
        OpenPasswordLink();
    };
    openNewLink();
    EnterText("ChangePasswordDialog/PasswordText", "the newone");
    EnterText("ChangePasswordDialog/PasswordTextConfirm", "the new one");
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
    StartAndWaitForDialog("SignInAgainDialog");
    EnterText("SignInAgainDialog/PasswordText", "secret");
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
    WaitForDialog("ChangePasswordDialog");
    ServiceLocator::UI->OnEscapePressed(); // closes the dialog without choosing a password
    EnterText("SignInAgainDialog/PasswordText", "the new one");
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

    // The password was changed on another device, so the tablet asks for the new password. Instead of entering it, the
    // player can return to the guest who played on the tablet before.
    engine.reset();
    platform::Devices::Use({tablet.Path()});
    StartAndWaitForDialog("SignInAgainDialog");
    Tap("SignInAgainDialog/leave");
    EXPECT_EQ(GameState::GameAccountId, guest);
    EXPECT_TRUE(AccountCreationFlow::IsGuest());
    engine.reset();
}

TEST_F(AccountsTest, PasswordLinkOfAnotherAccountKeepsTheGuest) {
    RecordTurnAndSetCoins(250);
    WrapErrors(Enqueue(game::CreateFinalizeAccountSetupCommand())); // the guest has completed the account setup
    const auto guest = GameState::GameAccountId;
    backend::ServiceClient stranger(host.Address());
    stranger.SignIn();
    stranger.Ask(
        "Identity/AttachCredentials",
        {{"appId", 47},
         {"credentials", {{"credentialType", 2}, {"credentialKey", "x@example.org"}, {"credentialValue", "secret"}}}});
    stranger.Ask("Identity/ResetPassword", {{"email", "x@example.org"}});
    // The player has not requested this link. It was sent to the stranger, who has passed it on.
    OpenPasswordLink();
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

TEST_F(AccountsTest, PendingPurchaseBelongsToTheAccountThatBoughtIt) {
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
    StartPendingPurchase();
    // Advances the clock, so that the next player's save gets another install date. A purchase belongs to the save with
    // the same install date.
    host.SetClockOffset(60);
    signInAs("boris@example.org");
    platform::Devices::Get().products.PayPendingPurchases();
    Start();
    EXPECT_EQ(CountDeliveredPurchases(), 0) << "a purchase is not delivered to another player on the same phone";
    EXPECT_FALSE(platform::Devices::Get().products.UnfinishedPurchases().empty())
        << "the purchase is kept for the account that paid";
    for (int start = 0; start < 2; ++start) {
        signInAs(start ? "boris@example.org" : "anna@example.org");
        EXPECT_EQ(CountDeliveredPurchases(), start ? 0 : 1);
        EXPECT_EQ(ServiceLocator::UI->IsDialogOpen<IAPCelebrationDialog>(), !start);
        CloseOpenDialogs();
    }
    EXPECT_TRUE(ServiceLocator::UserAccountManager->HasGuest())
        << "the phone's guest is kept after other players signed in";

    const TempFolder phoneWithProgress, phoneWithoutProgress;
    for (const TempFolder* currentPhone : {&phoneWithProgress, &phoneWithoutProgress}) {
        host.SetClockOffset(currentPhone == &phoneWithProgress ? 120 : 180);
        RestartOnPhone(*currentPhone);
        if (currentPhone == &phoneWithProgress) RecordTurnAndSetCoins(250);
        StartPendingPurchase();
        signInAs("anna@example.org");
        platform::Devices::Get().products.PayPendingPurchases();
        Start();
        EXPECT_EQ(CountDeliveredPurchases(), currentPhone == &phoneWithProgress ? 2 : 3)
            << "the account gets purchases that its guest made";
        ASSERT_TRUE(ServiceLocator::UserAccountManager->SwitchToGuest());
        Start();
        EXPECT_EQ(CountDeliveredPurchases(), 1) << "the guest also gets the purchase";
    }

    StartPendingPurchase();
    const TempFolder reinstalledPhone; // a new device that has only the store's pending purchases
    std::filesystem::copy_file(phoneWithoutProgress.Path() / "PendingPurchases.json",
                               reinstalledPhone.Path() / "PendingPurchases.json");
    host.SetClockOffset(backend::day);
    RestartOnPhone(reinstalledPhone);
    platform::Devices::Get().products.PayPendingPurchases();
    Start();
    EXPECT_EQ(CountDeliveredPurchases(), 1) << "the purchase is delivered after a reinstallation";
    engine.reset();
}

TEST_F(AccountsTest, PendingPurchaseIsDeliveredToTheBuyersPhone) {
    const TempFolder childsPhone, payersPhone, payersNewPhone;
    RestartOnPhone(childsPhone);
    host.SetClockOffset(60);
    RestartOnPhone(payersPhone);
    StartPendingPurchase();
    for (const TempFolder* other : {&childsPhone, &payersNewPhone})
        std::filesystem::copy_file(payersPhone.Path() / "PendingPurchases.json",
                                   other->Path() / "PendingPurchases.json");
    const struct {
        const char* name;
        const TempFolder& phone;
        int daysLater, deliveries;
    } starts[] = {{"a phone of another player gets nothing", childsPhone, 5, 0},
                  {"the payer's phone gets the purchase", payersPhone, 6, 1},
                  {"a new phone of the payer gets the purchase", payersNewPhone, 7, 1},
                  {"the purchase is delivered elsewhere if the payer never returns", childsPhone, 70, 1}};
    for (const auto& start : starts) {
        SCOPED_TRACE(start.name);
        host.SetClockOffset(start.daysLater * backend::day);
        RestartOnPhone(start.phone);
        platform::Devices::Get().products.PayPendingPurchases();
        Start();
        EXPECT_EQ(CountDeliveredPurchases(), start.deliveries);
        EXPECT_EQ(platform::Devices::Get().products.UnfinishedPurchases().empty(), start.deliveries > 0);
    }
    engine.reset();
}

TEST_F(AccountsTest, ConnectRewardIsGivenOnce) {
    const int reward = game::Tuning(*GameState::Player).fb_connect_coins_rewarded(), before = CoinsHeld();
    for (int i = 0; i < 2; ++i) WrapErrors(Enqueue(game::CreateClaimIncentivizedFacebookConnectReward()));
    RunUntilIdle();
    EXPECT_GT(reward, 0);
    EXPECT_EQ(CoinsHeld(), before + reward);
}

} // namespace client
