#include "game/GameTest.h"
#include "platform/input/Input.h"
#include "ui/places/HomeCards.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

namespace {

std::string tappedLetters; // the letter of each card that was tapped, in order

struct LetterCard : CarouselScrollerItem, platform::PointerClickHandler {
    static void Describe(platform::Description& d) { CarouselScrollerItem::Describe(d); }
    virtual char Letter() const = 0;
    void OnCreated() override { node->SetSize({1080, 430}); }
    void OnPointerClick(platform::PointerEvent&) override { tappedLetters += Letter(); }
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
        tappedLetters.clear();
        AddCard<CardA>('A');
        AddCard<CardB>('B');
        AddCard<CardC>('C');
        Open();
    }
    template <class Card> void AddCard(char letter) {
        const auto place = HomeCard(int(HomeCard::End) + letter);
        HomeEntries::Get().AddEntry<Card>(place, fmt::format("Test/{}", letter));
        HomeCards::Get().SetRank(place, [this, letter] { return ranks[letter]; });
    }
    void Open() {
        WrapErrors(ServiceLocator::UI->LoadScene(UIManager::HomeScene));
        RunUntilIdle();
    }
    /// Taps the card in the middle of the carousel.
    void TapMiddleCard() {
        const auto corners = driver.Find("carouselScroller")->WorldCorners();
        auto& input = platform::Input::Get();
        input.Press(0, engine->WorldToScreen((corners[0] + corners[2]) * .5f));
        driver.Wait(platform::Seconds(.1));
        input.Release(0);
        RunUntilIdle();
    }

    std::map<char, double> ranks{{'A', .5}, {'B', .7}, {'C', .6}};
};

TEST_F(LobbyCarouselTest, OpensAtCardWithHighestRank) {
    TapMiddleCard();
    ranks = {{'A', .5}, {'B', HomeCards::Inactive}, {'C', .6}};
    Open();
    TapMiddleCard();
    EXPECT_EQ(tappedLetters, "BC");
}

TEST_F(LobbyCarouselTest, TapRightAfterAutoScrollHitsPreviousCard) {
    const auto& carousel = *driver.Find("carouselScroller")->Get<CarouselScroller>();
    const int before = carousel.MiddleIndex();
    for (int i = 0; i < 800 && carousel.MiddleIndex() == before; ++i) driver.Wait(platform::Seconds(.05));
    EXPECT_NE(carousel.MiddleIndex(), before) << "the carousel must move to the next card";
    TapMiddleCard();
    EXPECT_EQ(tappedLetters, "B");
    driver.Wait(platform::Seconds(15));
    TapMiddleCard();
    EXPECT_EQ(tappedLetters, "BB") << "the carousel pauses after a touch";
}

TEST_F(LobbyCarouselTest, DoesNotScrollAwayFromClaimableReward) {
    for (const bool hasClaimableReward : {true, false}) {
        ranks = {{'A', .5}, {'B', hasClaimableReward ? HomeCards::Claimable : .7}, {'C', .6}};
        Open();
        std::set<int> cards;
        const auto& carousel = *driver.Find("carouselScroller")->Get<CarouselScroller>();
        for (int i = 0; i < 60; ++i) {
            driver.Wait(platform::Seconds(1));
            cards.insert(carousel.MiddleIndex());
        }
        EXPECT_EQ(cards.size() == 1, hasClaimableReward);
    }
}

} // namespace client
