#include "modes/collections/CollectionDialogs.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "cosmetics/CosmeticsManager.h"
#include "modes/collections/CollectionRules.h"
#include "platform/motion/Move.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "ui/Icons.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

using platform::Seconds;
using platform::Task;
using namespace std::chrono_literals;

namespace {

constexpr int pageCount = 3;

/// Shows the tiles of the collection. Begins with the last ones, since they are the most expensive.
void ShowTiles(const std::vector<platform::Ref<platform::Image>>& images,
               const game::CollectionEventState& eventState) {
    const int count = eventState.tile_etids_size();
    for (int i = 0; i < int(images.size()); ++i) {
        const auto* tile =
            count > 0 ? ET::Find<game::CosmeticComponent>(eventState.tile_etids(count - 1 - i % count)) : nullptr;
        images[std::size_t(i)]->node->SetActive(tile);
        if (tile) SetTileIcon(images[std::size_t(i)], tile->tile_icon());
    }
}

} // namespace

// --- The introduction

void CollectionEventIntroDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    using Dialog = CollectionEventIntroDialog;
    d.Bind<&Dialog::Pages, &Dialog::Tiles, &Dialog::CurrencyIcon, &Dialog::NameLabel, &Dialog::TradeText,
           &Dialog::TimerLabel, &Dialog::OnGoClicked>();
}

Task<void> CollectionEventIntroDialog::Display() {
    co_await ShowForAnswer<bool>("UI/Collections/CollectionEventIntroDialog");
    co_await CollectionsView::Open();
}

void CollectionEventIntroDialog::Show() {
    const auto running = RunningCollection::Find();
    if (!running) return;
    ServiceLocator::CosmeticsManager->MarkIntroSeen(running->Event);
    Stats::Count(StatsAction::cosmetics_view_tutorial, {{StatsProp::collection, running->StatsName()}});
    SafeSetText(NameLabel, running->Name());
    for (const auto& icon : CurrencyIcon) SetIcon(icon, running->CurrencyEtid);
    ShowTiles(Tiles, running->State);
    running->ShowTimeLeft(*TimerLabel);
    SafeSetText(TradeText, game::General, running->IsGacha ? "collection_intro_parts" : "collection_intro_buy");
    Pages->SetState("0");
}

void CollectionEventIntroDialog::OnGoClicked() {
    if (++currentPage >= pageCount) return CloseWith(true);
    Pages->SetState(std::to_string(currentPage));
}

// --- The reminder on the last day

void CollectionEventEndingDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    using Dialog = CollectionEventEndingDialog;
    d.Bind<&Dialog::Tiles, &Dialog::SubHeaderLabel, &Dialog::Currency, &Dialog::TimerLabel, &Dialog::RvButton,
           &Dialog::RvText, &Dialog::RvIcon, &Dialog::RvCooldown, &Dialog::RvCooldownTimer, &Dialog::OnPlayClicked,
           &Dialog::OnCollectionCurrencyClicked, &Dialog::OnRvClicked>();
}

Task<bool> CollectionEventEndingDialog::Display() {
    return ShowForAnswer<bool>("UI/Collections/CollectionEventEndingDialog");
}

void CollectionEventEndingDialog::Show() {
    const auto running = RunningCollection::Find();
    LeaveWhenRunEnds(*this, &RunningCollection::CurrentRun);
    if (!running) return;
    Stats::Count(StatsAction::view_collection_end_popup, {{StatsProp::collection, running->StatsName()}});
    SafeSetText(SubHeaderLabel, game::General, "collection_ending_header", {{"name", running->Name()}});
    ShowTiles(Tiles, running->State);
    Currency->Init(running->CurrencyEtid);
    TimerLabel->Show(
        {.End = running->Event.EndTimeUtc, .TextKey = "duel_journey_time_left", .Format = &TimeLeftLabel::TwoParts});
    RenderVideoButton();
}

void CollectionEventEndingDialog::RenderVideoButton() {
    ObserveVideos(*this, [this] { RenderVideoButton(); });
    if (const auto running = RunningCollection::Find())
        VideoOfferView{RvButton, RvCooldown, RvCooldownTimer, "video_next", RvText, RvIcon}.Show(
            running->Shop(), [this] { RenderVideoButton(); });
}

void CollectionEventEndingDialog::OnRvClicked() {
    WrapErrors([](platform::Ref<CollectionEventEndingDialog> self) -> platform::DetachedTask<void> {
        if (const auto running = RunningCollection::Find()) co_await EarnFreeCurrency(running->Shop());
        if (self) self->RenderVideoButton();
    }(*this));
}

// --- A won tile part

void CollectionEventGachaRewardDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    using Dialog = CollectionEventGachaRewardDialog;
    d.Bind<&Dialog::tileIcon, &Dialog::tileNameText, &Dialog::mystery, &Dialog::tile, &Dialog::continueContainer,
           &Dialog::gachaSlider, &Dialog::rays, &Dialog::continueButtonSwitch, &Dialog::OnUseTileClicked>();
}

Task<bool> CollectionEventGachaRewardDialog::Display(int tileEtid) {
    return ShowForAnswer<bool>("UI/Collections/CollectionEventGachaRewardDialog", tileEtid);
}

void CollectionEventGachaRewardDialog::Show() {
    answer = true;
    const auto* wonTile = ET::Find<game::CosmeticComponent>(GetSubject<int>());
    if (!wonTile) return;
    const int partsRequired = std::max(1, wonTile->num_parts_required());
    const int partsOwned =
        std::clamp(game::CountTileParts(GameState::Player->record, GetSubject<int>()), 1, partsRequired);
    SetTileIcon(tileIcon, wonTile->tile_icon());
    SafeSetText(tileNameText, Loc::alize(wonTile->display_name()));
    continueButtonSwitch->SetState(partsOwned < partsRequired ? "continue" : "use");
    rays->SetActive(false);
    continueContainer->node->SetActive(false);
    tile->opacity = 0;
    mystery->opacity = 1;
    gachaSlider->Setup(partsOwned - 1, partsRequired);
    PlayClip("ChestOpen");
    WrapErrors(Reveal(partsOwned, partsRequired));
}

Task<void> CollectionEventGachaRewardDialog::Reveal(int partsOwned, int partsRequired) {
    co_await platform::Wait(700ms);
    platform::FadeTo(*tile, 1, {Seconds(.5)});
    co_await platform::FadeTo(*mystery, 0, {Seconds(.5)});
    co_await gachaSlider->AnimateProgressBar(partsOwned, Seconds(.5));
    rays->SetActive(partsOwned >= partsRequired);
    continueContainer->node->SetActive(true);
    continueContainer->opacity = 0;
    platform::FadeTo(*continueContainer, 1, {Seconds(.3)});
}

void CollectionEventGachaRewardDialog::OnUseTileClicked() {
    WrapErrors(ServiceLocator::CosmeticsManager->UseCosmetic(GetSubject<int>(), game::CosmeticType_Tile));
    Close();
}

} // namespace client
