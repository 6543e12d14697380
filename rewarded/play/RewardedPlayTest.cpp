#include "rewarded/play/RewardedPlayManager.h"

#include "economy/store/StorePurchaseFlow.h"
#include "game/GameTest.h"
#include "platform/core/TestFolders.h"
#include "rewarded/offers/RewardedCelebrations.h"
#include "rewarded/offers/RewardedOffersPage.h"
#include "services/TestService.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

#include <gmock/gmock.h>

namespace client {

/// Runs the game for a player who can earn money by playing. The service keeps the player's balance.
class RewardedPlayTest : protected TestService, public GameTest {
protected:
    RewardedPlayTest() : TestService(ServiceSettings()) { Start(); }
    static backend::Settings ServiceSettings(bool isInExperiment = true) {
        backend::Settings settings = SettingsOfGame();
        settings.rewarded = backend::ReadJson(platform::SourceFolder() / "data/rewarded.json");
        if (isInExperiment) settings.discovery["remoteConfig"].as_object()["rewarded_app"] = {{"intVal", 1}};
        return settings;
    }
    static RewardedPlayManager& Manager() { return *ServiceLocator::RewardedPlay; }
    static int Balance() { return Manager().Me() ? Manager().Me()->Pennies : -1; }
    void ReachLevel(int level) {
        game::FeatureHooks::CelebrateLevelUp(level);
        RunUntilIdle();
    }
};

TEST_F(RewardedPlayTest, LevelOfferIsPaidOnceAndShowsTheNextOne) {
    ASSERT_EQ(Balance(), 0);
    EXPECT_TRUE(GameState::Player->record.rewarded_user_ever_init());
    ReachLevel(3);
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    ReachLevel(4);
    EXPECT_EQ(Balance(), 50);
    EXPECT_EQ(Read("OfferValueUsd[0]"), "$0.50");
    EXPECT_EQ(Read("NextOffers[0]/OfferTitle"), "Reach level 10");
    Tap("RewardedAppOfferCelebrateDialog/ok");
    ReachLevel(4);
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    EXPECT_EQ(Balance(), 50);
}

TEST_F(RewardedPlayTest, LevelOfferIsPaidOnceTheServiceIsBack) {
    const auto* shortcut = HomeEntries::Get().FindVisible(HomeShortcut::RewardedApp);
    ASSERT_TRUE(shortcut);
    host.Fail("Rewarded/DirectCompleteOffer", 8, 503, "");
    ReachLevel(4);
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    EXPECT_EQ(shortcut->button->badge(), 1);
    shortcut->button->open();
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("RewardedAppOfferCelebrateDialog")) << "the service is still unavailable";
    CloseOpenDialogs();
    shortcut->button->open();
    RunUntilIdle();
    EXPECT_EQ(Read("OfferValueUsd[0]"), "$0.50");
    Tap("RewardedAppOfferCelebrateDialog/ok");
    EXPECT_EQ(Balance(), 50);
    EXPECT_EQ(shortcut->button->badge(), 0);
}

TEST_F(RewardedPlayTest, PayoutOrdersTheWholeBalanceAndKeepsTheFormData) {
    ReachLevel(19);
    Tap("RewardedAppOfferCelebrateDialog/ok");
    WrapErrors(PurchaseProduct(game::KnownETs::BasicCoinBundle, "test")); // the price is exactly what an offer requires
    RunUntilIdle();
    Tap("RewardedAppOfferCelebrateDialog/ok");
    ASSERT_EQ(Balance(), 500) << "the minimum payout";
    WrapErrors(RewardedAppTabDialog::Display());
    RunUntilIdle();
    Tap("cashout");
    Tap("NativeProductTemplate[1]"); // this gift card costs at least ten dollars, which is more than the balance
    Tap("AlertDialog/ButtonText");
    Tap("NativeProductTemplate[0]");
    const auto fill = [this](const char* field, const char* text) {
        driver.Find(field)->Get<platform::TextField>()->SetText(text);
    };
    const struct {
        const char *name, *email, *repeatedEmail, *errorKey;
    } forms[] = {{" ", "", "", "rewarded_form_name"},
                 {"Anna", "", "", "rewarded_form_email_missing"},
                 {"Anna", "anna@example.org", "Anna@example.org", "rewarded_form_email_differs"},
                 {"Anna", "anna", "anna", "rewarded_form_email_invalid"}};
    for (const auto& form : forms) {
        fill("NameInput", form.name);
        fill("EmailInput01", form.email);
        fill("EmailInput02", form.repeatedEmail);
        Tap("submit");
        EXPECT_EQ(Read("ErrorText"), Loc::alize(form.errorKey));
    }
    fill("EmailInput01", " anna@example.org ");
    fill("EmailInput02", "anna@example.org");
    Tap("submit");
    EXPECT_TRUE(driver.IsShown("RequiresApproval"));
    EXPECT_EQ(Read("UsdText"), "$5.00");
    Tap("RewardedAppCashoutSuccessDialog/ok");
    EXPECT_EQ(Balance(), 0);
    EXPECT_EQ(Read("WalletLabel"), "$0.00") << "the page below the dialog is updated";
    EXPECT_TRUE(driver.IsShown("cashoutLater"));
    EXPECT_EQ(GameState::Player->record.rewarded_app_email(), "anna@example.org");
}

TEST_F(RewardedPlayTest, InvalidResponsesKeepTheLastState) {
    ReachLevel(4);
    Tap("RewardedAppOfferCelebrateDialog/ok");
    for (const char* response : {R"({"Successful": true, "ErrorCode": 0, "Me": {}, "AllApps": 5, "Config": {}})", "[]",
                                 R"({"Successful": true, "Me": 7})"}) {
        host.Fail("Rewarded/Refresh", 1, 200, response);
        const auto refreshed = Manager().RefreshData();
        RunUntilIdle();
        EXPECT_FALSE(refreshed.Result()) << response;
        EXPECT_EQ(Balance(), 50);
        EXPECT_FALSE(Manager().Catalog().empty());
    }
}

TEST_F(RewardedPlayTest, FullBarIsPaidOnceTheServiceResponds) {
    const auto overridesSet = Manager().DevAction(
        "SetExperimentOverrides", {{"Overrides", json::object{{RewardedExperiments::ProgressiveLtv, 1}}}});
    RunUntilIdle();
    ASSERT_TRUE(overridesSet.Result());
    WrapErrors(RewardedAppTabDialog::Display());
    RunUntilIdle();
    EXPECT_EQ(Read("ProgressiveLtvProgressBarReward"), "$0.50");
    Tap("RewardedAppTabDialog/back");
    game::RewardedProgressiveLtvCompletedModelEvent completedBar;
    completedBar.set_offer_completed(11);
    completedBar.set_reward_usd_pennies(50);
    completedBar.set_next_reward_usd_pennies(100);
    *GameState::Player->record.add_rewarded_progressive_queued_events() = game::Wrap<game::ModelEvent>(completedBar);
    for (const bool isServiceUp : {false, true}) { // the queued payment must wait until the service answers
        host.Fail("Rewarded/DirectCompleteOffer", isServiceUp ? 0 : 8, 503, "");
        WrapErrors(Manager().FlushRewardedProgressiveQueuedEvents());
        RunUntilIdle();
        EXPECT_EQ(driver.IsShown("claim"), isServiceUp);
    }
    EXPECT_EQ(Read("WalletLabel"), "$0.00");
    Tap("claim");
    EXPECT_EQ(Read("WalletLabel"), "$0.50");
    Tap("RewardedProgressiveLtvRewardDialog/ok");
    EXPECT_TRUE(GameState::Player->record.rewarded_progressive_queued_events().empty());
}

/// Uses a player who is not paid for playing.
class WithoutRewardedPlayTest : protected TestService, public GameTest {};

TEST_F(WithoutRewardedPlayTest, ShowsNothingAndSendsNoRequests) {
    Start();
    EXPECT_EQ(ServiceLocator::RewardedPlay->Me(), nullptr);
    EXPECT_FALSE(HomeEntries::Get().FindVisible(HomeShortcut::RewardedApp));
    game::FeatureHooks::CelebrateLevelUp(4);
    RunUntilIdle();
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
}

TEST(RewardedFormsTest, CompletionRequestHasTheRequiredFields) {
    EXPECT_EQ(json::serialize(DirectCompleteMembers(7, 8, 9)),
              R"({"OfferId":8,"CurrentTime":9,)"
              R"("Hash":"25a782aae656bfe61adba7c68ecebd24c0a3690910ced1b09f9314e98fe8740e"})");
}

TEST(RewardedFormsTest, GiftCardPricesAreRoundedAndInvalidOnesRejected) {
    const auto parsePrices = [](const char* prices) {
        const json::object product{
            {"product", json::object{{"id", "a"}, {"skus", json::parse(prices)}, {"images", json::array()}}}};
        const json::object config{{"RedeemRateSeconds", 0},
                                  {"CoinsPerPenny", 0},
                                  {"GiftCardConfig", json::object{{"MultiProductCampaignId", "m"},
                                                                  {"MultiProductRewardMinValuePennies", 1},
                                                                  {"DonationProductCampaignId", "d"},
                                                                  {"DonationProductRewardMinValuePennies", 1},
                                                                  {"IndividualProductDetails",
                                                                   json::object{{"a", json::serialize(product)}}}}}};
        const auto parsedConfig = RewardedPlayConfig::Parse(config);
        return parsedConfig ? std::pair(parsedConfig->Cards.at(0).MinPennies, parsedConfig->Cards.at(0).MaxPennies)
                            : std::pair(0, 0);
    };
    EXPECT_EQ(parsePrices(R"([{"min": 0.5, "max": 2.125}])"), std::pair(100, 212));
    EXPECT_EQ(parsePrices(R"([{"min": 2.345, "max": 9}])"), std::pair(234, 900));
    EXPECT_EQ(parsePrices(R"([{"min": 3, "max": 2}])"), std::pair(0, 0));
    EXPECT_EQ(parsePrices("[]"), std::pair(0, 0));
    EXPECT_EQ(RewardedPlayConfig().PenniesFor(100), 0) << "without an exchange rate, coins have no value";
}

TEST(RewardedFormsTest, InvalidPartsOfAnAccountAreSkipped) {
    const RewardedUser user = RewardedUser::Parse(*ParseJsonObject(R"({
        "USDPennies": [{"GrantAmount": 150, "GrantSource": "offer"}, {"GrantAmount": 0, "GrantSource": "offer"},
                       {"GrantAmount": 70}, 5],
        "Variants": {"a": 1, "b": "2"}, "ExperimentOverrides": {"a": 0},
        "ProgressionState": {"x": {}, "1": {"Installed": true, "CompletedOffers": {"3": {}, "no": {}}}}})"));
    EXPECT_EQ(user.Pennies, 150);
    EXPECT_EQ(user.GetExperimentVariant("a", 5), 0);
    EXPECT_EQ(user.GetExperimentVariant("b", 5), 5);
    EXPECT_TRUE(user.ProgressionByApp.at(1).IsInstalled);
    EXPECT_TRUE(user.HasCompleted(1, 3));
    EXPECT_FALSE(user.HasCompleted(1, 4));
}

} // namespace client
