#include "modes/collections/CollectionsView.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticPrompts.h"
#include "cosmetics/CosmeticsManager.h"
#include "cosmetics/CosmeticUnlock.h"
#include "cosmetics/CosmeticUnlockedDialog.h"
#include "economy/wheel/PrizeWheelDialog.h"
#include "match/lobby/NewMatches.h"
#include "modes/collections/CollectionDialogs.h"
#include "modes/collections/CollectionRules.h"
#include "modes/EventVideos.h"
#include "platform/core/ReentrancyGuard.h"
#include "progression/achievements/Goals.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/Requirements.h"
#include "state/Resources.h"
#include "ui/BaseScene.h"
#include "ui/Icons.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

const game::Player& Record() { return GameState::Player->record; }
bool OwnsTile(int tileEtid) { return game::OwnsCosmetic(Record(), game::CosmeticType_Tile, tileEtid); }
int EquippedTile() { return Record().cosmetic_state().tile_style_etid(); }
const game::CosmeticComponent* FindTile(int etid) { return ET::Find<game::CosmeticComponent>(etid); }

Task<bool> SpinForCurrency(int eventEtid, game::CollectionEventRouletteTuning wheel) {
    const auto makeSpinCommands = [eventEtid](int periodSeconds) {
        return std::vector{game::CreateCollectionEventRvCommand(
            eventEtid, {.isRoulette = true, .roulettePeriodSeconds = periodSeconds})};
    };
    if (GetExperimentVariant(ExperimentNames::CollectionsInfiniteRoulette) < 1)
        co_return co_await PrizeWheelDialog::Display(wheel.roulette_etid(),
                                                     VideoWheel{makeSpinCommands(wheel.roulette_cooldown())});
    constexpr int freeSpins = 3, freeSpinPeriodSeconds = 20 * 60 * 60, gemsOfTenthSpin = 500;
    const auto freeSpinsLeft = [] {
        const auto running = RunningCollection::Find();
        const bool isCounting = running && !game::IsVideoPeriodOver(running->State, GameTime::Now());
        return std::max(0, freeSpins - (isCounting ? running->State.num_rv_in_period() : 0));
    };
    const auto guaranteedPrize = [](bool isFree) {
        const auto running = RunningCollection::Find();
        return running && game::IsGuaranteedPrizeSpin(Record(), running->State, isFree, GameTime::Now())
                   ? game::WheelPrize{game::KnownETs::ResourceGems, gemsOfTenthSpin}
                   : game::WheelPrize{};
    };
    co_return co_await PrizeWheelDialog::Display(
        wheel.roulette_etid(),
        InfiniteWheel{.FreeSpins = freeSpinsLeft,
                      .UseFreeSpin = [makeSpinCommands] { return makeSpinCommands(freeSpinPeriodSeconds); },
                      .ForcedPrize = guaranteedPrize,
                      .Reason = game::GrantContextType::CollectionsInfiniteRoulette,
                      .Source = "collections_infinite_roulette"});
}

} // namespace

// --- The running collection

std::optional<RunningCollection> RunningCollection::Find() {
    if (!GameState::Player || !ServiceLocator::CosmeticsManager || !Cosmetics().IsFeatureUnlocked() ||
        !Feature::IsUnlocked(game::KnownETs::FeatureCollections))
        return std::nullopt;
    const auto* event = Cosmetics().GetActiveCollectionEvent();
    if (!event) return std::nullopt;
    const auto& player = *GameState::Player;
    const auto now = GameTime::Now();
    return RunningCollection{*event, game::GetEventState(player, Cosmetics().CollectionEvents(), *event),
                             game::GetCurrencyEtid(*event->Content, player, now),
                             game::IsCollectionEventGacha(player, *event, now)};
}

Run RunningCollection::CurrentRun() {
    const auto running = Find();
    return {.id = running ? running->Event.StateId() : 0};
}

int RunningCollection::CostOf(int tileEtid) const {
    return game::GetTileCost(*GameState::Player, Cosmetics().CollectionEvents(), &Event, tileEtid, GameTime::Now());
}
int RunningCollection::CurrencyBalance() const {
    return game::GetResourceValue(*GameState::Player, CurrencyEtid, GameTime::Now());
}
bool RunningCollection::IsComplete() const { return game::CountCollected(Record(), State) == State.tile_etids_size(); }
bool RunningCollection::NeedsCurrency() const {
    if (IsGacha) return !IsComplete();
    int missingCost = 0;
    for (const int tile : State.tile_etids())
        if (!OwnsTile(tile)) missingCost += CostOf(tile);
    return CurrencyBalance() < missingCost;
}
std::string RunningCollection::ProgressPercentText() const {
    const int count = State.tile_etids_size();
    return fmt::format(
        "{}%", std::nearbyint(count ? 100.f * float(game::CountCollected(Record(), State)) / float(count) : 100));
}
std::string RunningCollection::Name() const { return Loc::alize(Event.Content->collection_name()); }
void RunningCollection::ShowTimeLeft(TimeLeftLabel& label) const {
    const std::chrono::days shownPeriod(Event.Content->num_days_left_show_timer());
    label.node->SetActive(Event.EndTimeUtc - GameTime::Now() < shownPeriod);
    label.Show({.End = Event.EndTimeUtc, .TextKey = "duel_journey_time_left", .Format = &TimeLeftLabel::TwoParts});
}

const game::CollectionEventRouletteTuning* RunningCollection::Wheel() const {
    if (!game::FeatureHooks::IsRewardedVideoAvailable()) return nullptr;
    for (const auto& wheel : Event.Content->rv_tuning().roulette_tuning())
        if (game::CheckRequirements(wheel.roulette_requirements(), *GameState::Player, GameTime::Now())) return &wheel;
    return nullptr;
}

CurrencyShop RunningCollection::Shop() const {
    const auto& content = *Event.Content;
    const int amount = content.rv_tuning().currency_reward_amount();
    CurrencyShop shop{.Layout = "UI/Collections/CollectionEventShopDialog",
                      .Source = "collection_event_shop",
                      .PurposeText = Loc::alize(IsGacha ? "collection_intro_parts" : "collection_intro_buy"),
                      .CurrencyEtid = CurrencyEtid,
                      .VideoAmount = amount,
                      .VideoText = Loc::alize(content.event_shop_rv_loc(),
                                              {{"resource", Loc::GetFriendlyName(*ET::Get(CurrencyEtid), amount)}}),
                      .Character = content.custom_shop_mopsel().path()};
    for (const auto& item : content.shop_items()) {
        game::RequirementList requirements;
        if (item.has_requirement()) *requirements.Add() = item.requirement();
        if (game::CheckRequirements(requirements, *GameState::Player, GameTime::Now())) *shop.Offers.Add() = item;
    }
    shop.VideoCommand = [etid = Event.Etid, currency = CurrencyEtid, amount] {
        return game::CreateCollectionEventRvCommand(etid, {currency, amount});
    };
    shop.NextVideoAt = []() -> std::optional<platform::Time> {
        const auto running = Find();
        if (!running) return std::nullopt;
        const auto* wheel = running->Wheel();
        const int cap =
            wheel ? wheel->roulette_cap() : game::EventVideoCap(Record(), running->Event.Content->rv_tuning());
        return game::NextEventVideoAt(running->State, cap, GameTime::Now());
    };
    if (const auto* wheel = Wheel()) shop.Wheel = [etid = Event.Etid, wheel] { return SpinForCurrency(etid, *wheel); };
    shop.OnCurrencyEarned = [event = Event, amount] {
        Cosmetics().MarkPurchaseBadge(event);
        Stats::Count(StatsAction::cosmetics_currency_earn, {{StatsProp::collection, event.Content->stats_name()},
                                                            {StatsProp::source, std::string("rewarded_video")},
                                                            {StatsProp::quantity, amount}});
    };
    shop.IsOpen = [etid = Event.Etid] {
        const auto running = Find();
        return running && running->Event.Etid == etid && !running->IsComplete();
    };
    return shop;
}

Task<game::ShopPurchaseResult> DisplayCollectionShop() {
    const auto running = RunningCollection::Find();
    if (!running || !running->NeedsCurrency()) co_return game::ShopPurchaseResult();
    co_return co_await CurrencyShopDialog::Display(running->Shop());
}

DetachedTask<bool> ClaimCollectionReward(int eventEtid) {
    const auto& sets = Record().collection_event_states();
    const auto set = sets.find(eventEtid);
    if (set == sets.end() || !game::IsCollectionRewardDue(Record(), set->second)) co_return false;
    const int reward = set->second.reward_tile_etid();
    const auto unlocked = co_await Enqueue(game::CreateCosmeticUnlockCommand(game::CosmeticType_Tile, reward));
    if (!unlocked.successful()) co_return false;
    if (const auto* event = ET::Find<game::CollectionEventComponent>(eventEtid))
        Stats::Count(StatsAction::cosmetics_premium_earn, {{StatsProp::collection, event->stats_name()}});
    co_await CosmeticUnlockedDialog::Display(reward, "collections");
    co_return true;
}

// --- A tile

void CollectionsTileGridItem::Describe(platform::Description& d) {
    using Item = CollectionsTileGridItem;
    d.Bind<&Item::ButtonSwitch, &Item::TileIcon, &Item::price, &Item::NameLabel, &Item::gachaSlider,
           &Item::OnBuyClicked, &Item::OnUseClicked>();
}

void CollectionsTileGridItem::Render(int etid) {
    tileEtid = etid;
    const auto running = RunningCollection::Find();
    const auto* tile = FindTile(etid);
    if (!running || !tile) return;
    SetTileIcon(TileIcon, tile->tile_icon());
    SafeSetText(NameLabel, Loc::alize(tile->display_name()));
    const bool isMissing = !OwnsTile(etid);
    ButtonSwitch->SetState(EquippedTile() == etid ? "using" : !isMissing ? "use" : running->IsGacha ? "gacha" : "buy");
    const int cost = running->CostOf(etid);
    price->SetCurrency(running->CurrencyEtid, cost);
    price->ShowAsUnaffordable(running->CurrencyBalance() < cost);
    gachaSlider->node->SetActive(running->IsGacha && isMissing);
    if (running->IsGacha && isMissing)
        gachaSlider->Setup(game::CountTileParts(Record(), etid), std::max(1, tile->num_parts_required()));
}

DetachedTask<void> CollectionsTileGridItem::Buy() {
    const ReentrancyGuard guard(isBusy);
    const auto running = RunningCollection::Find();
    if (!guard || !running || OwnsTile(tileEtid)) co_return;
    const int etid = tileEtid, cost = running->CostOf(etid);
    if (running->CurrencyBalance() < cost) {
        co_await DisplayCollectionShop();
        co_return;
    }
    const auto purchase = co_await Enqueue(
        game::CreateCosmeticUnlockCommand(game::CosmeticType_Tile, etid, {{running->CurrencyEtid, cost}}));
    if (!purchase.successful()) co_return;
    WrapErrors(game::FeatureHooks::ScoreAchievements(game::Purchase, {{game::CollectionTile, 1}}));
    Stats::Count(StatsAction::cosmetics_currency_spent, {{StatsProp::collection, running->StatsName()},
                                                         {StatsProp::quantity, cost},
                                                         {StatsProp::entity_template_name, ET::GetName(etid)}});
    Cosmetics().MarkPurchaseBadge(running->Event);
    if (node && OnPurchased) OnPurchased();
    co_await CosmeticUnlockedDialog::Display(etid, "collections");
    // Refreshes again, since the player may have equipped the tile in the dialog.
    if (node && OnPurchased) OnPurchased();
}

DetachedTask<void> CollectionsTileGridItem::Use() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || !OwnsTile(tileEtid)) co_return;
    co_await Cosmetics().UseCosmetic(tileEtid, game::CosmeticType_Tile);
    if (node && OnPurchased) OnPurchased();
}

// --- The screen

void CollectionsView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    using View = CollectionsView;
    d.Bind<&View::collectionNameLabel, &View::collectionSliderPercentText, &View::playMoreTurnsLabel,
           &View::getMoreCurrencyLabel, &View::gachaPartCostText, &View::progressSlider, &View::timerLabel,
           &View::collectionCurrencyResourceWidget, &View::collectionRewardTileIcon, &View::collectionItemSwitch,
           &View::gachaVariantSwitch, &View::rvButton, &View::rvCooldown, &View::rvCooldownTimer, &View::shopButton,
           &View::rvLabel, &View::rvIcon, &View::gridCellPrefab>();
    d.Bind<&View::OnHelpClicked, &View::OnCollectionCurrencyClicked, &View::OnRvClicked, &View::OnBottomPlayClicked,
           &View::OnPurchaseGachaClicked, &View::OnClaimClicked, &View::OnUseClicked, &View::OnGoToCosmeticInventory>();
}

Task<void> CollectionsView::Open() {
    BaseScene* scene = ServiceLocator::UI->ActiveScene();
    if (scene && scene->InputEnabled() && RunningCollection::Find() &&
        !dynamic_cast<CollectionsView*>(scene->GetActiveScreenView()))
        co_await scene->BeginShowScreenAsync("CollectionsView");
}

void CollectionsView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    Setup();
}

void CollectionsView::OnShown(bool back) {
    ScreenView::OnShown(back);
    Stats::Count(StatsAction::view_cosmetics_collection);
    const auto running = RunningCollection::Find();
    if (!running) return;
    if (Cosmetics().ShouldBadgeEvent(running->Event)) Cosmetics().MarkEventBadgeSeen(running->Event);
    if (!Cosmetics().HasSeenIntro(&running->Event)) OnHelpClicked();
}

/// Also opens the prize wheel if a spin is available and the player goes back without having opened the wheel.
void CollectionsView::OnHidding(bool back) {
    ScreenView::OnHidding(back);
    const auto running = RunningCollection::Find();
    if (!back || !running || !running->Wheel() || std::exchange(hasSeenWheel, true)) return;
    WrapErrors(EarnFreeCurrency(running->Shop()));
}

void CollectionsView::Setup() {
    const auto running = RunningCollection::Find();
    if (!running) return;
    LeaveWhenRunEnds(*this, &RunningCollection::CurrentRun);
    hasSeenWheel = false;
    SafeSetText(collectionNameLabel, running->Name());
    collectionCurrencyResourceWidget->Init(running->CurrencyEtid);
    SafeSetText(getMoreCurrencyLabel, game::General, "collection_event_get_more",
                {{"currency", Loc::GetFriendlyName(*game::ET::Get(running->CurrencyEtid), 2)}});
    Cosmetics().MarkPurchaseBadge(running->Event);
    SafeSetText(gachaPartCostText, std::to_string(running->Event.Content->gacha_part_currency_cost()));
    running->ShowTimeLeft(*timerLabel);
    const auto track = game::TrackOf(*GameState::Player, *game::ET::Get(running->Event.Etid), GameTime::Now());
    const int pointsToNextTier =
        track.TierPoints.empty() ? 0 : track.TierPoints[std::size_t(track.CurrentTier())] - track.Points;
    SafeSetText(playMoreTurnsLabel, game::General, "collection_play_turns",
                {{"num", std::to_string(std::max(1, pointsToNextTier))}});
    while (int(gridCells.size()) < running->State.tile_etids_size()) {
        auto& cell = platform::Copy(*gridCellPrefab->node, gridCellPrefab->node->Parent());
        gridCells.emplace_back(cell.Get<CollectionsTileGridItem>())->OnPurchased = [this] { RenderTop(); };
    }
    RenderTop();
}

void CollectionsView::RenderTop() {
    ObserveVideos(*this, [this] { RenderTop(); }, [this] { return !isBusy; });
    const auto running = RunningCollection::Find();
    if (!running) return;
    const auto& eventState = running->State;
    for (int i = 0; i < int(gridCells.size()); ++i) {
        gridCells[std::size_t(i)]->node->SetActive(i < eventState.tile_etids_size());
        if (i < eventState.tile_etids_size()) gridCells[std::size_t(i)]->Render(eventState.tile_etids(i));
    }
    const int owned = game::CountCollected(Record(), eventState), count = eventState.tile_etids_size();
    progressSlider->Setup(owned, std::max(1, count));
    SafeSetText(collectionSliderPercentText, running->ProgressPercentText());
    const bool isComplete = running->IsComplete();
    shopButton->SetActive(running->NeedsCurrency());
    const auto& mystery = running->Event.Content->mystery_icon();
    if (!isComplete && !mystery.path().empty())
        SafeSetIcon(collectionRewardTileIcon, mystery);
    else if (const auto* reward = FindTile(eventState.reward_tile_etid()))
        SetTileIcon(collectionRewardTileIcon, reward->tile_icon());
    const bool isRewardDue = isComplete && !OwnsTile(eventState.reward_tile_etid());
    gachaVariantSwitch->SetState(isRewardDue ? "claim" : isComplete ? "none" : running->IsGacha ? "gacha" : "normal");
    collectionItemSwitch->SetState(!isComplete                                       ? "active"
                                   : isRewardDue                                     ? "claim"
                                   : EquippedTile() == eventState.reward_tile_etid() ? "using"
                                                                                     : "use");
    VideoOfferView{rvButton, rvCooldown, rvCooldownTimer, "video_next", rvLabel, rvIcon}.Show(running->Shop(),
                                                                                              [this] { RenderTop(); });
}

void CollectionsView::OnHelpClicked() {
    if (const auto running = RunningCollection::Find()) WrapErrors(CollectionEventIntroDialog::Display());
}

void CollectionsView::OnRvClicked() {
    WrapErrors([](CollectionsView& self) -> DetachedTask<void> {
        const auto running = RunningCollection::Find();
        const ReentrancyGuard guard(self.isBusy);
        if (!running || !guard) co_return;
        self.hasSeenWheel = true;
        co_await EarnFreeCurrency(running->Shop());
        if (self.node) self.RenderTop();
    }(*this));
}

void CollectionsView::OnBottomPlayClicked() {
    WrapErrors(BeginAndOpen(Scene(), {.Source = "collection_event_screen", .Options = {.forceBotMatch = true}}));
}

void CollectionsView::OnGoToCosmeticInventory() { ShowCosmeticInventoryView("collection_event_screen", "TILE"); }

DetachedTask<void> CollectionsView::BuyPart() {
    const ReentrancyGuard guard(isBusy);
    const auto running = RunningCollection::Find();
    if (!guard || !running || !running->IsGacha) co_return;
    if (running->CurrencyBalance() < running->Event.Content->gacha_part_currency_cost()) {
        co_await DisplayCollectionShop();
        co_return;
    }
    const auto purchase = co_await Enqueue(game::CreateCollectionEventPurchaseGachaCommand(running->Event.Etid));
    const int partTileEtid = purchase.collection_event_gacha_purchase().cosmetic_part_etid();
    const auto* tile = FindTile(partTileEtid);
    if (!tile) co_return;
    const int partsOwned = game::CountTileParts(Record(), partTileEtid);
    Stats::Count(StatsAction::cosmetics_buy_part,
                 {{StatsProp::collection, running->StatsName()},
                  {StatsProp::tile_id, ET::GetName(partTileEtid)},
                  {StatsProp::tile_complete, partsOwned == tile->num_parts_required()},
                  {StatsProp::tile_parts_remaining, tile->num_parts_required() - partsOwned}});
    co_await CollectionEventGachaRewardDialog::Display(partTileEtid);
    if (node) RenderTop();
}

DetachedTask<void> CollectionsView::Claim() {
    const ReentrancyGuard guard(isBusy);
    const auto running = RunningCollection::Find();
    if (!guard || !running) co_return;
    co_await ClaimCollectionReward(running->Event.Etid);
    if (node) RenderTop();
}

DetachedTask<void> CollectionsView::UseReward() {
    const ReentrancyGuard guard(isBusy);
    const auto running = RunningCollection::Find();
    if (!guard || !running || !OwnsTile(running->State.reward_tile_etid())) co_return;
    co_await Cosmetics().UseCosmetic(running->State.reward_tile_etid(), game::CosmeticType_Tile);
    if (node) RenderTop();
}

} // namespace client
