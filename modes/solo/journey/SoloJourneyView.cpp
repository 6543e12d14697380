#include "modes/solo/journey/SoloJourneyView.h"

#include "app/ServiceLocator.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "modes/solo/journey/SoloJourneyDialogs.h"
#include "modes/solo/journey/SoloJourneyManager.h"
#include "platform/motion/Path.h"
#include "platform/scene/Assets.h"
#include "ui/BaseScene.h"
#include "ui/loading/LoadingCover.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Ref;
using platform::Task;
using namespace std::chrono_literals;

namespace {
SoloJourneyManager& Journey() { return *ServiceLocator::SoloJourney; }
} // namespace

// --- The levels

void SoloJourneyLevelItem::Describe(platform::Description& d) {
    d.Bind<&SoloJourneyLevelItem::mainStateSwitch, &SoloJourneyLevelItem::levelNumberText,
           &SoloJourneyLevelItem::starsFull, &SoloJourneyLevelItem::starsEmpty, &SoloJourneyLevelItem::prize>();
}

void SoloJourneyLevelItem::SetLevelNumber(int number) { SafeSetText(levelNumberText, std::to_string(number)); }

void SoloJourneyLevelItem::SetupPlayed(int stars) {
    mainStateSwitch->SetState("played");
    for (size_t i = 0; i < starsFull.size(); ++i) SafeSetActive(starsFull[i], int(i) < stars);
    for (size_t i = 0; i < starsEmpty.size(); ++i) SafeSetActive(starsEmpty[i], int(i) >= stars);
}

void SoloJourneyMap::OnCreated() { SafeSetActive(pathMarkers, false); }

void SoloJourneyMap::PlaceOnPath(const std::vector<Ref<SoloJourneyLevelItem>>& items) {
    std::vector<platform::Vec2> points;
    for (const auto& marker : pathMarkers) points.push_back(marker->AnchoredPosition());
    const platform::Path path(points);
    for (size_t i = 0; i < items.size(); ++i)
        items[i]->node->SetAnchoredPosition(path.At(items.size() > 1 ? double(i) / double(items.size() - 1) : 0));
}

// --- The screen

void SoloJourneyView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&SoloJourneyView::mainStateSwitch, &SoloJourneyView::playLevelText, &SoloJourneyView::nameText,
           &SoloJourneyView::mapContainer, &SoloJourneyView::levelItemTemplate, &SoloJourneyView::scrollView,
           &SoloJourneyView::OnPlayClicked, &SoloJourneyView::OnHelpClicked, &SoloJourneyView::OnClaimClicked>();
}

Task<void> SoloJourneyView::Open(std::string source) {
    StatsSource = std::move(source);
    co_await ServiceLocator::UI->ActiveScene()->BeginShowScreenAsync("SoloJourney");
}

void SoloJourneyView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    Journey().SetSeenEvent();
    SoloJourneyNewFeatureDialog::SetSeen();
    Setup();
}

void SoloJourneyView::OnShown(bool back) {
    ScreenView::OnShown(back);
    if (back) return;
    WrapErrors(ScreenShown());
    Journey().LogSoloJourneyEnter(StatsSource);
}

void SoloJourneyView::OnHidding(bool back) {
    scrolling.Stop();
    ScreenView::OnHidding(back);
}

void SoloJourneyView::Setup() {
    LeaveWhenRunEnds(*this, [] { return Journey().CurrentRun(); });
    SetupMap();
    if (Journey().IsClaimable()) SafeSetText(nameText, game::General, "solo_journey_done");
    mainStateSwitch->SetState(Journey().IsClaimable() ? "claim" : Journey().IsComplete() ? "complete" : "default");
    SafeSetText(playLevelText, game::General, "solojourneyview_playlevel",
                {{"level", std::to_string(Journey().GetState().progress() + 1)}});
    SetupLevelItems();
}

void SoloJourneyView::SetupMap() {
    const auto* map = Journey().GetMap();
    if (!map) return;
    SafeSetText(nameText, Loc::alize(map->name()));
    if (map->map_path() == loadedMapPath) return;
    for (const auto& item : std::exchange(listItems, {})) DestroyNow(item->node);
    if (mapObj) DestroyNow(mapObj->node);
    platform::Node* mapNode = platform::Assets::Get().Create(map->map_path(), mapContainer.Get());
    mapObj = mapNode ? mapNode->Get<SoloJourneyMap>() : nullptr;
    loadedMapPath = mapObj ? map->map_path() : "";
    if (!mapObj) return;
    // If the map is only slightly higher than the screen, shrinks it to fit. Higher maps scroll.
    const platform::Vec2 size = mapObj->node->Size();
    const float fitScale = scrollView->node->Size().y / size.y, scale = fitScale > .75f ? std::min(fitScale, 1.f) : 1;
    mapObj->node->SetScale(scale);
    mapContainer->SetSize(size * scale);
}

void SoloJourneyView::SetupLevelItems() {
    if (!mapObj) return;
    const auto& levels = Journey().GetLevels();
    const auto& state = Journey().GetState();
    while (listItems.size() < levels.size())
        listItems.emplace_back(Copy(*levelItemTemplate->node, mapObj->node.Get()).Get<SoloJourneyLevelItem>());
    while (listItems.size() > levels.size()) {
        DestroyNow(listItems.back()->node);
        listItems.pop_back();
    }
    for (int i = 0; i < int(listItems.size()); ++i) {
        auto& item = *listItems[i];
        item.node->SetActive(true);
        item.SetLevelNumber(i + 1);
        item.ShowPrize(i + 1 == int(listItems.size()) && !Journey().IsComplete());
        if (i < state.progress())
            item.SetupPlayed(i < state.completed_level_stars_size() ? state.completed_level_stars(i) : 0);
        else
            i == state.progress() ? item.SetupCurrent() : item.SetupLocked();
    }
    mapObj->PlaceOnPath(listItems);
}

Task<void> SoloJourneyView::ScreenShown() {
    if (SoloJourneyTutorialDialog::ShouldDisplay())
        co_await SoloJourneyTutorialDialog::Display();
    else
        co_await platform::Wait(500ms);
    ScrollToLevel();
}

/// Scrolls to the current level. The animation stops if the player drags the map.
void SoloJourneyView::ScrollToLevel() {
    const int level = Journey().GetState().progress();
    if (level < 0 || level >= int(listItems.size())) return;
    const auto bounds = mapContainer->BoundsOf(*listItems[level]->node);
    const float scrollRange = mapContainer->Size().y - scrollView->node->Size().y;
    if (scrollRange <= 0) return;
    const float fromTop = mapContainer->LocalRect().Top() - bounds.Centre().y - scrollView->node->Size().y / 2;
    const float targetPosition = 1 - std::clamp(fromTop / scrollRange, 0.f, 1.f);
    scrolling = platform::TweenValue(
        *scrollView, [this] { return scrollView->NormalizedPosition().y; },
        [this](float y) {
            if (scrollView->IsDragged())
                scrolling.Stop();
            else
                scrollView->SetNormalizedPosition({0, y});
        },
        targetPosition, {1s, platform::Ease::InOutQuad});
}

void SoloJourneyView::OnPlayClicked() {
    WrapErrors(WithLoadingScreen(Journey().PlayLevel(), Loc::alize("solo_loading_screen")));
}

void SoloJourneyView::OnHelpClicked() { WrapErrors(SoloJourneyTutorialDialog::Display()); }

void SoloJourneyView::OnClaimClicked() {
    WrapErrors([](Ref<SoloJourneyView> self) -> Task<void> {
        co_await ClaimSoloJourney();
        if (self) self->Setup();
    }(*this));
}

Task<void> ClaimSoloJourney() {
    auto rewards = co_await Journey().ClaimRewards();
    if (!rewards.empty()) co_await ChestOpenedDialog::Display(std::move(rewards));
}

} // namespace client
