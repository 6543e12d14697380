#pragma once

#include "ui/places/HomeEntries.h"
#include "ui/widgets/CarouselDot.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

/// The strip of cards at home. It goes round, moves on by itself, and has a dot for each card. A card that stands alone
/// does not move.
class LobbyCarouselView : public platform::Component,
                          public ICarouselScrollerDelegate,
                          public platform::ListDataSource {
public:
    static void Describe(platform::Description& d);
    void Init();
    /// Shows everything anew.
    void ReloadData();

private:
    void OnFrame() override;
    void ReloadIfNeeded();
    /// The card's template, made when it is first wanted; null when its layout is broken.
    CarouselScrollerItem* TemplateOf(const HomeEntry& entry);
    void LoadStrip();
    /// At the card that the player has most from.
    void OpenAtNearest();
    void UpdateDots();
    void SetActiveCarouselDot();
    int MiddleIndex();
    void Follow();
    void TurnByItself();
    void HoldStill() { autoScrollEnabled = false; }
    /// He is busy. Whoever presses means the card that he has seen, also when it has just begun to go.
    void OnPressing(platform::Vec2 at);

    int GetItemCount() override { return int(cards.size()); }
    CarouselScrollerItem& GetItem(CarouselScroller& strip, int index) override;
    int GetNumberOfCells(platform::RecyclingList&) override { return int(cards.size()); }
    float GetCellViewSize(platform::RecyclingList&, int) override { return carouselItemWidth; }
    platform::ListCell* GetCellView(platform::RecyclingList& list, int dataIndex, int) override;
    CarouselScrollerItem& Prepare(CarouselScrollerItem& card);

    platform::Ref<CarouselScroller> carouselScroller;
    platform::Ref<platform::RecyclingList> scroller; // for players who have the older look
    platform::Ref<platform::Node> newScrollerContainer, oldScrollerContainer, loneCardContainer, dotsContainer,
        templates;
    platform::Ref<CarouselDot> dotTemplate;
    float carouselItemWidth = 0;
    float timeToAutoScrollFirst = 8, timeToAutoScroll = 6, timeAfterTouch = 20; // seconds

    std::vector<const HomeEntry*> requested, cards; // as asked for; of those, the ones that can be shown
    std::map<const HomeEntry*, platform::Ref<CarouselScrollerItem>> loadedCardTemplates;
    std::vector<platform::Ref<CarouselDot>> dotInstances;
    bool isPaged = false, autoScrollEnabled = true;
    float autoScrollTimer = 0;
    int cardBefore = 0; // the last step of the older look by itself
    platform::Seconds steppedAt{-10};
};

} // namespace client
