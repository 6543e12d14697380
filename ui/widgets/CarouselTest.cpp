#include "ui/widgets/Carousel.h"

#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/GameWidgetTest.h"

namespace client {

using namespace std::chrono_literals;

class CarouselTest : public GameWidgetTest {
protected:
    Carousel& BuildPager(const std::string& attributes) {
        auto& pager = Build<Carousel>(fmt::format(R"(<Carousel with="PointerEvents" down="OnPointerDown"
            up="OnPointerUp" drag="OnSwipeOverlayDrag" {}>
            <Node name="Contents" repeat="3"/>
            <CarouselDot name="Dots" repeat="3"><Node name="ActiveState"/><Node name="InactiveState"/></CarouselDot>
            <Node name="BackButton" size="10x10"/><Node name="ForwardButton" size="10x10"/>
        </Carousel>)",
                                                  attributes));
        pager.OnActiveIndexChanged = [this](int index) { events += std::to_string(index); };
        pager.OnAllContentViewed = [this] { events += "!"; };
        pager.Init();
        return pager;
    }
    static int PagesShown(const Carousel& pager) {
        return int(std::ranges::count_if(pager.node->Children(), [](const platform::Node* child) {
            return child->Name() == "Contents" && child->IsActive();
        }));
    }
    std::string events;
};

TEST_F(CarouselTest, ReportsWhenAllPagesWereSeen) {
    auto& pager = BuildPager("");
    pager.ReverseCarousel();
    pager.OnForwardClicked();
    pager.OnForwardClicked();
    pager.OnForwardClicked();
    EXPECT_EQ(events, "02012!") << "only forward steps count";
    EXPECT_EQ(PagesShown(pager), 1);
    EXPECT_TRUE(pager.node->GetAllBelow<CarouselDot>()[2]->node->Find("ActiveState")->IsActive());
}

TEST_F(CarouselTest, StopsAtItsEnds) {
    auto& pager = BuildPager(R"(ShouldLoop="false")");
    pager.OnBackClicked();
    EXPECT_FALSE(pager.node->Find("BackButton")->IsActive());
    for (int i = 0; i < 5; ++i) pager.OnForwardClicked();
    EXPECT_EQ(events, "012!");
    EXPECT_TRUE(pager.node->Find("BackButton")->IsActive());
    EXPECT_FALSE(pager.node->Find("ForwardButton")->IsActive());
}

TEST_F(CarouselTest, OneSwipePerTouch) {
    auto& pager = BuildPager(R"(ManualAnimationSpeed=".3")");
    Press({600, 600});
    MoveTo({400, 600}, 4);
    AdvanceTime(400ms);
    MoveTo({100, 600}, 4);
    EXPECT_EQ(pager.ActiveIndex(), 1);
    Release();
    Press({600, 600});
    MoveTo({900, 600}, 4);
    Release();
    EXPECT_EQ(pager.ActiveIndex(), 0);
}

TEST_F(CarouselTest, CentresPageAfterInterruptedSlide) {
    auto& pager = BuildPager(R"(ManualAnimationSpeed=".3")");
    const auto& first = *pager.node->Find("Contents");
    EXPECT_EQ(PagesShown(pager), 1);
    pager.OnForwardClicked();
    EXPECT_EQ(PagesShown(pager), 2) << "both pages are visible during the transition";
    AdvanceTime(100ms);
    pager.Reset(); // while the first page is still sliding out
    AdvanceTime(500ms);
    EXPECT_EQ(first.AnchoredPosition().x, 0);
    pager.OnForwardClicked();
    AdvanceTime(500ms);
    EXPECT_NE(first.AnchoredPosition().x, 0);
    pager.AdvanceCarousel(true); // automatic steps are not animated, since AutoAnimationSpeed is 0
    pager.AdvanceCarousel(true);
    EXPECT_TRUE(first.IsActive());
    EXPECT_EQ(first.AnchoredPosition().x, 0);
}

TEST_F(CarouselTest, ChangesPagesAutomaticallyWhenNotTouched) {
    auto& pager = BuildPager(R"(DoAutoRotation="true" AutoRotationSpeed="5" AutoRotationInitialDelay="2"
                           AutoRotationDelay="1")");
    AdvanceTime(10s);
    EXPECT_EQ(events, "0") << "no rotation before the carousel is displayed";
    pager.BeginDisplay();
    AdvanceTime(1900ms);
    EXPECT_EQ(events, "0");
    AdvanceTime(200ms);
    EXPECT_EQ(events, "01");
    AdvanceTime(5100ms);
    EXPECT_EQ(events, "012!");
    pager.OnPointerDown();
    AdvanceTime(20s);
    EXPECT_EQ(pager.ActiveIndex(), 2);
    pager.OnPointerUp();
    AdvanceTime(1100ms);
    EXPECT_EQ(pager.ActiveIndex(), 0);
}

/// Builds a carousel. Its markers define five places for cards, 200 units apart.
class CarouselScrollerTest : public GameWidgetTest, public ICarouselScrollerDelegate {
protected:
    CarouselScrollerTest() {
        carousel.SetDelegate(*this, *carousel.node);
        carousel.Reload();
    }
    int GetItemCount() override { return count; }
    CarouselScrollerItem& GetItem(CarouselScroller& scroller, int index) override {
        auto& card =
            scroller.RecycleOrCreateItem(*carousel.node->Find(index % 2 ? "odd" : "even")->Get<CarouselScrollerItem>());
        EXPECT_EQ(card.cellIdentifier, index % 2 ? "odd" : "even");
        return card;
    }
    /// Returns the indices of the visible cards, from left to right.
    std::string ShownIndices() const {
        std::map<float, int> cards;
        for (const auto* card : carousel.node->GetAllBelow<CarouselScrollerItem>()) {
            if (!card->node->IsActive()) continue;
            const auto& group = *card->node->Get<platform::OpacityGroup>();
            if (group.opacity > 0) cards[card->node->AnchoredPosition().x] = card->dataIndex;
            EXPECT_EQ(group.interactable && group.blocksTouches, group.opacity > 0)
                << "exactly the visible cards can be tapped";
        }
        std::string text;
        for (const auto& [x, index] : cards) text += std::to_string(index);
        return text;
    }

    int count = 3;
    CarouselScroller& carousel = Build<CarouselScroller>(R"(<CarouselScroller at="centre" size="1000x400">
        <CarouselScrollerItem node="odd" cellIdentifier="odd" template="" at="centre" size="200x200"/>
        <CarouselScrollerItem node="even" cellIdentifier="even" template="" at="centre" size="200x200"/>
        <Node name="itemPlacementMarkers" self="marker" at="centre" size="1x1" move="-400,0"/>
        <Node name="itemPlacementMarkers" self="marker" at="centre" size="1x1" move="-200,0"/>
        <Node name="itemPlacementMarkers" self="marker" at="centre" size="1x1"/>
        <Node name="itemPlacementMarkers" self="marker" at="centre" size="1x1" move="200,0"/>
        <Node name="itemPlacementMarkers" self="marker" at="centre" size="1x1" move="400,0"/>
    </CarouselScroller>)");
};

TEST_F(CarouselScrollerTest, CardsRepeatEndlessly) {
    EXPECT_EQ(ShownIndices(), "2012") << "cards repeat if there are fewer than places";
    EXPECT_EQ(carousel.MiddleIndex(), 0);
    EXPECT_EQ(carousel.ItemIndex(), 2);
    count = 10;
    carousel.ScrollToItem(4, true, true);
    EXPECT_EQ(ShownIndices(), "3456");
    EXPECT_EQ(carousel.MiddleIndex(), 4);
    carousel.ScrollToItem(8, true, true);
    EXPECT_EQ(ShownIndices(), "7890");
    EXPECT_EQ(carousel.FixIndex(-1), 9);
    EXPECT_EQ(carousel.FixIndex(21), 1);
    EXPECT_LE(carousel.node->GetAllBelow<CarouselScrollerItem>().size(), 2u + 5u + 5u) << "cards must be recycled";
}

TEST_F(CarouselScrollerTest, FlingStopsOnWholeCard) {
    count = 10;
    carousel.ScrollToItem(0, false, true);
    Press({600, 1344});
    MoveTo({580, 1344});
    input.Press(1, {700, 1344}); // a second finger must be ignored
    input.Move(1, {100, 1344});
    MoveTo({500, 1344}, 4); // a short but fast drag, which scrolls by a quarter of the distance between two cards
    EXPECT_EQ(carousel.ItemIndex(), 0);
    Release();
    EXPECT_EQ(carousel.ItemIndex(), 0);
    AdvanceTime(600ms);
    EXPECT_EQ(carousel.ItemIndex(), 1);
    EXPECT_EQ(ShownIndices(), "1234");

    carousel.ScrollToItem(5, false, false);
    AdvanceTime(100ms);
    carousel.ScrollToItem(7, false, true);
    AdvanceTime(600ms);
    EXPECT_EQ(carousel.ItemIndex(), 7) << "the second call must stop the first animation";
}

TEST_F(CarouselScrollerTest, CanBeDraggedAgainAfterBeingHiddenDuringDrag) {
    count = 10;
    int drags = 0;
    carousel.OnDragBegin = [&] { ++drags; };
    for (const bool isHidden : {false, true, true}) {
        const int before = carousel.ItemIndex();
        Press({600, 1344});
        MoveTo({100, 1344}, 4);
        EXPECT_NE(carousel.ItemIndex(), before) << "the carousel must follow the finger";
        carousel.node->SetActive(!isHidden);
        Release();
        carousel.node->SetActive(true);
        AdvanceTime(600ms);
        EXPECT_EQ(ShownIndices().size(), 4u) << "the carousel must stop at a whole card";
    }
    EXPECT_EQ(drags, 3);
}

} // namespace client
