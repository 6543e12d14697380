#include "game/GameTest.h"
#include "platform/input/Input.h"
#include "ui/places/HomeCards.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

namespace {

std::string tapped; // the letter of each card that was tapped, in order

struct LetterCard : CarouselScrollerItem, platform::PointerClickHandler {
    static void Describe(platform::Description& d) { CarouselScrollerItem::Describe(d); }
    virtual char Letter() const = 0;
    void OnCreated() override { node->SetSize({1080, 430}); }
    void OnPointerClick(platform::PointerEvent&) override { tapped += Letter(); }
};
struct CardA : LetterCard {
    char Letter() const override { return 'A'; }
};
struct CardB : LetterCard {
    char Letter() const override { return 'B'; }
};
struct CardC : LetterCard {
    char Letter() const override { return 'C'; }
};

} // namespace

class LobbyCarouselTest : public GameTest {
protected:
    LobbyCarouselTest() {
        Start();
        for (const auto& [card, rank] : HomeCards::Get().Ranks())
            EXPECT_LT(rank, .5) << card->layout << " must rank below the cards of this test";
        tapped.clear();
        AddCard<CardA>('A');
        AddCard<CardB>('B');
        AddCard<CardC>('C');
        Open();
    }
    template <class Card> void AddCard(char letter) {
        const auto place = HomeCard(int(HomeCard::End) + letter);
        HomeEntries::Get().Show<Card>(place, fmt::format("Test/{}", letter));
        HomeCards::Get().Rank(place, [this, letter] { return ranks[letter]; });
    }
    void Open() {
        WrapErrors(ServiceLocator::UI->LoadScene(UIManager::HomeScene));
        RunUntilIdle();
    }
    /// Taps the card in the middle of the carousel.
    void TapStrip() {
        const auto corners = driver.Find("carouselScroller")->WorldCorners();
        auto& input = platform::Input::Get();
        input.Press(0, engine->WorldToScreen((corners[0] + corners[2]) * .5f));
        driver.Wait(platform::Seconds(.1));
        input.Release(0);
        RunUntilIdle();
    }

    std::map<char, double> ranks{{'A', .5}, {'B', .7}, {'C', .6}};
};

TEST_F(LobbyCarouselTest, OpensAtWhatIsNearest) {
    TapStrip();
    ranks = {{'A', .5}, {'B', HomeCards::Inactive}, {'C', .6}};
    Open();
    TapStrip();
    EXPECT_EQ(tapped, "BC");
}

TEST_F(LobbyCarouselTest, ATapMeansTheCardThatWasThereWhenTheFingerSetOut) {
    const auto& strip = *driver.Find("carouselScroller")->Get<CarouselScroller>();
    const int before = strip.MiddleIndex();
    for (int i = 0; i < 800 && strip.MiddleIndex() == before; ++i) driver.Wait(platform::Seconds(.05));
    EXPECT_NE(strip.MiddleIndex(), before) << "the carousel must move to the next card";
    TapStrip();
    EXPECT_EQ(tapped, "B");
    driver.Wait(platform::Seconds(15));
    TapStrip();
    EXPECT_EQ(tapped, "BB") << "the carousel pauses after a touch";
}

TEST_F(LobbyCarouselTest, DoesNotTurnAwayFromWhatWaits) {
    for (const bool isWaiting : {true, false}) {
        ranks = {{'A', .5}, {'B', isWaiting ? HomeCards::Claimable : .7}, {'C', .6}};
        Open();
        std::set<int> cards;
        const auto& strip = *driver.Find("carouselScroller")->Get<CarouselScroller>();
        for (int i = 0; i < 60; ++i) {
            driver.Wait(platform::Seconds(1));
            cards.insert(strip.MiddleIndex());
        }
        EXPECT_EQ(cards.size() == 1, isWaiting);
    }
}

} // namespace client
