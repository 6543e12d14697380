// One player, two devices: the game is open on this one, and he has played on the other since.
#include "game/boot/OtherDevice.h"

#include "economy/promo_codes/PromotionCodes.h"
#include "economy/store/StorePurchaseFlow.h"
#include "game/GameTest.h"
#include "game/MainGame.h"
#include "platform/input/Input.h"
#include "services/TestService.h"
#include "state/ET.h"
#include "state/ISimulationManager.h"
#include "state/Purchases.h"

namespace client {

namespace {

using platform::Devices;

class TwoDevicesTest : protected TestService, public GameTest {
protected:
    TwoDevicesTest() : TestService(WithPromoCode()) {
        Start();
        HavePlayed(100);
        Solve("before");
        Restart();
    }
    static backend::Settings WithPromoCode() {
        backend::Settings settings = SettingsOfGame();
        settings.promoCodes = {{"HELLO", "e_resource_coin,5"}};
        return settings;
    }
    void SaysWhoPlays(bool isHeard) { host.Fail("Storage/StorageSession", isHeard ? 0 : 1000); }
    /// Stays with the game of this device, or takes the other one; none: he is not to be asked.
    void Restart(std::optional<bool> staysHere = {}) {
        MainGame::Instance->Restart();
        engine->RunUntilIdle(platform::Seconds(10));
        ASSERT_EQ(driver.IsShown("TwoGamesDialog"), staysHere.has_value());
        if (staysHere) Tap(*staysHere ? "TwoGamesDialog/here" : "TwoGamesDialog/elsewhere");
        TurnDownAll();
    }
    void Touch() {
        platform::Input::Get().Press(0, {1, 1});
        platform::Input::Get().Release(0);
        ComeToRest();
    }
    /// What he does himself, though no figure changes by it.
    void Solve(const std::string& puzzle) {
        Touch();
        WrapErrors(Enqueue(game::CreateSetFlagCommand(puzzle, 1)));
        ComeToRest();
    }
    static bool HasSolved(const std::string& puzzle) { return game::CheckFlag(*GameState::Player, puzzle); }
    static int Product(const char* name) {
        return GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    }
    PurchaseResult Buy(const char* name) {
        const auto bought = PurchaseProduct(Product(name), "test");
        ComeToRest();
        return bought.Result();
    }
    static int Gems() { return game::GetGems(*GameState::Player, GameTime::Now()); }

    OtherDevice phone;
};

} // namespace

TEST_F(TwoDevicesTest, NothingIsSoldOrUsedUpOnADeviceThatIsNoLongerTheCurrentOne) {
    const int before = Gems(), coins = CoinsHeld();
    for (const bool isCode : {false, true}) {
        phone.Play({game::CreateSetFlagCommand("on the phone", 1)});
        if (isCode) {
            const auto entered = ApplyPromotionCode("HELLO");
            ComeToRest();
            EXPECT_FALSE(entered.Result().Successful);
        } else {
            EXPECT_FALSE(Buy("e_iap_gem_bundle_01"));
            EXPECT_TRUE(Devices::Get().products.UnfinishedPurchases().empty());
        }
        EXPECT_TRUE(driver.IsShown("SessionPanicPopup")) << "it says why";
        Restart();
        EXPECT_TRUE(HasSolved("on the phone"));
        EXPECT_EQ(Gems(), before);
    }
    const auto entered = ApplyPromotionCode("HELLO");
    ComeToRest();
    EXPECT_TRUE(entered.Result().Successful) << "it is still good";
    EXPECT_EQ(CoinsHeld(), coins + 5);
}

TEST_F(TwoDevicesTest, WhatWasBoughtWhileTheServiceWasSilentGoesWithWhicheverGameGoesOn) {
    for (const bool staysHere : {false, true}) {
        SCOPED_TRACE(staysHere);
        const int before = Gems();
        phone.staysThere.reset();
        phone.Play({game::CreateSetFlagCommand("on the phone", 1 + staysHere)});
        SaysWhoPlays(false);
        Touch();
        EXPECT_TRUE(Buy("e_iap_gem_bundle_01")) << "a service that is away forbids nothing";
        EXPECT_TRUE(Buy("e_iap_travel_stamps_01"));
        if (!staysHere) {
            const auto entered = ApplyPromotionCode("HELLO");
            ComeToRest();
            EXPECT_TRUE(entered.Result().Successful);
        }
        SaysWhoPlays(true);
        const auto had = GameState::Player->record.wallet();
        const int spent = game::GetTotalLifetimeSpendCents(*GameState::Player);
        EXPECT_GT(Gems(), before);

        Restart(staysHere);
        for (int start = 0; start < 2; ++start) {
            EXPECT_EQ(game::GetFlag(*GameState::Player, "on the phone", 0), 1);
            for (const auto& [etid, amount] : had)
                EXPECT_EQ(GameState::Player->record.wallet().at(etid), amount) << ET::GetName(etid);
            EXPECT_EQ(game::GetTotalLifetimeSpendCents(*GameState::Player), spent);
            Restart();
        }
        phone.Play({}, false);
        EXPECT_EQ(phone.record.wallet().at(game::KnownETs::ResourceGems), had.at(game::KnownETs::ResourceGems));
    }
}

TEST_F(TwoDevicesTest, WhateverHeHasDoneInBothGamesHeIsAskedWhichGoesOn) {
    for (const bool staysHere : {true, false}) {
        SCOPED_TRACE(staysHere);
        const std::string here = fmt::format("here {}", staysHere), there = fmt::format("there {}", staysHere);
        phone.Play({game::CreateSetFlagCommand(there, 1)});
        Solve(here);
        Restart(staysHere);
        EXPECT_EQ(HasSolved(here), staysHere);
        EXPECT_EQ(HasSolved(there), !staysHere);
        Restart(); // he is asked once
        phone.Play({}, false);
        EXPECT_EQ(phone.record.flags().contains(here), staysHere);
    }
}

TEST_F(TwoDevicesTest, AGameThatWasOnlyOpenedReplacesNothing) {
    SaysWhoPlays(false);
    Solve("in a train");
    SaysWhoPlays(true);
    phone.Play({game::CreateSetFlagCommand("by itself", 1)}, false);
    Restart();
    EXPECT_TRUE(HasSolved("in a train"));
}

TEST_F(TwoDevicesTest, WhatTheGameDoesAfterItsRestartHasBegunBelongsToNobody) {
    MainGame::Instance->Restart();
    const auto late = Enqueue(game::CreateSetFlagCommand("late", 1));
    EXPECT_FALSE(late.Result().successful());
    ComeToRest();
    EXPECT_FALSE(HasSolved("late"));
}

} // namespace client
