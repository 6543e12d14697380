#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "platform/widgets/Button.h"
#include "state/FeatureHooks.h"
#include "state/Resources.h"
#include "state/TestHook.h"
#include "ui/Loc.h"
#include "ui/UIManager.h"
#include "ui/widgets/AmountWidgets.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/Doober.h"
#include "ui/widgets/FlyUpText.h"
#include "ui/widgets/GameWidgetTest.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/RewardedVideoButtonToggle.h"
#include "ui/widgets/RewardLineItem.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

using namespace std::chrono_literals;

/// Tests widgets that show what the player owns, receives and pays.
class RewardWidgetsTest : public GameWidgetTest {
protected:
    static constexpr int coins = KnownETs::Coins, gems = KnownETs::ResourceGems, tea = 7, table = 8;

    RewardWidgetsTest() {
        for (const int etid : {coins, gems, tea, KnownETs::AdFreeResource})
            templates->Add(etid, fmt::format("e_{}", etid),
                           R"({"resource": {"storage": 1, "maxValue": 100000}, "asset": {"icon": {"path": "Icon"}}})");
        layouts.Write("Icon", "<Image/>");
        layouts.Write("UI/Widgets/ResourceFlyup", R"(<FlyUpText>
            <OpacityGroup name="CurrencyDisplayGroup"><Text name="CurrencyAmount"/></OpacityGroup>
            <Node name="IconContainer"/></FlyUpText>)");
        layouts.Write("UI/Doober", R"(<Doober at="centre" size="100x100">
            <OpacityGroup name="IconGroup"><Image name="Icon"/></OpacityGroup></Doober>)");
        platform::Assets::Get().Expect<SceneBindings>("Main");
        ServiceLocator::UI = std::make_shared<UIManager>();
        ServiceLocator::UI->Init(*platform::Assets::Get().Create("Main", &screen)->Get<SceneBindings>());
    }

    void Give(int etid, int amount) {
        game::GrantResource(*player, etid, amount, GameTime::Now(), game::GrantContextType::Admin);
        player->Raise(game::CommandProcessedModelEvent());
        for (const auto& event : std::exchange(player->pendingEvents, {})) player->events.Deliver(event);
    }
    static game::Grant Grant(game::GrantType type, int subject, int amount) {
        game::Grant grant;
        grant.set_grant_type(type);
        grant.set_grant_subject_id(subject);
        grant.set_grant_amount(amount);
        return grant;
    }
    platform::Node& DialogCanvas() { return *ServiceLocator::UI->Canvases().DialogCanvas; }
};

TEST_F(RewardWidgetsTest, RewardsFillRowsWithMatchingHint) {
    struct Bundle : platform::Component {
        static void Describe(platform::Description& d) { d.Bind<&Bundle::rows>(); }
        std::vector<platform::Ref<ShopBundleSingleItem>> rows;
    };
    platform::RegisterComponent<Bundle>("Bundle");
    const auto shown = [&](const std::vector<game::Grant>& grants, const RewardRowOptions& options = {}) {
        auto& bundle = Build<Bundle>(fmt::format(R"(<Bundle>
            <ShopBundleSingleItem name="rows" node="first"><Text name="Quantity"/><Text name="ExpireTimeText"/></ShopBundleSingleItem>
            <ShopBundleSingleItem name="rows" node="second" grantHint=":e_{}"><Text name="Quantity"/></ShopBundleSingleItem>
            </Bundle>)",
                                                 gems));
        ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(bundle.rows, grants, options);
        std::string all;
        for (const auto& row : bundle.rows) all += (row->node->IsActive() ? TextOf(*row->node, "Quantity") : "-") + "|";
        return all;
    };
    const auto hundredCoins = Grant(game::ResourceGrant, coins, 100), fiveGems = Grant(game::ResourceGrant, gems, 5);
    EXPECT_EQ(shown({fiveGems, hundredCoins}), "x100|x5|");
    EXPECT_EQ(shown({hundredCoins, fiveGems}), "x100|x5|");
    EXPECT_EQ(shown({Grant(game::CounterGrant, 0, 1), hundredCoins}), "x100|-|")
        << "a grant without an icon takes no row";
    EXPECT_EQ(shown({Grant(game::ExtendAdFreeGrant, 0, 30)}, {.includeAdFree = false}), "-|-|");
    EXPECT_EQ(shown({}), "-|-|");
}

TEST_F(RewardWidgetsTest, CountdownCallsOnEndOnce) {
    auto& label = Build<TimeLeftLabel>(R"(<TimeLeftLabel><Text name="Label"/></TimeLeftLabel>)");
    const auto wait = [&](std::chrono::milliseconds time) {
        AdvanceTime(time);
        ServiceLocator::Time->Update();
        AdvanceTime(20ms);
    };
    ASSERT_TRUE(ServiceLocator::Time->Synchronize("1700000000000000000"));
    int endCount = 0;
    label.Show({.End = GameTime::Now() + 2s, .OnEnd = [&] { ++endCount; }});
    EXPECT_EQ(TextOf(*label.node, "Label"), "00:00:02");
    wait(1100ms);
    EXPECT_EQ(TextOf(*label.node, "Label"), "00:00:01");
    wait(3s);
    EXPECT_EQ(TextOf(*label.node, "Label"), "00:00:00");
    EXPECT_EQ(endCount, 1);

    const std::function<void()> showEndedCountdown = [&] {
        label.Show({.End = GameTime::Now() - 1h, .OnEnd = [&] {
                        ++endCount;
                        showEndedCountdown();
                    }});
    };
    // Each time this countdown ends, it starts again, as can happen if the clock is wrong.
    showEndedCountdown();
    EXPECT_EQ(endCount, 2) << "a countdown that has already ended must not restart endlessly";
    wait(1100ms);
    EXPECT_EQ(endCount, 3);

    label.Show({.End = GameTime::Now() + 1s, .TextKey = "event_ends_in", .Format = &TimeLeftLabel::TwoParts});
    EXPECT_NE(TextOf(*label.node, "Label"), "");
    wait(2s);
    EXPECT_EQ(TextOf(*label.node, "Label"), "") << "the label must be empty after the end";
}

TEST_F(RewardWidgetsTest, VideoButtonShowsAvailability) {
    static bool isVideoAvailable;
    isVideoAvailable = false;
    const game::TestHook videos(game::FeatureHooks::IsRewardedVideoAvailable, [] { return isVideoAvailable; });
    auto& toggle = Build<RewardedVideoButtonToggle>(
        R"(<RewardedVideoButtonToggle><Node name="ready"/><Node name="notReady"/></RewardedVideoButtonToggle>)");
    const auto expect = [&](const char* shown, const char* hidden) {
        EXPECT_TRUE(toggle.node->Find(shown)->IsActive());
        EXPECT_FALSE(toggle.node->Find(hidden)->IsActive());
    };
    expect("notReady", "ready"); // correct even before the first frame
    isVideoAvailable = true;
    AdvanceTime(600ms);
    expect("ready", "notReady");
    toggle.SetDisabled();
    expect("notReady", "ready");
}

TEST_F(RewardWidgetsTest, ResourceWidgetCountsToNewAmount) {
    auto& widget = Build<ResourceWidget>(R"(<ResourceWidget with="Button" tap="OnCurrencyClicked">
        <Text name="CurrencyLabel"/><Image name="Icon"/></ResourceWidget>)");
    Give(coins, 1000);
    widget.Init(coins);
    EXPECT_EQ(TextOf(*widget.node, "CurrencyLabel"), "1000");
    EXPECT_EQ(widget.node->Find("Icon")->ChildCount(), 1);

    Give(tea, 5);
    AdvanceTime(100ms);
    EXPECT_EQ(widget.GetCurrentRenderedAmount(), 1000);
    Give(coins, 250);
    AdvanceTime(400ms);
    const int shownMidway = widget.GetCurrentRenderedAmount();
    EXPECT_GT(shownMidway, 1000);
    EXPECT_LT(shownMidway, 1250);
    Give(coins, -1250); // restarts the one-second animation at the number that is shown now
    AdvanceTime(800ms);
    EXPECT_GT(widget.GetCurrentRenderedAmount(), 0);
    AdvanceTime(300ms);
    EXPECT_EQ(TextOf(*widget.node, "CurrencyLabel"), "0");

    widget.node->SetActive(false);
    Give(coins, 70);
    widget.node->SetActive(true);
    EXPECT_EQ(TextOf(*widget.node, "CurrencyLabel"), "70");
    Give(coins, 5);
    AdvanceTime(1100ms);
    EXPECT_EQ(TextOf(*widget.node, "CurrencyLabel"), "75");

    std::string opened;
    ResourceWidget::Shops = {{coins, [&] { opened += "coins "; }}};
    Tap({600, 600});
    widget.Init(tea);
    Tap({600, 600});
    ResourceWidget::Shops.clear();
    EXPECT_EQ(opened, "coins ");

    const platform::LogRecorder log;
    widget.Init(99);
    EXPECT_EQ(log.Count("cannot init resource widget with etid 99 missing Resource component"), 1);
}

TEST_F(RewardWidgetsTest, AmountWidgetUpdatesAfterCommands) {
    auto& widget = Build<GemAmountWidget>(R"(<GemAmountWidget><Text name="gemAmountLabel"/></GemAmountWidget>)");
    engine.Step();
    EXPECT_EQ(TextOf(*widget.node, "gemAmountLabel"), "0");
    Give(gems, 1234);
    EXPECT_EQ(TextOf(*widget.node, "gemAmountLabel"), "1234");
}

TEST_F(RewardWidgetsTest, CurrencyButtonShowsRequirement) {
    auto& price = Build<CurrencyButton>(
        R"(<CurrencyButton><Text name="CurrencyLabel"/><Node name="IconContainer"/></CurrencyButton>)");
    game::Requirement cost;
    cost.set_requirement_type(game::ResourceRequirement);
    cost.set_check_subject_id(coins);
    cost.set_check_amount(1500);
    price.SetCurrency(cost);
    EXPECT_EQ(TextOf(*price.node, "CurrencyLabel"), "1,500");
    cost.set_requirement_type(game::FlagRequirement);
    cost.set_check_amount(2);
    price.SetCurrency(cost);
    EXPECT_EQ(price.AmountRequired(), 1500);
}

TEST_F(RewardWidgetsTest, RewardLineItemShowsGrant) {
    auto& line = Build<RewardLineItem>(R"(<RewardLineItem><Node name="Container">
        <Text name="QuantityLabel"/><Image name="IconContainer"/>
        <Node name="DiscountContainer"><Text name="DiscountLabel"/></Node>
        <Node name="TimerContainer"><Text name="TimerLabel"/></Node></Node></RewardLineItem>)");
    const auto text = [](std::string_view key, const char* amount) {
        return Loc::alize(game::General, key, {{"amount", amount}});
    };
    templates->Add(table, "e_table", R"({"lootTable": {"rolls": [
        {"outcomes": [{"grants": [{"grantType": "ResourceGrant", "grantSubjectId": 7, "grantAmount": 99}]}]},
        {"rollCount": 1, "outcomes": [
            {"grants": [{"grantType": "ResourceGrant", "grantSubjectId": 7, "grantAmount": 5}]},
            {"grants": [{"grantType": "ResourceGrant", "grantSubjectId": 7, "grantAmount": 20}]}]}]}})");
    struct {
        game::GrantType type;
        int subject, amount;
        std::string quantity, timer, discount;
    } cases[] = {{game::ResourceGrant, coins, 1500, text("reward_amount", "1,500"), "", ""},
                 {game::ExpiringResourceGrant, coins, 3, text("reward_amount", "3"), "90:00", ""},
                 {game::DiscountedResourceGrant, coins, 30, "", "90:00",
                  Loc::alize(game::General, "percentage_off", {{"num", "30"}})},
                 {game::ExtendAdFreeGrant, 0, 90, text("hour_amount", "1"), "", ""},
                 {game::LootTableGrant, table, 1, text("reward_amount", "20"), "", ""}};
    for (const auto& c : cases) {
        SCOPED_TRACE(game::GrantType_Name(c.type));
        auto grant = Grant(c.type, c.subject, c.amount);
        grant.set_expiring_seconds(5400);
        line.Render(grant);
        const auto shown = [&](const char* container, const char* label) {
            return line.node->Find(container)->IsActive() ? TextOf(*line.node, label) : "";
        };
        EXPECT_EQ(shown("Container", "QuantityLabel"), c.quantity);
        EXPECT_EQ(shown("TimerContainer", "TimerLabel"), c.timer);
        EXPECT_EQ(shown("DiscountContainer", "DiscountLabel"), c.discount);
    }
    line.Render(Grant(game::LootTableGrant, tea, 1));
    EXPECT_FALSE(line.node->Find("Container")->IsActive()) << "the record has no loot table";
}

TEST_F(RewardWidgetsTest, FlyUpTextsPlayOneAfterAnother) {
    const platform::LogRecorder log;
    const auto shown = FlyUpText::Play(
        {Grant(game::ResourceGrant, coins, 1234), Grant(game::CounterGrant, 0, 1), Grant(game::ResourceGrant, tea, 2)},
        200ms);
    AdvanceTime(100ms);
    EXPECT_EQ(DialogCanvas().GetAllBelow<FlyUpText>().size(), 0u);
    AdvanceTime(600ms);
    EXPECT_EQ(TextOf(DialogCanvas(), "CurrencyAmount"), "x1,234");
    AdvanceTime(600ms);
    EXPECT_EQ(DialogCanvas().GetAllBelow<FlyUpText>().size(), 0u);
    EXPECT_EQ(log.Count("Unhandled grant type: CounterGrant"), 1);
    EXPECT_FALSE(shown.IsReady());
    AdvanceTime(1200ms);
    EXPECT_TRUE(shown.IsReady());
}

TEST_F(RewardWidgetsTest, FlyUpTextFormatsAdFreeTime) {
    struct {
        int minutes;
        const char *key, *amount;
    } cases[] = {{30, "add_free_duration_minutes", "30"},
                 {180, "add_free_duration_hours", "3"},
                 {1440, "add_free_duration_day", "1"},
                 {4320, "add_free_duration_days", "3"}};
    for (const auto& c : cases) {
        WrapErrors(FlyUpText::Play(KnownETs::AdFreeResource, c.minutes));
        EXPECT_EQ(TextOf(DialogCanvas(), "CurrencyAmount"), Loc::alize(game::Shop, c.key, {{"amount", c.amount}}));
        AdvanceTime(1100ms);
    }
}

TEST_F(RewardWidgetsTest, DooberMovesIconToTarget) {
    auto& places = Build<platform::OpacityGroup>(R"(<OpacityGroup><Node node="from" size="10x10" at="bottom left"/>
        <Image node="to" size="10x10" at="top right" with="Button"/></OpacityGroup>)");
    platform::Node &from = *places.node->Find("from"), &to = *places.node->Find("to");
    const auto arrived = Doober::Spawn(from, to, true, coins);
    const platform::Ref doober = DialogCanvas().GetBelow<Doober>();
    ASSERT_TRUE(doober);
    EXPECT_EQ(doober->node->WorldPosition(), from.WorldPosition());
    AdvanceTime(900ms);
    EXPECT_FALSE(arrived.IsReady());
    AdvanceTime(50ms);
    EXPECT_TRUE(arrived.IsReady());
    EXPECT_TRUE(doober);
    AdvanceTime(100ms);
    EXPECT_FALSE(doober);

    const auto carried = Doober::SpawnClone(to, from, true);
    const platform::Node* copy = DialogCanvas().GetBelow<Doober>()->node->Find("to");
    ASSERT_TRUE(copy);
    EXPECT_FALSE(copy->Get<platform::Button>()) << "the flying copy must not be a button";
    AdvanceTime(500ms);
    EXPECT_TRUE(carried.IsReady());
}

} // namespace client
