#include "lobby/carousel/LobbyCarouselView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/input/Hits.h"
#include "platform/input/Input.h"
#include "state/experiments/ExperimentManager.h"
#include "state/LivePlayer.h"
#include "ui/DialogAnimations.h"
#include "ui/places/HomeCards.h"
#include "ui/UIManager.h"

namespace client {

using platform::Node;

namespace {
constexpr platform::Seconds reactionTime(1); // time that players need to notice that the carousel has moved
const platform::ListJump centred{.scrollerOffset = .5f, .cellOffset = .5f, .useSpacing = false};
} // namespace

void LobbyCarouselView::Describe(platform::Description& d) {
    d.Bind<&LobbyCarouselView::carouselScroller, &LobbyCarouselView::scroller, &LobbyCarouselView::newScrollerContainer,
           &LobbyCarouselView::oldScrollerContainer, &LobbyCarouselView::loneCardContainer,
           &LobbyCarouselView::dotsContainer, &LobbyCarouselView::templates, &LobbyCarouselView::dotTemplate,
           &LobbyCarouselView::carouselItemWidth>();
    d.Optional<&LobbyCarouselView::timeToAutoScrollFirst, &LobbyCarouselView::timeToAutoScroll>();
}

void LobbyCarouselView::Init() {
    isPaged = GetExperimentVariant(ExperimentNames::LobbyUi01) > 0;
    dotTemplate->node->SetActive(false);
    carouselScroller->SetDelegate(*this, *this);
    carouselScroller->OnScrolled = [this] { SetActiveCarouselDot(); };
    carouselScroller->OnDragBegin = [this] { StopAutoScroll(); };
    carouselScroller->OnDragFinished = [this] { RestartAutoScroll(); };
    scroller->SetDataSource(*this);
    scroller->scrolled.Add(*this, &LobbyCarouselView::SetActiveCarouselDot);
    scroller->GetScrollView().dragStarted.Add(*this, [this] { StopAutoScroll(); });
    scroller->GetScrollView().dragEnded.Add(*this, [this] { RestartAutoScroll(); });

    platform::Input::Get().beforePress.Add(*this, &LobbyCarouselView::OnPressing);
    HomeEntries::Get().changed.Add(*this, &LobbyCarouselView::ReloadIfNeeded);
    GameState::Player->events.On<game::ConsumablePurchasedModelEvent>(*this, [this](const auto&) { ReloadData(); });
    ReloadData();
}

void LobbyCarouselView::ReloadIfNeeded() {
    if (HomeEntries::Get().isTutorialRunning() || platform::Input::Get().IsAnyPointerDown()) return;
    if (HomeEntries::Get().FindAllVisible<HomeCard>() == visibleEntries) return;
    ReloadData();
    IgnoreTapsOnChange(*node); // ignore a tap that was meant for the previous card at this position
}

CarouselScrollerItem* LobbyCarouselView::TemplateOf(const HomeEntry& entry) {
    const auto [cached, isNew] = loadedCardTemplates.try_emplace(&entry);
    if (isNew) {
        Node* card = platform::Assets::Get().Create(entry.layout, templates.Get());
        if (card) cached->second = card->GetOrAdd<CarouselScrollerItem>();
        if (cached->second) {
            cached->second->cellIdentifier = entry.layout;
            card->SetAnchors({.5f, .5f}, {.5f, .5f});
        } else {
            logger.Error("no card at path {}", entry.layout);
        }
    }
    return cached->second.Get();
}

void LobbyCarouselView::ReloadData() {
    visibleEntries = HomeEntries::Get().FindAllVisible<HomeCard>();
    if (visibleEntries.empty()) logger.Info("Found zero Requested ListItem Types, carousel will be empty!");
    cards.clear();
    for (const HomeEntry* entry : visibleEntries)
        if (TemplateOf(*entry)) cards.push_back(entry);
    autoScrollTimer = timeToAutoScrollFirst;
    const bool isHidden =
        cards.empty() || (isPaged && cards.size() <= 2 && GetExperimentVariant(ExperimentNames::FtueTweaks01) > 0);
    node->SetActive(!isHidden);
    if (!isHidden) ShowCards();
}

void LobbyCarouselView::ShowCards() {
    for (Node* old : loneCardContainer->Children()) Destroy(old);
    const bool hasSingleCard = cards.size() == 1;
    loneCardContainer->SetActive(hasSingleCard);
    newScrollerContainer->SetActive(!hasSingleCard && isPaged);
    oldScrollerContainer->SetActive(!hasSingleCard && !isPaged);
    if (hasSingleCard)
        ConnectRefresh(*Copy(*TemplateOf(*cards.front())->node, loneCardContainer.Get()).Get<CarouselScrollerItem>());
    else
        OpenAtHighestRank();
    UpdateDots();
}

void LobbyCarouselView::OpenAtHighestRank() {
    auto ranks = HomeCards::Get().Ranks();
    const auto rankOf = [&](const HomeEntry* card) { return ranks[card]; };
    const int highestRanked = int(std::ranges::max_element(cards, {}, rankOf) - cards.begin());
    if (isPaged) {
        carouselScroller->Reload();
        carouselScroller->ScrollToItem(highestRanked, true, true);
    } else {
        node->Root().LayoutNow(); // a list that was just created has no size until the layout is computed
        scroller->ReloadData();
        scroller->JumpToDataIndex(highestRanked, centred);
    }
}

CarouselScrollerItem& LobbyCarouselView::ConnectRefresh(CarouselScrollerItem& card) {
    card.OnRefreshNeeded = [self = platform::Ref(this)] {
        if (self) self->ReloadData();
    };
    return card;
}

CarouselScrollerItem& LobbyCarouselView::GetItem(CarouselScroller& carousel, int index) {
    return ConnectRefresh(carousel.RecycleOrCreateItem(*TemplateOf(*cards[size_t(index)])));
}

platform::ListCell* LobbyCarouselView::GetCellView(platform::RecyclingList& list, int dataIndex, int) {
    return &ConnectRefresh(
        dynamic_cast<CarouselScrollerItem&>(list.GetCellView(*TemplateOf(*cards[size_t(dataIndex)]))));
}

// --- The dots below the carousel

void LobbyCarouselView::UpdateDots() {
    dotsContainer->SetActive(cards.size() > 1);
    while (dotInstances.size() < cards.size())
        dotInstances.emplace_back(Copy(*dotTemplate->node, dotTemplate->node->Parent()).Get<CarouselDot>());
    for (size_t i = 0; i < dotInstances.size(); ++i) dotInstances[i]->node->SetActive(i < cards.size());
    SetActiveCarouselDot();
}

int LobbyCarouselView::MiddleIndex() { return isPaged ? carouselScroller->MiddleIndex() : scroller->MiddleDataIndex(); }

void LobbyCarouselView::SetActiveCarouselDot() {
    const int middle = MiddleIndex();
    for (size_t i = 0; i < dotInstances.size(); ++i) dotInstances[i]->Toggle(int(i) == middle);
}

// --- Automatic scrolling

void LobbyCarouselView::RestartAutoScroll() {
    autoScrollEnabled = true;
    autoScrollTimer = timeAfterTouch;
}

void LobbyCarouselView::OnPressing(platform::Vec2 position) {
    autoScrollTimer = timeAfterTouch; // any touch on the screen delays the next automatic step
    if (platform::MainLoop::Get().RealTime() - std::exchange(lastAutoScrollTime, platform::Seconds(-10)) > reactionTime)
        return;
    const Node* touchedNode = platform::TopNodeAt(position);
    if (touchedNode && touchedNode->IsWithin(*node)) scroller->JumpToDataIndex(previousCard, centred);
}

void LobbyCarouselView::OnFrame() {
    if (!autoScrollEnabled || cards.size() <= 2 || platform::Input::Get().IsAnyPointerDown()) return;
    if (ServiceLocator::UI->IsDialogOpen() || HomeEntries::Get().isTutorialRunning())
        return; // do not scroll while the player cannot see or use the cards
    autoScrollTimer -= float(platform::MainLoop::Get().FrameDelta().count());
    if (autoScrollTimer > 0) return;
    autoScrollTimer = timeToAutoScroll;
    AdvanceAutomatically();
}

void LobbyCarouselView::AdvanceAutomatically() {
    const int shownIndex = MiddleIndex();
    if (shownIndex < 0 || HomeCards::Get().Ranks()[cards[size_t(shownIndex)]] >= HomeCards::Claimable)
        return; // stay at a new game, or at a card with a reward to claim
    if (isPaged) return carouselScroller->AdvanceAutomatically();
    lastAutoScrollTime = platform::MainLoop::Get().RealTime();
    previousCard = shownIndex;
    scroller->SnapTo((shownIndex + 1) % int(cards.size()));
}

} // namespace client
