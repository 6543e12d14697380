#include "lobby/carousel/LobbyCarouselView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/input/Hits.h"
#include "platform/input/Input.h"
#include "state/experiments/ExperimentManager.h"
#include "state/LivePlayer.h"
#include "ui/DialogPassage.h"
#include "ui/places/HomeCards.h"
#include "ui/UIManager.h"

namespace client {

using platform::Node;

namespace {
constexpr platform::Seconds timeToNotice(1); // time that players need to notice a new card
const platform::ListJump middle{.scrollerOffset = .5f, .cellOffset = .5f, .useSpacing = false};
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
    carouselScroller->OnDragBegin = [this] { HoldStill(); };
    carouselScroller->OnDragFinished = [this] { RestartAutoScroll(); };
    scroller->SetDataSource(*this);
    scroller->scrolled.Add(*this, &LobbyCarouselView::SetActiveCarouselDot);
    scroller->Scroll().dragStarted.Add(*this, [this] { HoldStill(); });
    scroller->Scroll().dragEnded.Add(*this, [this] { RestartAutoScroll(); });

    platform::Input::Get().pressing.Add(*this, &LobbyCarouselView::OnPressing);
    HomeEntries::Get().changed.Add(*this, &LobbyCarouselView::ReloadIfNeeded);
    GameState::Player->events.On<game::ConsumablePurchasedModelEvent>(*this, [this](const auto&) { ReloadData(); });
    ReloadData();
}

void LobbyCarouselView::ReloadIfNeeded() {
    if (HomeEntries::Get().isLessonRunning() || platform::Input::Get().IsAnyPointerDown()) return;
    if (HomeEntries::Get().FindAllVisible<HomeCard>() == requested) return;
    ReloadData();
    IgnoreTapsOnChange(*node); // another card may lie under the finger now
}

CarouselScrollerItem* LobbyCarouselView::TemplateOf(const HomeEntry& entry) {
    const auto [place, isNew] = loadedCardTemplates.try_emplace(&entry);
    if (isNew) {
        Node* made = platform::Assets::Get().Create(entry.layout, templates.Get());
        if (made) place->second = made->GetOrAdd<CarouselScrollerItem>();
        if (place->second) {
            place->second->cellIdentifier = entry.layout;
            made->SetAnchors({.5f, .5f}, {.5f, .5f});
        } else {
            logger.Error("no card at path {}", entry.layout);
        }
    }
    return place->second.Get();
}

void LobbyCarouselView::ReloadData() {
    requested = HomeEntries::Get().FindAllVisible<HomeCard>();
    if (requested.empty()) logger.Info("Found zero Requested ListItem Types, carousel will be empty!");
    cards.clear();
    for (const HomeEntry* entry : requested)
        if (TemplateOf(*entry)) cards.push_back(entry);
    autoScrollTimer = timeToAutoScrollFirst;
    const bool isHidden =
        cards.empty() || (isPaged && cards.size() <= 2 && GetExperimentVariant(ExperimentNames::FtueTweaks01) > 0);
    node->SetActive(!isHidden);
    if (!isHidden) LoadStrip();
}

void LobbyCarouselView::LoadStrip() {
    for (Node* old : loneCardContainer->Children()) Destroy(old);
    const bool isAlone = cards.size() == 1;
    loneCardContainer->SetActive(isAlone);
    newScrollerContainer->SetActive(!isAlone && isPaged);
    oldScrollerContainer->SetActive(!isAlone && !isPaged);
    if (isAlone)
        Prepare(*Copy(*TemplateOf(*cards.front())->node, loneCardContainer.Get()).Get<CarouselScrollerItem>());
    else
        OpenAtNearest();
    UpdateDots();
}

void LobbyCarouselView::OpenAtNearest() {
    auto ranks = HomeCards::Get().Ranks();
    const auto rankOf = [&](const HomeEntry* card) { return ranks[card]; };
    const int nearest = int(std::ranges::max_element(cards, {}, rankOf) - cards.begin());
    if (isPaged) {
        carouselScroller->Reload();
        carouselScroller->ScrollToItem(nearest, true, true);
    } else {
        node->Root().LayoutNow(); // a new list does not know its size yet
        scroller->ReloadData();
        scroller->JumpToDataIndex(nearest, middle);
    }
}

CarouselScrollerItem& LobbyCarouselView::Prepare(CarouselScrollerItem& card) {
    card.OnRefreshNeeded = [self = platform::Ref(this)] {
        if (self) self->ReloadData();
    };
    return card;
}

CarouselScrollerItem& LobbyCarouselView::GetItem(CarouselScroller& strip, int index) {
    return Prepare(strip.RecycleOrCreateItem(*TemplateOf(*cards[size_t(index)])));
}

platform::ListCell* LobbyCarouselView::GetCellView(platform::RecyclingList& list, int dataIndex, int) {
    return &Prepare(dynamic_cast<CarouselScrollerItem&>(list.GetCellView(*TemplateOf(*cards[size_t(dataIndex)]))));
}

// --- Dots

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

// --- Automatic steps

void LobbyCarouselView::RestartAutoScroll() {
    autoScrollEnabled = true;
    autoScrollTimer = timeAfterTouch;
}

void LobbyCarouselView::OnPressing(platform::Vec2 at) {
    autoScrollTimer = timeAfterTouch; // any press at home delays the next step
    if (platform::MainLoop::Get().RealTime() - std::exchange(steppedAt, platform::Seconds(-10)) > timeToNotice) return;
    const Node* under = platform::TopNodeAt(at);
    if (under && under->IsWithin(*node)) scroller->JumpToDataIndex(cardBefore, middle);
}

void LobbyCarouselView::OnFrame() {
    if (!autoScrollEnabled || cards.size() <= 2 || platform::Input::Get().IsAnyPointerDown()) return;
    if (ServiceLocator::UI->IsDialogOpen() || HomeEntries::Get().isLessonRunning())
        return; // the player cannot see or use the cards
    autoScrollTimer -= float(platform::MainLoop::Get().FrameDelta().count());
    if (autoScrollTimer > 0) return;
    autoScrollTimer = timeToAutoScroll;
    TurnByItself();
}

void LobbyCarouselView::TurnByItself() {
    const int shown = MiddleIndex();
    if (shown < 0 || HomeCards::Get().Ranks()[cards[size_t(shown)]] >= HomeCards::Waits)
        return; // stays at a card that has something to claim
    if (isPaged) return carouselScroller->StepByItself();
    steppedAt = platform::MainLoop::Get().RealTime();
    cardBefore = shown;
    scroller->SnapTo((shown + 1) % int(cards.size()));
}

} // namespace client
