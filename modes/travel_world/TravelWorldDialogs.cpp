#include "modes/travel_world/TravelWorldDialogs.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/rules/TurnProgress.h"
#include "modes/CurrencyShop.h"
#include "modes/EventVideos.h"
#include "modes/travel_world/TravelWorldManager.h"
#include "modes/travel_world/TravelWorldView.h"
#include "progression/achievements/Goals.h"
#include "social/profile/PlayerCard.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/RequirementValues.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/places/HomeCards.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

using platform::Task;
namespace KnownETs = game::KnownETs;

namespace {

constexpr const char *rulesLayout = "UI/TravelWorld/TravelWorldHowToPlayDialog",
                     *shopLayout = "UI/TravelWorld/TravelWorldShopDialog",
                     *introductionLayout = "UI/TravelWorld/TravelWorldNewFeatureDialog",
                     *introductionSeenFlag = "has_seen_travel_world_new_feature";

bool IsUnlocked() { return ServiceLocator::TravelWorldManager && Travel().IsFeatureUnlocked(); }
bool HasPlacesLeft() { return IsUnlocked() && !game::HasSeenAllPlaces(*GameState::Player); }
bool IsTravelScreenOpen() {
    const auto* scene = ServiceLocator::UI->ActiveScene();
    return scene && dynamic_cast<const TravelWorldView*>(scene->GetActiveScreenView());
}

} // namespace

// --- The diary

void TravelWorldDiaryGridItem::Describe(platform::Description& d) {
    d.Bind<&TravelWorldDiaryGridItem::VisitedContainer, &TravelWorldDiaryGridItem::VisitedCityImage,
           &TravelWorldDiaryGridItem::CityNameLabel>();
}

void TravelWorldDiaryGridItem::OnNewDataReceived() {
    // 0 stands for a place that the player has not uncovered yet.
    const int etid = DataAs<TravelWorldDiaryGridCellData>().LocationEtid;
    const auto* place = etid ? game::TravelLocation(*GameState::Player, etid) : nullptr;
    VisitedContainer->SetActive(place);
    SafeSetText(CityNameLabel, place ? Loc::alize(place->name()) : "???");
    if (place) SafeSetIcon(VisitedCityImage, place->image());
}

void TravelWorldDiaryDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&TravelWorldDiaryDialog::GridView, &TravelWorldDiaryDialog::discoveredAmountText>();
}

Task<bool> TravelWorldDiaryDialog::Display() {
    Stats::Count(StatsAction::travel_diary_enter);
    WrapErrors(Enqueue(game::CreateSetFlagCommand("travel_diary_badge", 0)));
    return ShowForAnswer<bool>("UI/TravelWorld/TravelWorldDiaryDialog");
}

/// Lists the uncovered places first, then a "???" for each of the others.
void TravelWorldDiaryDialog::Show() {
    answer = true;
    GridItems cells;
    const auto add = [&](int etid) {
        auto cell = std::make_shared<TravelWorldDiaryGridCellData>();
        cell->LocationEtid = etid;
        cells.push_back(std::move(cell));
    };
    const auto places = game::TravelLocations(*GameState::Player);
    for (const int etid : game::CompletedTravelLocations(*GameState::Player)) add(etid);
    SafeSetText(discoveredAmountText, fmt::format("{}/{}", cells.size(), places.size()));
    while (cells.size() < places.size()) add(0);
    GridView->Init();
    GridView->Populate(std::move(cells));
}

// --- Rules and shop

Task<void> DisplayTravelRules() {
    Stats::Count(StatsAction::travel_view_how_to_pop_up);
    Travel().MarkIntroSeen();
    if (co_await HowToPlayDialog::Display(rulesLayout) && !IsTravelScreenOpen())
        co_await TravelWorldView::Open("pop_up");
}

Task<game::ShopPurchaseResult> DisplayTravelShop() {
    // This shop sells stamps, which only serve to uncover places. Once all are uncovered, there is nothing to buy.
    if (!HasPlacesLeft()) co_return game::ShopPurchaseResult();
    Stats::Count(StatsAction::travel_open_shop);
    const auto& tuning = *game::TravelWorldTuning(*GameState::Player);
    const auto& videoTuning = tuning.rv_tuning();
    const int currency = tuning.currency_etid(), amount = videoTuning.currency_reward_amount();
    co_return co_await CurrencyShopDialog::Display(
        {.Layout = shopLayout,
         .Source = "travel_world_shop",
         .PurposeText = Loc::alize("travel_world_shop_use"),
         .CurrencyEtid = currency,
         .VideoAmount = amount,
         .VideoText =
             Loc::alize(tuning.shop_rv_loc(), {{"resource", Loc::GetFriendlyName(*ET::Get(currency), amount)}}),
         .Offers = tuning.shop_items(),
         .VideoCommand = [currency, amount] { return game::CreateTravelWorldRvCommand(currency, amount); },
         .NextVideoAt =
             [&videoTuning] {
                 const auto& player = GameState::Player->record;
                 return game::NextEventVideoAt(player.travel_world_state(), game::EventVideoCap(player, videoTuning),
                                               GameTime::Now());
             },
         .OnCurrencyEarned =
             [amount] {
                 Stats::Count(StatsAction::travel_currency_earn,
                              {{StatsProp::source, std::string("rewarded_video")}, {StatsProp::quantity, amount}});
             }});
}

// --- At home

/// Introduces the mode on the home screen. Shown once, and only to players who have never opened the mode.
static Task<bool> PromptTravelWorld(HomeArrival) {
    if (!IsUnlocked() || game::CheckFlag(*GameState::Player, introductionSeenFlag) || Travel().WasVisited())
        co_return false;
    Stats::Count(StatsAction::travel_view_new_pop_up);
    WrapErrors(Enqueue(game::CreateSetFlagCommand(introductionSeenFlag, 1)));
    if (co_await HowToPlayDialog::Display(introductionLayout)) co_await TravelWorldView::Open("popup");
    co_return true;
}

static std::optional<TurnProgress> GetTurnProgress(const TurnSummary&) {
    const auto* goal = IsUnlocked() ? game::ET::Get(KnownETs::FeatureTravelWorld) : nullptr;
    return goal ? ProgressOfTurn(*goal) : std::nullopt;
}

void RegisterTravelWorld(Features& features) {
    game::AddTravelWorldCommands(*features.commands);
    features.Manager(ServiceLocator::TravelWorldManager);
    game::RegisterRequirement(game::TravelWorldActiveLocationRequirement,
                              [](const game::LivePlayer& player, auto&, auto) {
                                  return int(game::FindOpenTravelLocation(player.record) != nullptr);
                              });
    game::AddOpenGoals("travel_world", [](const game::LivePlayer& player) -> game::OpenGoals {
        const auto* goal =
            HasPlacesLeft() ? player.Templates().GetEntityTemplateById(KnownETs::FeatureTravelWorld) : nullptr;
        return goal ? game::OpenGoals{goal} : game::OpenGoals();
    });
    TurnProgressBars::Add(TurnProgressBars::TravelWorld, &GetTurnProgress);
    ResourceWidget::Shops[KnownETs::TravelWorldCurrency] = [] { WrapErrors(DisplayTravelShop()); };

    PlayerCard::Travels = {.IsShown = [](const PlayerProfile& profile) { return profile.IsMe() && IsUnlocked(); },
                           .Open = [](auto&) { WrapErrors(TravelWorldDiaryDialog::Display()); },
                           .HasUnseenItems = [] { return game::CheckFlag(*GameState::Player, "travel_diary_badge"); }};

    HomeEntries& home = HomeEntries::Get();
    home.AddScreen<TravelWorldView>("TravelWorldView", "UI/TravelWorld/TravelWorldView");
    home.AddEntry<TravelWorldCarouselItem>(HomeCard::TravelWorld, "UI/TravelWorld/TravelWorldCarouselItem",
                                           &HasPlacesLeft);
    HomeCards::Get().SetRank(HomeCard::TravelWorld,
                             [] { return Travel().CanOpenSquare() ? HomeCards::Claimable : HomeCards::Inactive; });
    home.AddEntry<TravelWorldCarouselItem>(EventsCard::TravelWorld, "UI/TravelWorld/TravelWorldEventView", &IsUnlocked);
    home.AddBadge(HomeBadge::ClaimableEvent,
                  [] { return IsUnlocked() && (!Travel().WasVisited() || Travel().CanOpenSquare()); });
    home.AddPrompt(HomePrompt::TravelWorldIntro, &PromptTravelWorld);
    home.AddDestination(KnownETs::FeatureTravelWorld, [](const std::string& source) {
        if (IsUnlocked()) WrapErrors(TravelWorldView::Open(source));
    });

    features.Widget<TravelWorldDiaryGridItem>();
    features.Widget<TravelWorldViewPin>();
    features.Widget<TravelWorldViewSection>();
    features.Layout<CurrencyShopDialog>(shopLayout);
    features.Layout<HowToPlayDialog>(introductionLayout);
    features.Layout<HowToPlayDialog>(rulesLayout);
    features.Layout<TravelWorldDiaryDialog>("UI/TravelWorld/TravelWorldDiaryDialog");
}

} // namespace client
