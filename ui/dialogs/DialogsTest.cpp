#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "platform/input/Input.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/dialogs/ConfirmSpendDialog.h"
#include "ui/dialogs/FullScreenKeyboardDialog.h"
#include "ui/dialogs/OutOfPremium.h"
#include "ui/dialogs/SingleRewardCelebrationDialog.h"
#include "ui/TextsThatDoNotFit.h"
#include "ui/UIManager.h"
#include "ui/widgets/CurrencyButton.h"

#include <gtest/gtest.h>

namespace client {

using platform::Task;

class DialogsTest : public RunningGameTest {
protected:
    DialogsTest() { GameState::Player = std::make_shared<game::LivePlayer>(content); }
    /// Lets the dialog open, and checks that its texts fit.
    void StepAndCheckTexts() {
        engine->Step();
        EXPECT_TRUE(platform::Input::Get().IsIgnoringTaps()) << "taps must be ignored right after a dialog has opened";
        EXPECT_EQ(TextsThatDoNotFit(*ui->Canvases().node), "");
    }
    void AddPackage(int etid, int amount, int price, int currency = 29179) {
        content->Add(etid, "e_package",
                     fmt::format(R"({{"iap": {{"msrpPennies": {}, "grants": [{{
            "grantType": "ResourceGrant", "grantSubjectId": {}, "grantAmount": {}}}]}}}})",
                                 price, currency, amount));
    }

    std::shared_ptr<UIManager> ui = ServiceLocator::UI;
    std::shared_ptr<TestTemplates> content = std::make_shared<TestTemplates>();
};

TEST_F(DialogsTest, WarningHasRedConfirmButton) {
    const struct {
        ConfirmDisposition disposition;
        const char *shown, *hidden;
    } cases[] = {{ConfirmDisposition::Warning, "RedButton", "GreenButton"},
                 {ConfirmDisposition::Positive, "GreenButton", "RedButton"},
                 {ConfirmDisposition::Neutral, "GreenButton", "RedButton"}};
    for (const auto& c : cases) {
        const auto answer = ConfirmDialog::Display(c.disposition, "Leave?", "You will miss the tea.");
        StepAndCheckTexts();
        EXPECT_FALSE(driver.IsShown(c.hidden));
        driver.Tap(c.shown);
        engine->Step();
        ASSERT_TRUE(answer.IsReady());
        EXPECT_TRUE(answer.Result());
        EXPECT_TRUE(platform::Input::Get().IsIgnoringTaps());
    }
}

TEST_F(DialogsTest, ShowsPriceAndReturnsConfirmation) {
    const auto answer = ConfirmSpendDialog::Display("Buy?", "A teapot", 12500, false);
    StepAndCheckTexts();
    const auto* price = driver.Find("CurrencyLabel")->Get<platform::Text>();
    EXPECT_EQ(price->GetText(), "12,500");
    EXPECT_NE(price->GetColour(), platform::white) << "a price that the player cannot afford has another colour";
    driver.Tap("ConfirmSpendDialog/YellowButton");
    engine->Step();
    EXPECT_EQ(answer.Result().Cost, 12500);
    EXPECT_TRUE(answer.Result().UserConfirmed);
    EXPECT_FALSE(answer.Result().CanAfford);

    const auto closed = ConfirmSpendDialog::Display("Buy?", "A teapot", 5, true);
    ui->CloseAllDialogs();
    engine->Step();
    EXPECT_FALSE(closed.Result().UserConfirmed);
    EXPECT_EQ(closed.Result().Cost, 5);

    content->Add(71609, "e_resource_gem", R"({"resource": {"storage": 1, "maxValue": 1000}})");
    content->Add(7, "e_teapot", R"({"cosmetic": {"type": "CosmeticType_Tile"}})");
    (*GameState::Player->record.mutable_wallet())[71609] = 5;
    WrapErrors(ConfirmSpendDialog::ConfirmCosmeticPurchase({5, 71609}, 7));
    StepAndCheckTexts();
    EXPECT_EQ(ui->Canvases().node->GetBelow<CurrencyButton>()->CurrencyEtid(), 71609) << "the price is in gems";
}

TEST_F(DialogsTest, SubmitsOrCancelsFullScreenText) {
    auto answer = FullScreenKeyboardDialog::Display("green ");
    driver.Type("tea");
    engine->Step();
    StepAndCheckTexts();
    EXPECT_TRUE(Read("Text").starts_with("green tea"));
    platform::Input::Get().PressKey(platform::Key::Enter);
    engine->RunUntilIdle();
    ASSERT_TRUE(answer.IsReady());
    EXPECT_TRUE(answer.Result().DidSubmit);
    EXPECT_EQ(answer.Result().TextEntry, "green tea");

    answer = FullScreenKeyboardDialog::Display();
    driver.Wait(platform::Seconds(.4)); // waits until the dialog accepts touches
    platform::Input::Get().Press(0, {600, 100});
    platform::Input::Get().Release(0);
    engine->RunUntilIdle();
    ASSERT_TRUE(answer.IsReady());
    EXPECT_FALSE(answer.Result().DidSubmit);
}

TEST_F(DialogsTest, OffersCheapestSufficientPackage) {
    content->Add(29191, "e_catalog", R"({"shopCatalog": {"contents": [
        {"iapEntityTemplateId": 1}, {"iapEntityTemplateId": 2}, {"iapEntityTemplateId": 3}, {"iapEntityTemplateId": 4}]}})");
    content->Add(29179, "e_resource_coin", R"({"resource": {"storage": 1, "maxValue": 1000}})");
    AddPackage(1, 100, 99);
    AddPackage(2, 500, 499);
    AddPackage(3, 200, 199);
    EXPECT_EQ(GetSufficientPremiumPackage(200, 29179), 3) << "a package with exactly the missing amount is sufficient";
    EXPECT_EQ(GetSufficientPremiumPackage(600, 29179), std::nullopt);
    EXPECT_EQ(GetSufficientPremiumPackage(1, 71609), std::nullopt);

    static int offered;
    OfferPremiumPackage = [](int etid) -> Task<void> {
        offered = etid;
        co_return;
    };
    game::Requirement price;
    price.set_requirement_type(game::ResourceRequirement);
    price.set_check_subject_id(29179);
    price.set_check_amount(250);
    (*GameState::Player->record.mutable_wallet())[29179] = 50; // 200 coins less than the price
    const auto offerAccepted = DisplayOutOfPremium({price});
    EXPECT_EQ(offered, 3);
    EXPECT_FALSE(offerAccepted.Result());
    content->Add(71609, "e_resource_gem", R"({"resource": {"storage": 1, "maxValue": 1000}})");
    AddPackage(4, 10, 299, 71609);
    price.set_check_subject_id(71609);
    (*GameState::Player->record.mutable_wallet())[71609] = 240;
    WrapErrors(DisplayOutOfPremium({price}, 71609));
    EXPECT_EQ(offered, 4) << "the player lacks ten gems";

    const auto offerResult = DisplayOutOfPremium(600, 29179);
    StepAndCheckTexts();
    driver.Tap("ButtonText");
    engine->Step();
    EXPECT_TRUE(offerResult.Result());
    OfferPremiumPackage = nullptr;
}

TEST_F(DialogsTest, ShowsRewardAmountAndIcon) {
    content->Add(29179, "e_resource_coin", R"({"asset": {"icon": {"path": "Art/Icons/Coin"}}})");
    const auto celebration = SingleRewardCelebrationDialog::Display(29179, 50, "Well done!");
    StepAndCheckTexts();
    EXPECT_EQ(Read("amountText"), "x50");
    EXPECT_EQ(driver.Find("rewardIcon")->ChildCount(), 1);
    ui->OnEscapePressed();
    engine->Step();
    EXPECT_TRUE(celebration.Result());
}

} // namespace client
