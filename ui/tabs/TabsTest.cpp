#include "platform/core/Log.h"
#include "platform/widgets/WidgetTest.h"
#include "state/TestHook.h"
#include "ui/tabs/RewardPassTabContent.h"
#include "ui/tabs/ShopTabButton.h"
#include "ui/tabs/TabContainer.h"
#include "ui/tabs/TabOrderController.h"
#include "ui/TestLayouts.h"

namespace client {

using platform::Node;
using platform::Ref;

namespace {

struct NewsPage : BaseHomeTabContent {
    static void Describe(platform::Description& d) { BaseHomeTabContent::Describe(d); }
    int subscriptions = 0;
    std::string source;
    void Display(const std::string& from) override {
        source = from;
        BaseHomeTabContent::Display(from);
    }
    void Subscribe() override {
        BaseHomeTabContent::Subscribe();
        ++subscriptions;
    }
    void Unsubscribe() override { subscriptions = 0; }
    Node* Loaded() const { return loadedAsset.Get(); }
};

} // namespace

class TabsTest : public platform::WidgetTest {
protected:
    TabsTest() {
        platform::RegisterComponent<NewsPage>();
        platform::RegisterComponent<TabButton>();
        platform::RegisterComponent<TabContent>();
        layouts.Write("News", "<Node/>");
        const auto button = [](std::string name) {
            return fmt::format(R"(
                <TabButton with="Button" name="TabButtons" node="{0}" TabName="{0}" Contents="{0}Page" tap="OnClicked">
                  <Node name="ActiveState"/>
                  <Node name="InactiveState"/>
                  <Node name="NewBadgeContainer"/>
                  <Node name="NumberBadgeContainer"/>
                </TabButton>)",
                               name);
        };
        tabs = layouts.Create<TabContainer>("<TabContainer>" + button("home") + button("news") + button("shop") + R"(
              <TabContent node="homePage"/>
              <NewsPage node="newsPage" assetPath="News"/>
              <TabContent node="shopPage"/>
            </TabContainer>)",
                                            screen);
    }
    TabButton& Tab(const char* name) { return *tabs->node->Find(name)->Get<TabButton>(); }
    /// Returns the names of the pages that are shown.
    std::string ShownPages() {
        std::string shown;
        for (const TabContent* page : tabs->node->GetAllBelow<TabContent>())
            if (page->node->IsActive()) shown += page->node->Name() + " ";
        return shown;
    }

    TestLayouts layouts;
    Ref<TabContainer> tabs;
};

TEST_F(TabsTest, OneTabShowsItsPage) {
    tabs->Init({}, "lobby");
    EXPECT_EQ(ShownPages(), "homePage ");
    Tab("news").OnClicked();
    EXPECT_EQ(ShownPages(), "newsPage ");
    EXPECT_TRUE(Tab("news").IsActive());
    EXPECT_FALSE(Tab("home").IsActive());
    auto& page = *tabs->node->Find("newsPage")->Get<NewsPage>();
    EXPECT_EQ(page.source, "lobby");

    const Ref<Node> loaded = page.Loaded();
    EXPECT_TRUE(loaded);
    tabs->RefreshActiveTab();
    EXPECT_EQ(page.Loaded(), loaded.Get());
    EXPECT_EQ(page.subscriptions, 1);
    tabs->Init("home");
    EXPECT_EQ(ShownPages(), "newsPage ") << "the active tab stays";

    const platform::LogRecorder log;
    tabs->SetTabActive("cellar");
    EXPECT_EQ(log.Count("Unknown tab name cellar"), 1);
    tabs->TearDown();
    EXPECT_EQ(ShownPages(), "");
    EXPECT_EQ(page.subscriptions, 0);
}

TEST_F(TabsTest, ForcedOverriddenAndLockedTabsDoNotOpen) {
    tabs->Init();
    tabs->SetForceClickTabButton(Tab("news"));
    Tab("shop").OnClicked();
    EXPECT_EQ(ShownPages(), "homePage ");
    Tab("news").OnClicked();
    EXPECT_EQ(ShownPages(), "newsPage ");

    tabs->SetForceClickTabButton({});
    std::string clicked;
    Tab("shop").ClickOverrideHandler = [&](TabButton& tab) { clicked = tab.TabName; };
    Tab("shop").OnClicked();
    EXPECT_EQ(clicked, "shop");
    EXPECT_EQ(ShownPages(), "newsPage ");

    bool wasToggled = false;
    Tab("shop").OnToggled.Add(*tabs, [&](bool) { wasToggled = true; });
    Tab("shop").SetFeature(7); // a feature that is not unlocked
    tabs->RefreshTabStates();
    EXPECT_FALSE(Tab("shop").node->IsActive());
    EXPECT_FALSE(wasToggled);
}

TEST_F(TabsTest, ShopTabOpensShopAndRewardPassReportsViews) {
    platform::RegisterComponent<ShopTabButton>();
    platform::RegisterComponent<RewardPassTabContent>();
    auto& bar = layouts.Create<TabContainer>(R"(<TabContainer>
          <TabButton name="TabButtons" TabName="pass" Contents="passPage" with="Button" tap="OnClicked">
            <Node name="ActiveState"/><Node name="InactiveState"/></TabButton>
          <ShopTabButton name="TabButtons" node="shopTab" TabName="shop" with="Button" tap="OnClicked">
            <Node name="ActiveState"/><Node name="InactiveState"/></ShopTabButton>
          <RewardPassTabContent node="passPage"/>
        </TabContainer>)",
                                             screen);
    static std::string events;
    events.clear();
    const game::TestHook shop(game::FeatureHooks::OpenShop,
                              [](game::ShoppingContext) -> platform::Task<game::ShopPurchaseResult> {
                                  events += "shop ";
                                  co_return game::ShopPurchaseResult();
                              });
    RewardPassTabContent::LogViewUI = [&](const std::string& source) { events += source + " "; };
    bar.Init({}, "lobby");
    bar.node->Find("shopTab")->Get<TabButton>()->OnClicked();
    RewardPassTabContent::LogViewUI = nullptr;
    EXPECT_EQ(events, "lobby shop ");
    EXPECT_EQ(bar.ActiveTab()->TabName, "pass");
}

TEST_F(TabsTest, BadgeShowsNewOrNumber) {
    const struct {
        bool isNew;
        int count;
        bool showsNew, showsNumber;
    } cases[] = {{true, 5, true, false}, {false, 5, false, true}, {false, 0, false, false}};
    for (const auto& c : cases) {
        Tab("home").SetBadge(c.isNew, c.count);
        EXPECT_EQ(Tab("home").node->Find("NewBadgeContainer")->IsActive(), c.showsNew);
        EXPECT_EQ(Tab("home").node->Find("NumberBadgeContainer")->IsActive(), c.showsNumber);
    }
}

TEST_F(TabsTest, ReordersTabsByState) {
    auto& controller = layouts.Create<TabOrderController>(R"(
        <TabOrderController states="evening">
          <Node node="tea"/>
          <Node node="news" in="TabOrderController:evening"/>
          <Node node="shop" in="TabOrderController:evening"/>
        </TabOrderController>)",
                                                          screen);
    controller.ReOrderTabs("evening");
    std::string order;
    for (const Node* tab : controller.node->Children()) order += tab->Name() + " ";
    EXPECT_EQ(order, "news shop tea ");
}

} // namespace client
