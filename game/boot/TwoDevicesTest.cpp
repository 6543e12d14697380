// Tests a player with two devices. "Here" is this device, on which the game is open. "There" is the player's phone, on
// which the player has played in the meantime.
#include "game/boot/OtherDevice.h"
#include "game/boot/PlayerActionLog.h"

#include "app/util/Culture.h"
#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "backend/ServiceClient.h"
#include "content/KnownETs.h"
#include "economy/promo_codes/PromotionCodes.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "game/GameTest.h"
#include "game/MainGame.h"
#include "match/records/MatchRecords.h"
#include "platform/input/Input.h"
#include "services/storage/StorageManager.h"
#include "services/TestService.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

namespace {

using platform::Devices;

class TwoDevices : protected TestService, public GameTest {
protected:
    TwoDevices() : TestService(WithPromoCode()) {
        Start();
        UnlockByTurns(100);
        Solve("before");
        Restart();
    }
    static backend::Settings WithPromoCode() {
        backend::Settings settings = SettingsOfGame();
        settings.promoCodes = {{"HELLO", "e_resource_coin,5"}};
        return settings;
    }
    void SetSessionCheckReachable(bool isReachable) { host.Fail("Storage/StorageSession", isReachable ? 0 : 1000); }
    /// Restarts the game. If `staysHere` has a value, the game must ask which save to continue, and this value is the
    /// answer: true for the save of this device. Otherwise the game must not ask.
    void Restart(std::optional<bool> staysHere = {}) {
        const std::string gems = FormatNumber(Gems());
        MainGame::Instance->Restart();
        engine->RunUntilIdle(platform::Seconds(10));
        ASSERT_EQ(driver.IsShown("TwoGamesDialog"), staysHere.has_value());
        if (staysHere) EXPECT_EQ(Read("TwoGamesDialog/gems[0]"), gems) << "the save of this device is listed first";
        if (staysHere) Tap(*staysHere ? "TwoGamesDialog/here" : "TwoGamesDialog/elsewhere");
        CloseOpenDialogs();
    }
    void Touch() {
        platform::Input::Get().Press(0, {1, 1});
        platform::Input::Get().Release(0);
        RunUntilIdle();
    }
    /// Simulates that the player solves a puzzle: sets a flag with the name of the puzzle.
    void Solve(const std::string& puzzle) {
        Touch();
        WrapErrors(EnqueueTogether({game::CreateSetFlagCommand(puzzle, 1), OtherDevice::CreatePlayerAction()}));
        RunUntilIdle();
    }
    static bool HasSolved(const std::string& puzzle) { return game::CheckFlag(*GameState::Player, puzzle); }
    static int Product(const char* name) {
        return GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    }
    PurchaseResult Buy(const char* name) {
        const auto purchase = PurchaseProduct(Product(name), "test");
        RunUntilIdle();
        return purchase.Result();
    }
    static int Gems() { return game::GetGems(*GameState::Player, GameTime::Now()); }

    OtherDevice phone;
};

class TwoDevicesTest : public TwoDevices {};

} // namespace

TEST_F(TwoDevicesTest, AnInactiveDeviceSellsNothingAndUsesUpNoCodes) {
    const int gemsBefore = Gems(), coins = CoinsHeld();
    for (const bool isCode : {false, true}) {
        phone.Play({game::CreateSetFlagCommand("on the phone", 1)});
        if (isCode) {
            const auto promotion = ApplyPromotionCode("HELLO");
            RunUntilIdle();
            EXPECT_FALSE(promotion.Result().Successful);
        } else {
            EXPECT_FALSE(Buy("e_iap_gem_bundle_01"));
            EXPECT_TRUE(Devices::Get().products.UnfinishedPurchases().empty());
        }
        EXPECT_TRUE(driver.IsShown("SessionPanicPopup")) << "a popup shows the reason";
        Restart();
        EXPECT_TRUE(HasSolved("on the phone"));
        EXPECT_EQ(Gems(), gemsBefore);
    }
    const auto promotion = ApplyPromotionCode("HELLO");
    RunUntilIdle();
    EXPECT_TRUE(promotion.Result().Successful) << "the rejected attempt has not used up the code";
    EXPECT_EQ(CoinsHeld(), coins + 5);

    const auto& storage = ServiceLocator::StorageManager;
    const auto address = storage->GetSignedUrl({SignedUrlAction::Post, "GameSave", "test"});
    RunUntilIdle();
    phone.Play({game::CreateSetFlagCommand("on the phone", 1)});
    const auto sent = storage->Write(address.Result().value(), "an older game");
    RunUntilIdle();
    EXPECT_EQ(sent.Result().StatusCode, StorageManager::NotTheCurrentSession)
        << "a save that was already on its way is rejected";
}

TEST_F(TwoDevicesTest, AccountChangesElsewhereEndTheSessionAndPreventPurchases) {
    const auto changePassword = [&] {
        host.Do([](backend::Service& service) {
            service.GetContext().data.Run("UPDATE account SET generation = generation + 1");
        });
    };
    const auto deleteAccount = [&] {
        backend::ServiceClient elsewhere(host.Address());
        elsewhere.SignIn("Identity/Login", ServiceLocator::UserAccountManager->ActiveAccount()->DeviceKey());
        elsewhere.Ask("Identity/DeleteAccount");
    };
    changePassword();
    EXPECT_FALSE(Buy("e_iap_gem_bundle_01"));
    EXPECT_EQ(Read("SessionPanicPopup/HeaderText"), Loc::alize("signed_out_title"));
    Restart();
    EXPECT_TRUE(HasSolved("before"));
    MainGame::Instance->OnTokenRejected("the one before"); // simulates a late answer that rejects the previous token
    EXPECT_TRUE(Buy("e_iap_gem_bundle_01"));

    deleteAccount();
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("SessionPanicPopup")) << "the game ends when the account is deleted";
}

TEST_F(TwoDevicesTest, OfflinePurchasesAreKeptInWhicheverSaveContinues) {
    for (const bool staysHere : {false, true}) {
        SCOPED_TRACE(staysHere);
        const int gemsBefore = Gems();
        phone.Play({game::CreateSetFlagCommand("on the phone", 1 + staysHere)});
        SetSessionCheckReachable(false);
        Touch();
        EXPECT_TRUE(Buy("e_iap_gem_bundle_01")) << "purchases work while the service is unreachable";
        EXPECT_TRUE(Buy("e_iap_travel_stamps_01"));
        if (!staysHere) {
            const auto promotion = ApplyPromotionCode("HELLO");
            RunUntilIdle();
            EXPECT_TRUE(promotion.Result().Successful);
        }
        SetSessionCheckReachable(true);
        const auto walletBefore = GameState::Player->record.wallet();
        const int centsSpent = game::GetTotalLifetimeSpendCents(*GameState::Player);
        EXPECT_GT(Gems(), gemsBefore);

        Restart(staysHere);
        for (int start = 0; start < 2; ++start) {
            EXPECT_EQ(game::GetFlag(*GameState::Player, "on the phone", 0), 1);
            for (const auto& [etid, amount] : walletBefore)
                EXPECT_EQ(GameState::Player->record.wallet().at(etid), amount) << ET::GetName(etid);
            EXPECT_EQ(game::GetTotalLifetimeSpendCents(*GameState::Player), centsSpent);
            Restart();
        }
        phone.Open();
        EXPECT_EQ(phone.record.wallet().at(game::KnownETs::ResourceGems),
                  walletBefore.at(game::KnownETs::ResourceGems));
    }
}

TEST_F(TwoDevicesTest, TheFirstPurchaseBonusIsKeptInTheOtherSave) {
    const int pack = Product("e_iap_gem_bundle_01");
    phone.Play({game::CreateApplyTrustedPurchaseCommand(pack, "on the phone"),
                game::CreateSetCounterCommand("first_pack_bonus", 1)});
    const int gemsOnPhone = phone.record.wallet().at(game::KnownETs::ResourceGems), gemsBefore = Gems();
    SetSessionCheckReachable(false);
    Touch();
    EXPECT_TRUE(Buy("e_iap_gem_bundle_01"));
    const int gemsBought = Gems() - gemsBefore;
    EXPECT_EQ(gemsBought, 2 * (gemsOnPhone - gemsBefore))
        << "the first purchase on this device includes the promised bonus";
    SetSessionCheckReachable(true);
    Restart(false);
    EXPECT_EQ(Gems(), gemsOnPhone + gemsBought);
}

TEST_F(TwoDevicesTest, ActionsInBothSavesLeadToAChoice) {
    for (const bool staysHere : {true, false}) {
        SCOPED_TRACE(staysHere);
        const std::string here = fmt::format("here {}", staysHere), there = fmt::format("there {}", staysHere);
        phone.Play({game::CreateSetFlagCommand(there, 1)});
        SetSessionCheckReachable(false);
        Solve(here);
        SetSessionCheckReachable(true);
        Restart(staysHere);
        EXPECT_EQ(HasSolved(here), staysHere);
        EXPECT_EQ(HasSolved(there), !staysHere);
        Restart(); // the game does not ask again which save to continue
        phone.Open();
        EXPECT_EQ(phone.record.flags().contains(here), staysHere);
    }
}

TEST_F(TwoDevicesTest, ASecondDeviceContinuesWhereAnIdleOneStopped) {
    Solve("here");
    driver.Wait(platform::Seconds(70)); // the game remains open here, without touches
    phone.Play({game::CreateSetFlagCommand("on the phone", 1)});
    EXPECT_TRUE(phone.record.flags().contains("here"));
    Restart();
    EXPECT_TRUE(HasSolved("here") && HasSolved("on the phone"));
}

TEST_F(TwoDevicesTest, OpeningPagesLeadsToNoChoice) {
    const auto opener = [](int feature) { return [feature] { HomeEntries::Get().OpenFeature(feature, "test"); }; };
    const std::pair<const char*, std::function<void()>> pages[] = {
        {"ShopDialog", [&] { driver.Tap("shopTab"); }},
        {"WordlyGameScreen", opener(game::KnownETs::FeatureWordly)},
        {"WordJumbleView", opener(game::KnownETs::FeatureWordJumble)},
        {"VaravView", opener(game::KnownETs::FeatureVarav)},
        {"CollectionsView", [] { ServiceLocator::UI->ActiveScene()->ShowScreen("CollectionsView"); }}};
    for (const auto& [page, open] : pages) {
        SCOPED_TRACE(page);
        phone.Play({game::CreateSetFlagCommand(page, 1)});
        SetSessionCheckReachable(false);
        open();
        RunUntilIdle();
        EXPECT_TRUE(driver.IsShown(page));
        SetSessionCheckReachable(true);
        Restart();
        EXPECT_TRUE(HasSolved(page));
    }
}

TEST_F(TwoDevicesTest, ASaveThatWasOnlyOpenedReplacesNothing) {
    SetSessionCheckReachable(false);
    Solve("in a train");
    SetSessionCheckReachable(true);
    phone.Open({game::CreateSetFlagCommand("by itself", 1)});
    Restart();
    EXPECT_TRUE(HasSolved("in a train"));
}

TEST_F(TwoDevicesTest, TurnsOfAnOlderVersionAreNotDiscardedWithoutAChoice) {
    // Older versions of the game did not mark turns as actions of the player. Open() does not mark them either.
    phone.Open({game::CreateLogTurnTakenCommand({})});
    const int turns = phone.record.turns_completed();
    ASSERT_GT(turns, GameState::Player->record.turns_completed());
    SetSessionCheckReachable(false);
    Solve("here");
    SetSessionCheckReachable(true);
    Restart(false);
    EXPECT_EQ(GameState::Player->record.turns_completed(), turns);
}

TEST_F(TwoDevicesTest, CommandsAfterTheStartOfARestartAreRejected) {
    // This change is not saved yet when the restart begins.
    WrapErrors(Enqueue(game::CreateMarkGenericNewFeatureDialogSeenCommand(-1)));
    MainGame::Instance->Restart();
    const auto late = Enqueue(game::CreateSetFlagCommand("late", 1));
    EXPECT_FALSE(late.Result().successful());
    RunUntilIdle();
    EXPECT_FALSE(HasSolved("late"));
    EXPECT_TRUE(game::HasSeenNewFeatureDialog(*GameState::Player, -1)) << "changes from before the restart are kept";
}

namespace {

class Evenings : public TwoDevices {
public:
    explicit Evenings(int seed) : dice(seed) {
        phone.choose = [this](const game::Player& there, const game::Player& here) {
            const bool staysThere = dice.Next(2);
            Choose(staysThere ? there : here, staysThere ? here : there);
            return staysThere;
        };
        gemsAtFirst = Gems();
    }

    std::string Play(int evenings) {
        for (int evening = 0; evening < evenings && !HasFailure(); ++evening) {
            LeaveOpen(std::chrono::hours(dice.Next(1, 80)));
            if (dice.Next(4) == 0) BackUpOrRestoreService();
            for (int visits = dice.Next(1, 4); visits > 0; --visits)
                (this->*std::array{&Evenings::PlayHere, &Evenings::SwitchToPhone,
                                   &Evenings::HurryToPhone}[std::size_t(dice.Next(3))])();
        }
        phone.Open();
        RestartAndGoHome();
        const game::Player& player = GameState::Player->record;
        auto others = FindSavesOn(folder.Path());
        std::ranges::move(FindSavesOn(phone.folder.Path()), std::back_inserter(others));
        EXPECT_EQ(actionLog.FindLostActions(player, others), std::vector<std::string>());
        EXPECT_EQ(game::GetIAPPackagePurchasedCount(*GameState::Player, Product(pack)), sold);
        EXPECT_EQ(Gems(), gemsAtFirst + player.gems_purchased());
        return fmt::format(
            "{} actions, {} purchases, {} rejected purchases, {} questions, {} actions in discarded saves",
            actionLog.Count(), sold, rejectedPurchases, questions, actionLog.CountDiscarded());
    }

private:
    static constexpr const char* pack = "e_iap_gem_bundle_01";

    void TestBody() override {}
    void Choose(const game::Player& chosen, const game::Player& rejected) {
        EXPECT_TRUE(actionLog.Choose(chosen, rejected))
            << "the game asks only if both saves have actions that the other one lacks";
        ++questions;
    }
    void SolveNext() {
        Solve(actionLog.Next());
        // Records the actions that the save contains. If another device has taken over the session, the save lacks the
        // last one.
        actionLog.RecordActions(GameState::Player->record);
    }

    /// The first call copies the service's data. The next call restores this copy, as after a data loss, and deletes
    /// it.
    void BackUpOrRestoreService() {
        if (serviceBackup) host.RestoreFrom(serviceBackup->Path());
        serviceBackup ? serviceBackup.reset() : host.CopyTo(serviceBackup.emplace().Path());
        host.SetClockOffset(backend::Id(platform::MainLoop::Get().RealTime().count()));
    }
    void LeaveOpen(platform::Seconds time) {
        const bool isPutAway = dice.Next(2);
        if (isPutAway) engine->Pause();
        isPutAway ? engine->Resume(time) : platform::MainLoop::Get().AdvanceSuspended(time);
        host.SetClockOffset(backend::Id(platform::MainLoop::Get().RealTime().count()));
        ComeHome();
    }
    void RestartAndGoHome() {
        MainGame::Instance->Restart();
        ComeHome();
    }
    /// Answers all dialogs until the home screen is visible.
    void ComeHome() {
        const game::Player here = GameState::Player->record;
        engine->RunUntilIdle(platform::Seconds(10));
        if (driver.IsShown("SessionPanicPopup")) {
            driver.Tap("SessionPanicPopup/ButtonGO");
            engine->RunUntilIdle(platform::Seconds(10));
        }
        if (driver.IsShown("TwoGamesDialog")) {
            const bool staysHere = dice.Next(2);
            const game::Player there = ReadCloudSave(host, GameState::GameAccountId);
            Choose(staysHere ? here : there, staysHere ? there : here);
            driver.Tap(staysHere ? "TwoGamesDialog/here" : "TwoGamesDialog/elsewhere");
            engine->RunUntilIdle(platform::Seconds(10));
        }
        CloseOpenDialogs();
    }

    void PlayHere() {
        SetSessionCheckReachable(dice.Next(4) > 0);
        for (int puzzles = dice.Next(3); puzzles >= 0; --puzzles) SolveNext();
        if (!driver.IsShown("SessionPanicPopup") && dice.Next(2)) {
            // An unfinished purchase is delivered later, so it counts as well.
            const bool isSold = Buy(pack) || !Devices::Get().products.UnfinishedPurchases().empty();
            isSold ? ++sold : ++rejectedPurchases;
        }
        SetSessionCheckReachable(true);
        if (dice.Next(2)) LeaveOpen(std::chrono::minutes(1));
        if (driver.IsShown("SessionPanicPopup") || dice.Next(4) == 0) RestartAndGoHome();
    }
    void SwitchToPhone() {
        if (dice.Next(3) == 0) {
            // Closes the connection, so that this device is not told that the player continues on the other one.
            host.CloseWebSockets();
            engine->Step();
        }
        platform::MainLoop::Get().AdvanceSuspended(std::chrono::minutes(2));
        PlayOnPhone();
    }
    void PlayOnPhone() {
        std::vector<game::PlayerCommand> commands{game::CreateSetFlagCommand(actionLog.Next(), 1)};
        if (dice.Next(2))
            commands.push_back(game::CreateApplyTrustedPurchaseCommand(Product(pack), fmt::format("phone {}", ++sold)));
        phone.Play(commands, dice.Next(4) > 0);
        actionLog.RecordActions(phone.record);
    }

    void HurryToPhone() {
        SolveNext();
        phone.PlayDuringUpload(host.GetServer(), dice, [this] { PlayOnPhone(); });
        ComeHome();
    }

    Random dice;
    std::optional<TempFolder> serviceBackup; // copy of the service's data, which a later step restores
    PlayerActionLog actionLog;
    int sold = 0, rejectedPurchases = 0, questions = 0, gemsAtFirst = 0;
};

const Trial evenings("two_devices", 4, 200, [](int seed, int evenings) { return Evenings(seed).Play(evenings); });

} // namespace

} // namespace client
