// The devices of the main player (Robin) in World: two phones and a tablet, and the accounts on them.
#include "game/world/World.h"

#include "app/Environment.h"
#include "app/Restart.h"
#include "app/util/GameFile.h"
#include "backend/ServiceClient.h"
#include "game/boot/TwoGamesDialog.h"
#include "game/Game.h"
#include "match/records/MatchRecords.h"
#include "platform/widgets/TextField.h"
#include "services/identity/UserAccountManager.h"
#include "social/account/AccountCommands.h"
#include "social/account/AccountCreationFlow.h"
#include "state/ISimulationManager.h"

namespace client {

namespace {

constexpr auto address = "robin@example.org";

platform::DetachedTask<void> SignInAs(std::string name, std::string password) {
    const std::shared_ptr accounts = ServiceLocator::UserAccountManager;
    const AccountResult result = co_await accounts->LoginToUserAccount(std::move(name), std::move(password));
    if (result.DidSwitchAccounts) co_await AccountCreationFlow::UploadSaveAndRestart();
}

} // namespace

// --- Saved games

std::vector<game::Player> World::SavesOnAllDevices() const {
    std::vector<game::Player> games;
    for (const auto& device : {phones[0].folder, phones[1].folder, tablet.folder.Path()})
        std::ranges::move(FindSavesOn(device), std::back_inserter(games));
    return games;
}

bool World::AnswerIdentityDialogs(Random& dice) {
    if (driver.IsShown("SignInAgainDialog")) {
        driver.Find("SignInAgainDialog/PasswordText")->Get<platform::TextField>()->SetText(Password());
        driver.Tap("SignInAgainDialog/submit");
        return true;
    }
    if (driver.IsShown("AccountDeletedDialog")) { // the account was deleted on the other phone
        driver.Tap("AccountDeletedDialog/ButtonText");
        return true;
    }
    if (!driver.IsShown("TwoGamesDialog")) return false;
    const auto& question = driver.Find("TwoGamesDialog")->Get<TwoGamesDialog>()->GetGames();
    const bool staysHere = dice.Next(2);
    const game::Player &chosen = staysHere ? question.here : question.elsewhere,
                       &rejected = staysHere ? question.elsewhere : question.here;
    actionLog.Choose(chosen, rejected);
    if (!staysHere || !IsSignedIn()) ledger.AddPossibleSave(chosen);
    driver.Tap(staysHere ? "TwoGamesDialog/here" : "TwoGamesDialog/elsewhere");
    return true;
}

void World::RecordPlayerAction() {
    // The player must first answer which save to continue.
    if (!IsGameRunning() || driver.IsShown("TwoGamesDialog")) return;
    TouchScreen();
    WrapErrors(EnqueueTogether({game::CreateSetFlagCommand(actionLog.Next(), 1), game::CreateLogTurnTakenCommand({})}));
}

// --- The tablet

void World::PlayOnTablet(Random& dice) {
    if (!IsGameRunning() || !IsSignedIn() || !IsOnline()) return;
    // The tablet must be online when the account is used there for the first time.
    const bool isNew = tablet.record.id() != account;
    WithoutNetworkFaults(
        [&] { tablet.Play({game::CreateSetFlagCommand(actionLog.Next(), 1)}, isNew || dice.Next(4) > 0); });
    actionLog.RecordActions(tablet.record);
    isPlayedElsewhere = true;
}

void World::PlayOnTabletDuringUpload(Random& dice) {
    if (!IsGameRunning() || !IsSignedIn()) return;
    RecordPlayerAction();
    tablet.PlayDuringUpload(host.GetServer(), dice, [&] { PlayOnTablet(dice); });
}

// --- The phones

void World::SuspendAndUpload() {
    engine->Pause();
    for (int i = 0; i < 1000 && ContinueUpload(platform::Seconds(.01)); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

void World::SwitchPhones() {
    if (!passwordCount || !IsGameRunning()) return;
    SuspendAndUpload();
    // The game may have begun to restart during the upload. In that case, keeps using this phone.
    if (!IsGameRunning()) return engine->Resume(std::chrono::minutes(1));
    phones[0].savedPlayer = GameState::Player->record;
    ledger.AddPossibleSave(ReadCloudSave(host, account));
    engine.reset();
    std::swap(phones[0], phones[1]);
    platform::Devices::Use({phones[0].folder});
    sales.BeginRecording();
    ledger.AddPossibleSave(phones[0].savedPlayer);
    if (lastCheckedRecord.id() != phones[0].savedPlayer.id()) ledger.Forget();
    lastCheckedRecord = phones[0].savedPlayer;
    Open();
    // Completes the account setup as a guest.
    if (!IsSignedIn()) WrapErrors(Enqueue(game::CreateFinalizeAccountSetupCommand()));
}

void World::AttachEmailOrSignIn() {
    const std::shared_ptr accounts = ServiceLocator::UserAccountManager;
    if (!ReturnHome() || !accounts) return;
    const bool isGuest = accounts->ActiveAccount() && !accounts->ActiveAccount()->HasActiveNonDeviceCredential();
    if (!isGuest) return;
    if (!passwordCount) {
        ++passwordCount;
        WithoutNetworkFaults(
            [&] { passwordCount = AwaitResult(*engine, accounts->AttachEmail(address, Password())).Successful; });
        return;
    }
    WrapErrors(SignInAs(address, Password()));
}

void World::ChangePassword() {
    const std::shared_ptr accounts = ServiceLocator::UserAccountManager;
    if (!passwordCount || !IsSignedIn() || !ReturnHome() || !accounts) return;
    WithoutNetworkFaults([&] { AwaitResult(*engine, accounts->SendEmailRecovery(address)); });
    const std::string mails = ReadAllText(host.Outbox()).value_or("");
    const std::size_t mail = mails.rfind("token=");
    if (mail == std::string::npos) return;
    const auto readParameter = [&](const char* name) {
        const std::size_t begin = mails.find(name, mail) + std::strlen(name);
        return mails.substr(begin, mails.find_first_of("&\"", begin) - begin);
    };
    ++passwordCount;
    WithoutNetworkFaults([&] {
        const AccountResult changed = AwaitResult(
            *engine, accounts->ChangePasswordWithToken(readParameter("token="), readParameter("hash="), Password()));
        changed.Successful ? RestartGame() : void(--passwordCount);
    });
}

void World::DeleteAccount() {
    const std::shared_ptr accounts = ServiceLocator::UserAccountManager;
    if (!IsSignedIn() || !ReturnHome() || !accounts || accounts->HasGuest()) return;
    bool isDeleted = false;
    WithoutNetworkFaults([&] {
        isDeleted = AwaitResult(*engine, accounts->DeleteUserAccount(passwordCount ? Password() : "")).Successful;
        if (!isDeleted) return;
        sales.IgnorePastPurchases(); // purchases from now on belong to the next account
        RestartGame();
        TryRunUntilIdle();
        driver.Tap("AccountDeletedDialog/ButtonText");
        TryRunUntilIdle(platform::Seconds(60));
    });
    if (!isDeleted) return;
    for (const auto& one : friends)
        for (const auto& [id, stakesMatch] : one->StakesMatches()) oldStakesMatches.insert(id);
    isPlayedElsewhere = false;
    phones[1].savedPlayer = {};
    backup.reset(); // do not restore this backup any more, because it still contains the deleted account
    BeginGame();
}

void World::ReturnToGuest() {
    const std::shared_ptr accounts = ServiceLocator::UserAccountManager;
    if (ReturnHome() && accounts && accounts->SwitchToGuest()) WrapErrors(AccountCreationFlow::UploadSaveAndRestart());
}

void World::OfferOtherSaves() {
    if (ReturnHome()) WrapErrors(OfferOtherGames());
}

void World::BeginAsVisitor(Random& dice) {
    constexpr auto name = "anna@example.org", password = "another secret";
    if (!visitor) {
        backend::ServiceClient anna(host.Address());
        anna.SignIn();
        anna.Ask("Identity/AttachCredentials",
                 {{"credentials", {{"credentialType", 2}, {"credentialKey", name}, {"credentialValue", password}}}});
        visitor = anna.id;
    }
    WrapErrors(SignInAs(name, password));
    TryRunUntilIdle();
    if (driver.IsShown("TwoGamesDialog"))
        // In one of four cases, the visitor chooses the wrong save.
        driver.Tap(dice.Next(4) ? "TwoGamesDialog/elsewhere" : "TwoGamesDialog/here");
}

void World::GetPhoneBack(bool wasGuest) {
    for (int tries = 0; tries < 9 && GameState::GameAccountId == visitor; ++tries) {
        // If the game asks whether to leave a match, confirms.
        if (driver.IsShown("ConfirmDialog/GreenButton")) driver.Tap("ConfirmDialog/GreenButton");
        if (!ReturnHome()) continue;
        if (wasGuest)
            ReturnToGuest();
        else
            WrapErrors(SignInAs(address, Password()));
        TryRunUntilIdle(platform::Seconds(60));
    }
    Expect(GameState::GameAccountId != visitor, "the visitor is still signed in on Robin's phone");
}

void World::LendPhone(Random& dice) {
    const std::shared_ptr accounts = ServiceLocator::UserAccountManager;
    if (!ReturnHome() || !accounts || !accounts->ActiveAccount()) return;
    const bool wasGuest = !accounts->ActiveAccount()->HasActiveNonDeviceCredential();
    WithoutNetworkFaults([&] {
        BeginAsVisitor(dice);
        if (dice.Next(2)) {
            for (int frames = dice.Next(60); frames > 0; --frames) engine->Step();
            KillAndRestart();
        }
        TryRunUntilIdle(platform::Seconds(60));
        if (GameState::GameAccountId == visitor && ReturnHome()) {
            sales.RecordShownContents();
            const auto products = Sales::Products();
            WrapErrors(PurchaseProduct(PickRandom(products, dice), "trial"));
            TryRunUntilIdle();
        }
        GetPhoneBack(wasGuest);
    });
    ledger.Forget();
}

} // namespace client
