#pragma once

#include "ui/places/HomeEntries.h"
#include "ui/widgets/CarouselDot.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

/// The carousel of cards on the home screen, with a dot for each card.
class LobbyCarouselView : public platform::Component,
                          public ICarouselScrollerDelegate,
                          public platform::ListDataSource {
public:
    static void Describe(platform::Description& d);
    void Init();
    /// Rebuilds all cards, and scrolls to the one with the highest rank.
    void ReloadData();

private:
    void OnFrame() override;
    void ReloadIfNeeded();
    /// Returns the template from which the entry's card is copied; null if the card's layout is invalid.
    CarouselScrollerItem* TemplateOf(const HomeEntry& entry);
    void ShowCards();
    /// Scrolls the carousel to the card with the highest rank in HomeCards.
    void OpenAtHighestRank();
    void UpdateDots();
    void SetActiveCarouselDot();
    int MiddleIndex();
    void RestartAutoScroll();
    void AdvanceAutomatically();
    void StopAutoScroll() { autoScrollEnabled = false; }
    /// Called for every touch on the screen. Delays the next automatic step. If the player touches the carousel just
    /// after an automatic step, scrolls back.
    void OnPressing(platform::Vec2 position);

    int GetItemCount() override { return int(cards.size()); }
    CarouselScrollerItem& GetItem(CarouselScroller& carousel, int index) override;
    int GetNumberOfCells(platform::RecyclingList&) override { return int(cards.size()); }
    float GetCellViewSize(platform::RecyclingList&, int) override { return carouselItemWidth; }
    platform::ListCell* GetCellView(platform::RecyclingList& list, int dataIndex, int) override;
    CarouselScrollerItem& ConnectRefresh(CarouselScrollerItem& card);

    platform::Ref<CarouselScroller> carouselScroller;
    /// The older design of the carousel, used while the experiment LobbyUi01 is off.
    platform::Ref<platform::RecyclingList> scroller;
    platform::Ref<platform::Node> newScrollerContainer, oldScrollerContainer, loneCardContainer, dotsContainer,
        templates;
    platform::Ref<CarouselDot> dotTemplate;
    float carouselItemWidth = 0;
    float timeToAutoScrollFirst = 8, timeToAutoScroll = 6, timeAfterTouch = 20; // in seconds

    /// `cards` holds those visible entries whose layout could be loaded.
    std::vector<const HomeEntry*> visibleEntries, cards;
    std::map<const HomeEntry*, platform::Ref<CarouselScrollerItem>> loadedCardTemplates;
    std::vector<platform::Ref<CarouselDot>> dotInstances;
    bool isPaged = false, autoScrollEnabled = true;
    float autoScrollTimer = 0;
    /// Index of the card that was shown before the last automatic step.
    int previousCard = 0;
    platform::Seconds lastAutoScrollTime{-10};
};

} // namespace client
