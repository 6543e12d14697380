#include "modes/travel_world/TravelWorldView.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "match/lifecycle/NewMatch.h"
#include "modes/travel_world/TravelWorldDialogs.h"
#include "modes/travel_world/TravelWorldManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "progression/achievements/Goals.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/BaseScene.h"
#include "ui/DialogAnimations.h"
#include "ui/ObservedRun.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

using platform::DetachedTask;
using platform::Ref;
using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

namespace {

const game::Player& Record() { return GameState::Player->record; }
const game::TravelWorldComponent& Tuning() { return *game::TravelWorldTuning(*GameState::Player); }
const game::TravelWorldLocationComponent* FindPlace(int etid) { return game::TravelLocation(*GameState::Player, etid); }
const game::TravelWorldLocationComponent* CurrentPlace() {
    const int etid = Record().travel_world_state().current_location();
    return etid ? FindPlace(etid) : nullptr;
}

} // namespace

// --- Squares and pins

void TravelWorldViewSection::Describe(platform::Description& d) {
    d.Bind<&TravelWorldViewSection::BlurContainer, &TravelWorldViewSection::CostCurrencyImage,
           &TravelWorldViewSection::CostLabel, &TravelWorldViewSection::OnTapped>();
}

void TravelWorldViewSection::Setup(int square, bool isOpen, int cost, std::function<void(int)> onTapped) {
    index = square;
    callback = std::move(onTapped);
    node->SetActive(true);
    BlurContainer->node->SetActive(!isOpen);
    BlurContainer->opacity = 1;
    SetIcon(CostCurrencyImage, Tuning().currency_etid());
    SafeSetText(CostLabel, std::to_string(cost));
}

void TravelWorldViewSection::Open() {
    platform::FadeTo(*BlurContainer, 0, {Seconds(.35)}).OnComplete([this] { BlurContainer->node->SetActive(false); });
}

void TravelWorldViewPin::Describe(platform::Description& d) {
    d.Bind<&TravelWorldViewPin::Label, &TravelWorldViewPin::OnTapped>();
    d.Optional<&TravelWorldViewPin::NameLabel>();
}

void TravelWorldViewPin::Setup(int etid, int number, std::function<void(int)> onTapped) {
    locationEtid = etid;
    callback = std::move(onTapped);
    SafeSetText(Label, std::to_string(number));
    SafeSetText(NameLabel, Loc::alize(FindPlace(etid)->name()));
    node->SetActive(true);
}

void TravelWorldView::PinLocation::Describe(platform::Description& d) {
    d.Bind<&PinLocation::EtName, &PinLocation::Pin>();
}

// --- The screen

void TravelWorldView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    using View = TravelWorldView;
    d.Bind<&View::Mode, &View::DiaryBadgeContainer, &View::DiaryBadgeAmount, &View::Purse, &View::ResourceWidget,
           &View::Pins, &View::SelectLocationButtons, &View::CurrentLocationLabel, &View::StampsLabel,
           &View::LocationPrizes, &View::PlayForStamps, &View::PlayForMore, &View::LapseLabel, &View::CityImage,
           &View::BlurSections, &View::BlurSection>();
    d.Bind<&View::PolaroidContainer, &View::PolaroidCamera, &View::PolaroidFrame, &View::PolaroidCard,
           &View::PolaroidTarget, &View::PolaroidCameraLabel, &View::PolaroidLabel, &View::PolaroidImage,
           &View::OnShopClicked, &View::OnHelpClicked, &View::OnPlayClicked, &View::OnTravelDiaryClicked,
           &View::OnPolaroidCameraClicked>();
}

Task<void> TravelWorldView::Open(std::string source) {
    StatsSource = std::move(source);
    BaseScene* scene = ServiceLocator::UI->ActiveScene();
    if (scene && scene->InputEnabled()) co_await scene->BeginShowScreenAsync("TravelWorldView");
}

void TravelWorldView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    WrapErrors(Render());
}

void TravelWorldView::OnShown(bool back) {
    ScreenView::OnShown(back);
    Stats::Count(StatsAction::travel_view_ui, {{StatsProp::source, StatsSource}});
    if (GameState::Player) Travel().MarkVisited();
    if (GameState::Player && !Travel().HasSeenIntro()) OnHelpClicked();
}

void TravelWorldView::OnHidding(bool back) {
    cameraTapped.Resolve(false);
    ScreenView::OnHidding(back);
}

Task<void> TravelWorldView::Render() {
    if (!GameState::Player || !Travel().IsFeatureUnlocked()) co_return;
    ResourceWidget->Init(Tuning().currency_etid());
    Purse->SetActive(!game::HasSeenAllPlaces(*GameState::Player));
    PolaroidContainer->node->SetActive(false);
    RenderDiaryBadge();
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(LocationPrizes, Tuning().location_complete_grants());
    co_await Travel().SelectNextLocations();
    if (game::FindOpenTravelLocation(Record()))
        RenderPlace();
    else
        RenderChoice();
}

void TravelWorldView::RenderDiaryBadge() {
    const int unseen = game::GetFlag(Record(), "travel_diary_badge", 0);
    DiaryBadgeContainer->SetActive(unseen > 0);
    DiaryBadgeAmount->SetText(std::to_string(unseen));
}

/// Shows the current place. Its number of squares comes from the player's record, since the content may have changed
/// after the player chose the place.
void TravelWorldView::RenderPlace() {
    const auto* place = CurrentPlace();
    const auto* state = game::FindOpenTravelLocation(Record());
    if (!place || !state) return;
    Mode->SetState("place");
    const std::string name = Loc::alize(place->name());
    SafeSetText(CurrentLocationLabel, Loc::alize(Tuning().travel_in_progress_loc(), {{"location", name}}));
    SafeSetText(PolaroidCameraLabel, Loc::alize(Tuning().travel_discovered_loc(), {{"location", name}}));
    SafeSetText(PolaroidLabel, name);
    SafeSetIcon(CityImage, place->image());
    SafeSetIcon(PolaroidImage, place->image());
    RenderStamps();
    const auto expiresAt = Travel().ProgressExpiresAt();
    LapseLabel->node->SetActive(expiresAt.has_value());
    if (expiresAt)
        LapseLabel->Show({.End = *expiresAt,
                          .TextKey = "travel_world_lapses",
                          .Format = &TimeLeftLabel::TwoParts,
                          .AtEnd = TimeLeftLabel::EndText::Nothing});
    const int pieceCount = state->num_pieces(), perRow = int(std::ceil(std::sqrt(float(pieceCount))));
    while (int(sections.size()) < pieceCount)
        sections.emplace_back(platform::Copy(*BlurSection->node, BlurSections.Get()).Get<TravelWorldViewSection>());
    const platform::Vec2 area = BlurSections->Size();
    const float width = area.x / float(perRow), height = area.y / float((pieceCount + perRow - 1) / perRow);
    for (int i = 0; i < int(sections.size()); ++i) {
        auto& section = *sections[std::size_t(i)];
        section.node->SetActive(i < pieceCount);
        if (i >= pieceCount) continue;
        section.node->SetSize({width, height});
        section.node->SetAnchoredPosition(
            {(float(i % perRow) + .5f) * width - area.x / 2, area.y / 2 - (float(i / perRow) + .5f) * height});
        section.Setup(i, state->pieces_unlocked().contains(i), Tuning().cost_open_square(),
                      [this](int index) { OnBlurSectionTapped(index); });
    }
}

/// Tells the player to uncover a square, or how to earn stamps if there are too few.
void TravelWorldView::RenderStamps() {
    const auto canOpenSquare = [] { return ServiceLocator::TravelWorldManager && Travel().CanOpenSquare(); };
    if (!ServiceLocator::TravelWorldManager || !game::FindOpenTravelLocation(Record())) return;
    // Refreshes when the player buys or uses stamps.
    ObserveRun(*this, [canOpenSquare] { return Run{.isOver = !canOpenSquare()}; }, [this] { RenderStamps(); });
    const bool canOpen = canOpenSquare();
    SafeSetText(StampsLabel,
                canOpen ? Loc::alize("travel_world_tap") : DescribeGoal(*ET::Get(KnownETs::FeatureTravelWorld)));
    PlayForStamps->SetActive(!canOpen);
    PlayForMore->SetActive(canOpen);
}

void TravelWorldView::RenderChoice() {
    for (const auto& pin : Pins) pin.Pin->node->SetActive(false);
    SafeSetActive(SelectLocationButtons, false);
    if (game::HasSeenAllPlaces(*GameState::Player)) return Mode->SetState("all");
    Mode->SetState("choice");
    SafeSetText(CurrentLocationLabel, game::General, "travel_world_choose");
    std::vector<std::string> shownPlaces;
    const auto choose = [this](int etid) { WrapErrors(Choose(etid)); };
    for (const auto& pin : Pins)
        for (const auto& [etid, isOffered] : Record().travel_world_state().selected_locations()) {
            const auto* place = FindPlace(etid);
            if (!place || place->name_key() != pin.EtName) continue;
            const auto number = shownPlaces.size();
            pin.Pin->Setup(etid, int(number) + 1, choose);
            if (number < SelectLocationButtons.size())
                SelectLocationButtons[number]->Setup(etid, int(number) + 1, choose);
            shownPlaces.push_back(place->name_key());
        }
    shownPlaces.resize(3);
    Stats::Count(StatsAction::travel_select_location_show, {{StatsProp::location_id_01, shownPlaces[0]},
                                                            {StatsProp::location_id_02, shownPlaces[1]},
                                                            {StatsProp::location_id_03, shownPlaces[2]}});
}

DetachedTask<void> TravelWorldView::Choose(int etid) {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !Record().travel_world_state().selected_locations().contains(etid)) co_return;
    Stats::Count(StatsAction::travel_select_location_select, {{StatsProp::location_id, FindPlace(etid)->name_key()}});
    co_await Enqueue(game::CreateTravelWorldSelectCommand(etid));
    IgnoreTapsBriefly(); // prevents a double tap from buying a square, which may now appear at the same position
    if (node) co_await Render();
}

void TravelWorldView::OnBlurSectionTapped(int index) {
    if (Travel().CanOpenSquare())
        WrapErrors(OpenSquare(index));
    else if (game::FindOpenTravelLocation(Record()))
        OnShopClicked();
}

DetachedTask<void> TravelWorldView::OpenSquare(int index) {
    const ReentrancyGuard guard(isBusy);
    const auto* state = game::FindOpenTravelLocation(Record());
    if (!guard || !state || state->pieces_unlocked().contains(index) || !Travel().CanOpenSquare()) co_return;
    const std::string place = CurrentPlace()->name_key();
    const int missing = state->num_pieces() - int(state->pieces_unlocked().size()) - 1;
    const auto commandResult = co_await Enqueue(game::CreateTravelWorldUnlockPieceCommand(index));
    // If this was the player's last stamp, a tap on another square opens the shop. Ignores taps for a moment, since the
    // player may still be tapping squares.
    if (!Travel().CanOpenSquare()) IgnoreTapsBriefly();
    Stats::Count(StatsAction::travel_buy_square,
                 {{StatsProp::location_id, place}, {StatsProp::squares_missing, std::to_string(missing)}});
    if (node && std::size_t(index) < sections.size()) sections[std::size_t(index)]->Open();
    if (missing > 0) co_return;
    Stats::Count(StatsAction::travel_picture_pop_up, {{StatsProp::location_id, place}});
    if (node) co_await ShowPhoto();
    const auto& rewards = commandResult.generic_grants_command_result().grants();
    if (!rewards.empty()) co_await ChestOpenedDialog::DisplayAsTravelWorldChest({rewards.begin(), rewards.end()});
    if (node) co_await Render();
}

/// Lets the player take a photo of the uncovered place, and animates how it flies into the diary. The diary contains
/// the photo even if the player skips this.
Task<void> TravelWorldView::ShowPhoto() {
    co_await platform::Wait(1500ms);
    if (!IsActive()) co_return;
    PolaroidCard->SetScale(1);
    PolaroidCard->SetAngle(0);
    PolaroidCard->SetAnchoredPosition({0, 0});
    PolaroidContainer->node->SetActive(true);
    PolaroidContainer->opacity = 0;
    PolaroidCamera->node->SetActive(true);
    PolaroidCamera->opacity = 1;
    PolaroidFrame->opacity = 0;
    cameraTapped = {};
    co_await platform::FadeTo(*PolaroidContainer, 1, {.5s});
    if (!co_await cameraTapped) co_return;
    platform::FadeTo(*PolaroidFrame, 1, {.5s});
    co_await platform::FadeTo(*PolaroidCamera, 0, {.5s});
    PolaroidCamera->node->SetActive(false);
    co_await platform::Wait(1500ms);
    platform::MoveTo(*PolaroidCard, PolaroidTarget->AnchoredPosition(), {1s});
    platform::RotateBy(*PolaroidCard, 20, {1s});
    co_await platform::ScaleTo(*PolaroidCard, .05f, {1s});
    PolaroidContainer->node->SetActive(false);
    RenderDiaryBadge();
}

void TravelWorldView::OnShopClicked() { WrapErrors(DisplayTravelShop()); }
void TravelWorldView::OnHelpClicked() { WrapErrors(DisplayTravelRules()); }
void TravelWorldView::OnPlayClicked() { WrapErrors(PlayMatchNow("travel_world", {})); }
void TravelWorldView::OnTravelDiaryClicked() {
    WrapErrors(TravelWorldDiaryDialog::Display());
    DiaryBadgeContainer->SetActive(false);
}

// --- The card

void TravelWorldCarouselItem::Describe(platform::Description& d) {
    d.Bind<&TravelWorldCarouselItem::BadgeContainer, &TravelWorldCarouselItem::ProgressText,
           &TravelWorldCarouselItem::PlaceImage, &TravelWorldCarouselItem::TravelResource,
           &TravelWorldCarouselItem::OnClicked>();
    d.Optional<&TravelWorldCarouselItem::OnHelpClicked>();
}

void TravelWorldCarouselItem::OnCreated() { HomeEntries::Get().changed.Add(*this, &TravelWorldCarouselItem::Setup); }

void TravelWorldCarouselItem::Setup() {
    if (!GameState::Player || !ServiceLocator::TravelWorldManager || !Travel().IsFeatureUnlocked()) return;
    BadgeContainer->SetActive(Travel().CanOpenSquare());
    TravelResource->Init(Tuning().currency_etid());
    const auto* place = game::FindOpenTravelLocation(Record());
    SafeSetText(ProgressText, place                                        ? Loc::alize(CurrentPlace()->name())
                              : game::HasSeenAllPlaces(*GameState::Player) ? Loc::alize("travel_world_all")
                                                                           : Loc::alize("travel_world_card"));
    if (const auto* last = CurrentPlace()) SafeSetIcon(PlaceImage, last->image());
}

void TravelWorldCarouselItem::OnHelpClicked() { WrapErrors(DisplayTravelRules()); }
void TravelWorldCarouselItem::OnClicked() { WrapErrors(TravelWorldView::Open("carousel")); }

} // namespace client
