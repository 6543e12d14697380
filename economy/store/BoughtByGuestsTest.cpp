// The same player buys products in two separate saves, one of them as a guest. Whichever save the player then
// continues, all purchases must be kept.
#include "economy/piggy_bank/PiggyBank.h"
#include "economy/store/StorePurchaseFlow.h"
#include "economy/subscriptions/Subscriptions.h"
#include "economy/tile_shop/TileShopView.h"
#include "game/GameTest.h"
#include "game/MainGame.h"
#include "match/records/MatchRecords.h"
#include "platform/widgets/TextField.h"
#include "services/TestService.h"
#include "social/account/AccountCreationFlow.h"
#include "state/AdRevenue.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/Purchases.h"
#include "state/SubscriberRewards.h"

namespace client {

class BoughtByGuestsTest : protected TestService, public GameTest {
protected:
    /// Everything that a product can give: amounts by name.
    using Belongings = std::map<std::string, int>;

    struct Game {
        Belongings all, bought;
        int piggyBank = 0;
    };

    static Belongings ReadBelongings() {
        const game::Player& record = GameState::Player->record;
        const auto adFree = std::chrono::duration<double, std::ratio<3600>>(
            std::max(game::ToTime(record.ad_free_date()), GameTime::Now()) - GameTime::Now());
        Belongings all{
            {"cents", game::GetTotalLifetimeSpendCents(record)},
            {"tiles", record.cosmetic_state().owned_tile_styles_size()},
            {"passes",
             record.reward_pass_state().purchased_premium() + game::GetFlag(record, "reward_pass_for_next_season", 0)},
            {"hours without ads", int(std::lround(game::StoredAdFreeMinutes(record) / 60. + adFree.count()))}};
        for (const auto& [etid, amount] : record.wallet()) all[ET::GetName(etid)] = amount;
        for (const auto& [name, count] : record.counters())
            if (name.starts_with(game::COUNTER_PURCHASED_PREFIX)) all[name] = count;
        return all;
    }

    static void Add(Belongings& all, const game::Grant& grant) {
        switch (grant.grant_type()) {
        case game::CollectionTileGrant: ++all["tiles"]; break;
        case game::ExtendAdFreeGrant: all["hours without ads"] += grant.grant_amount() / 60; break;
        case game::RewardPassGrant: all["passes"] += grant.grant_amount(); break;
        case game::ResourceGrant: all[ET::GetName(grant.grant_subject_id())] += grant.grant_amount(); break;
        default:
            EXPECT_TRUE(grant.grant_type() == game::CounterGrant ||
                        grant.grant_type() == game::ProfilePictureUnlockGrant);
        }
    }

    /// Claims the gifts for subscribers directly. On the home screen they open by themselves only after some seconds,
    /// and this test does not wait for that.
    void ClaimSubscriberRewards() {
        ComeBackAfter(platform::Seconds(300));
        CloseOpenDialogs();
        WrapErrors(GrantSubscriberRewards());
        RunUntilIdle();
        CloseOpenDialogs();
    }

    /// Buys every product once. The piggy bank contains coins and the reward pass has reached tiers, so that these
    /// products give something. Wheel spins are left out, because the first one is used on the home screen and wins a
    /// random prize.
    Game BuyAll(int turns) {
        UnlockByTurns(turns);
        game::SetCounter(*GameState::Player, "MatchesStarted", turns);
        for (const char* match : {"1", "2"}) GameState::Player->record.add_recent_matches_completed(match);
        RefreshTileShop();
        WrapErrors(Enqueue(game::CreateLogTurnTakenCommand({})));
        WrapErrors(Enqueue(game::CreateFillPiggyBankCommand(turns)));
        WrapErrors(Enqueue(game::CreateGrantResourceCommand(game::KnownETs::RewardPassResource, turns, "test")));
        RunUntilIdle();
        Game result;
        for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::IAP, false)) {
            const auto& product = record->components().iap();
            if (!game::FindGrants(product.grants(), game::PrizeWheelSpinGrant).empty()) continue;
            const auto bought = PurchaseProduct(record->entity_template_id(), "test");
            RunUntilIdle();
            EXPECT_TRUE(bought.IsReady() && bought.Result()) << ET::GetName(*record);
            for (const game::Grant& grant : bought.Result().Grants) Add(result.bought, grant);
            result.bought["cents"] += product.msrp_pennies();
            if (product.subscription_duration_days() == 0)
                result.bought[game::COUNTER_PURCHASED_PREFIX + ET::GetName(*record)] += 1;
        }
        WrapErrors(Enqueue(game::CreateFillPiggyBankCommand(turns)));
        ClaimSubscriberRewards();
        result.all = ReadBelongings();
        result.piggyBank = GameState::Player->record.piggy_bank_state().amount();
        EXPECT_TRUE(ServiceLocator::SimulationManager->ForceSave());
        return result;
    }

    void OpenForm(const char* button) {
        WrapErrors(AccountCreationFlow::ShowAccountCreationFlow(true));
        RunUntilIdle();
        Tap(button);
        driver.Find("EmailText")->Get<platform::TextField>()->SetText("anna@example.org");
        driver.Find("PasswordText")->Get<platform::TextField>()->SetText("secret");
        Tap("submit");
    }
};

TEST_F(BoughtByGuestsTest, ContinuedGameKeepsThePurchasesOfBoth) {
    Start();
    Game accountGame = BuyAll(100);
    OpenForm("email");
    MainGame::Instance->Restart(); // the restart uploads the save
    RunUntilIdle();
    std::list<TempFolder> phones;
    for (const bool continuesGuestGame : {true, false}) {
        SCOPED_TRACE(continuesGuestGame);
        engine.reset();
        platform::Devices::Use({phones.emplace_back().Path()});
        Start();
        const Game guestGame = BuyAll(60);
        OpenForm("login");
        ASSERT_TRUE(driver.IsShown("TwoGamesDialog"));
        Tap(continuesGuestGame ? "TwoGamesDialog/here" : "TwoGamesDialog/elsewhere");
        Game merged = continuesGuestGame ? guestGame : accountGame;
        for (const auto& [name, amount] : (continuesGuestGame ? accountGame : guestGame).bought) {
            merged.all[name] += amount;
            merged.bought[name] += amount;
        }
        ClaimSubscriberRewards();
        for (const game::Grant& grant : game::GetSubscriberGrants(*GameState::Player)) Add(merged.all, grant);
        for (const auto& [name, amount] : ReadBelongings()) EXPECT_EQ(amount, merged.all[name]) << name;
        EXPECT_EQ(GameState::Player->record.piggy_bank_state().amount(), merged.piggyBank);
        accountGame = merged;
        MainGame::Instance->Restart();
        RunUntilIdle();
    }
    engine.reset();
}

} // namespace client
