#pragma once

#include "ui/places/HomeEntries.h"
#include "ui/widgets/CarouselDot.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

/// The card strip at home: wraps around, advances by itself, and has a dot for each card. A single card does not move.
class LobbyCarouselView : public platform::Component,
                          public ICarouselScrollerDelegate,
                          public platform::ListDataSource {
public:
    static void Describe(platform::Description& d);
    void Init();
    /// Rebuilds all cards.
    void ReloadData();

private:
    void OnFrame() override;
    void ReloadIfNeeded();
    /// Returns the card's template, created on first use; null if its layout is broken.
    CarouselScrollerItem* TemplateOf(const HomeEntry& entry);
    void LoadStrip();
    /// Opens the strip at the card with the highest rank in HomeCards.
    void OpenAtHighestRank();
    void UpdateDots();
    void SetActiveCarouselDot();
    int MiddleIndex();
    void RestartAutoScroll();
    void AdvanceAutomatically();
    void StopAutoScroll() { autoScrollEnabled = false; }
    /// Delays the next automatic step. If the strip has just moved by itself, jumps back to the card that the player
    /// meant to press.
    void OnPressing(platform::Vec2 at);

    int GetItemCount() override { return int(cards.size()); }
    CarouselScrollerItem& GetItem(CarouselScroller& strip, int index) override;
    int GetNumberOfCells(platform::RecyclingList&) override { return int(cards.size()); }
    float GetCellViewSize(platform::RecyclingList&, int) override { return carouselItemWidth; }
    platform::ListCell* GetCellView(platform::RecyclingList& list, int dataIndex, int) override;
    CarouselScrollerItem& Prepare(CarouselScrollerItem& card);

    platform::Ref<CarouselScroller> carouselScroller;
    platform::Ref<platform::RecyclingList> scroller; // the strip's older look, for players outside the experiment
    platform::Ref<platform::Node> newScrollerContainer, oldScrollerContainer, loneCardContainer, dotsContainer,
        templates;
    platform::Ref<CarouselDot> dotTemplate;
    float carouselItemWidth = 0;
    float timeToAutoScrollFirst = 8, timeToAutoScroll = 6, timeAfterTouch = 20; // seconds

    std::vector<const HomeEntry*> requested, cards; // `cards` lacks those whose layout could not be created
    std::map<const HomeEntry*, platform::Ref<CarouselScrollerItem>> loadedCardTemplates;
    std::vector<platform::Ref<CarouselDot>> dotInstances;
    bool isPaged = false, autoScrollEnabled = true;
    float autoScrollTimer = 0;
    int previousCard = 0; // card before the last automatic step, in the older look
    platform::Seconds lastAutoScroll{-10};
};

} // namespace client
