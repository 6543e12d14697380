#include "modes/collections/Collections.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "cosmetics/CosmeticsManager.h"
#include "match/lobby/NewMatches.h"
#include "match/rules/TurnProgress.h"
#include "modes/collections/CollectionDialogs.h"
#include "modes/collections/CollectionRules.h"
#include "progression/achievements/Goals.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Grants.h"
#include "state/RequirementValues.h"
#include "state/Resources.h"
#include "ui/Icons.h"
#include "ui/places/HomeCards.h"
#include "ui/places/Pace.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

using platform::Task;

namespace {

bool IsCollectionRunning() { return RunningCollection::Find().has_value(); }

/// Shows the running collection and its progress, at home and on the events page.
class CollectionEventCarouselItem : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        using Item = CollectionEventCarouselItem;
        d.Bind<&Item::TitleLabel, &Item::RewardTile, &Item::CollectionResource, &Item::Progress, &Item::NewBadge,
               &Item::PurchaseBadge, &Item::OnClicked>();
        d.Optional<&Item::Ribbon, &Item::DescLabel, &Item::TimerLabel, &Item::ShareLabel, &Item::OnHelpClicked>();
    }

private:
    void OnCreated() override { HomeEntries::Get().changed.Add(*this, &CollectionEventCarouselItem::Setup); }
    void OnEnabled() override { Setup(); }
    void Setup() {
        const auto running = RunningCollection::Find();
        if (!running) return;
        const auto& content = *running->Event.Content;
        SafeSetText(TitleLabel, running->Name());
        SafeSetText(DescLabel, Loc::alize(content.events_tab_desc(), {{"event_name", running->Name()}}));
        SafeSetColor(Ribbon,
                     content.has_carousel_ribbon_color() ? content.carousel_ribbon_color() : content.ribbon_color());
        CollectionResource->Init(running->CurrencyEtid);
        if (const auto* tile = ET::Find<game::CosmeticComponent>(running->State.reward_tile_etid()))
            SetTileIcon(RewardTile, tile->tile_icon());
        if (TimerLabel) running->ShowTimeLeft(*TimerLabel);
        Progress->Setup(game::CountCollected(GameState::Player->record, running->State),
                        std::max(1, running->State.tile_etids_size()));
        SafeSetText(ShareLabel, running->ProgressPercentText());
        NewBadge->SetActive(Cosmetics().ShouldBadgeEvent(running->Event));
        PurchaseBadge->SetActive(Cosmetics().ShouldBadgeEventPurchase(running->Event));
    }
    void OnClicked() { WrapErrors(CollectionsView::Open()); }
    void OnHelpClicked() { WrapErrors(CollectionEventIntroDialog::Display()); }

    platform::Ref<platform::Text> TitleLabel, DescLabel, ShareLabel;
    platform::Ref<TimeLeftLabel> TimerLabel;
    platform::Ref<platform::Image> RewardTile, Ribbon;
    platform::Ref<client::ResourceWidget> CollectionResource;
    platform::Ref<ProgressBar> Progress;
    platform::Ref<platform::Node> NewBadge, PurchaseBadge;
};

/// Grants the unclaimed reward tiles of complete sets whose event has ended. Returns whether there were any.
Task<bool> ClaimOldRewards() {
    const auto running = RunningCollection::Find();
    std::vector<int> unclaimedEvents;
    for (const auto& [etid, eventState] : GameState::Player->record.collection_event_states())
        if ((!running || running->Event.Etid != etid || running->Event.StateId() != eventState.id()) &&
            game::IsCollectionRewardDue(GameState::Player->record, eventState))
            unclaimedEvents.push_back(etid);
    for (const int etid : unclaimedEvents) co_await ClaimCollectionReward(etid);
    co_return !unclaimedEvents.empty();
}

Task<bool> PromptCollection(HomeArrival) {
    if (!GameState::Player || !ServiceLocator::CosmeticsManager) co_return false;
    if (co_await ClaimOldRewards()) co_return true;
    const auto running = RunningCollection::Find();
    if (!running || !MayOpenEventPrompt()) co_return false;
    if (!Cosmetics().HasSeenIntro(&running->Event) && HasStartedRecently(running->Event.StartTimeUtc)) {
        RecordEventPrompt();
        co_await CollectionEventIntroDialog::Display();
        co_return true;
    }
    const bool isLastDay = running->Event.EndTimeUtc - GameTime::Now() < std::chrono::hours(24);
    if (!isLastDay || running->IsComplete() || Cosmetics().HasSeenEndingDialog(running->Event)) co_return false;
    RecordEventPrompt();
    Cosmetics().MarkEndingDialogSeen(running->Event);
    if (co_await CollectionEventEndingDialog::Display())
        WrapErrors(BeginAndOpen(*ServiceLocator::UI->ActiveScene(),
                                {.Source = "collection_ending", .Options = {.forceBotMatch = true}}));
    co_return true;
}

platform::DetachedTask<void> ClaimTurnProgress() {
    const auto running = RunningCollection::Find();
    if (!running) co_return;
    const auto rewards = co_await ClaimReachedTiers({running->Event.Etid});
    ShowRewardsAfterTurn(rewards);
    for (const auto& grant : rewards)
        Stats::Count(StatsAction::cosmetics_currency_earn, {{StatsProp::collection, running->StatsName()},
                                                            {StatsProp::source, std::string("turns")},
                                                            {StatsProp::quantity, grant.grant_amount()}});
}

void ListenToTurns(Features& features) {
    static const auto listener = std::make_shared<platform::Object>();
    features.AtSessionStart([](bool) -> Task<void> {
        // Claims each reached goal at once, since turns count towards the next goal only after that.
        GameState::Player->events.On<game::AchievementScoredModelEvent>(*listener, [](const auto& scored) {
            const auto running = RunningCollection::Find();
            if (running && running->Event.Etid == scored.entity_template_id()) WrapErrors(ClaimTurnProgress());
        });
        co_await ClaimTurnProgress(); // claims a goal that was reached just before the game was closed
    });
    game::AddOpenGoals("collection", [](const game::LivePlayer& player) -> game::OpenGoals {
        const auto running = RunningCollection::Find();
        const auto* goal = running ? player.Templates().GetEntityTemplateById(running->Event.Etid) : nullptr;
        return goal && goal->components().has_achievement() && !running->IsComplete() ? game::OpenGoals{goal}
                                                                                      : game::OpenGoals();
    });
    TurnProgressBars::Add(TurnProgressBars::CollectionEvent, [](const TurnSummary&) -> std::optional<TurnProgress> {
        const auto running = RunningCollection::Find();
        const bool hasSeenIntro = running && Cosmetics().HasSeenIntro(&running->Event);
        return hasSeenIntro ? ProgressOfTurn(*game::ET::Get(running->Event.Etid)) : std::nullopt;
    });
}

/// Resolves a grant of "the event's currency" to the currency of the running collection. Returns no grant if no
/// collection is running.
std::vector<game::Grant> ResolveCurrencyGrant(const game::LivePlayer&, const game::Grant& grant, platform::Time) {
    const auto running = RunningCollection::Find();
    if (!running) return {};
    return {game::MakeGrant(game::ResourceGrant, running->CurrencyEtid, grant.grant_amount())};
}

} // namespace

void RegisterCollections(Features& features) {
    game::AddCollectionCommands(*features.commands);
    game::FeatureHooks::GetCollectionCurrencyEtid = [] {
        const auto running = RunningCollection::Find();
        return running ? running->CurrencyEtid : 0;
    };
    game::RegisterGrantResolver(game::CollectionCurrencyGrant, &ResolveCurrencyGrant);
    game::RegisterRequirement(game::CollectionEventActiveRequirement,
                              [](const game::LivePlayer&, const game::Requirement& requirement, platform::Time) {
                                  const auto running = RunningCollection::Find();
                                  const int eventEtid = requirement.check_subject_id();
                                  return int(running && (eventEtid < 1 || running->Event.Etid == eventEtid));
                              });
    ListenToTurns(features);

    HomeEntries& home = HomeEntries::Get();
    home.AddScreen<CollectionsView>("CollectionsView", "UI/Collections/CollectionsView");
    home.AddEntry<CollectionEventCarouselItem>(HomeCard::CollectionEvent, "UI/Collections/CollectionEventCarouselItem",
                                               &IsCollectionRunning);
    HomeCards::Get().SetRank(HomeCard::CollectionEvent, [] {
        const auto running = RunningCollection::Find();
        return Cosmetics().ShouldBadgeEventPurchase(running->Event) ? HomeCards::Claimable : HomeCards::Inactive;
    });
    home.AddEntry<CollectionEventCarouselItem>(EventsCard::CollectionEvent, "UI/Collections/CollectionEventView",
                                               &IsCollectionRunning);
    home.AddBadge(HomeBadge::NewEvent, [] {
        const auto running = RunningCollection::Find();
        return running && Cosmetics().ShouldBadgeEvent(running->Event);
    });
    home.AddBadge(HomeBadge::ClaimableEvent, [] {
        const auto running = RunningCollection::Find();
        return running && Cosmetics().ShouldBadgeEventPurchase(running->Event);
    });
    home.AddPrompt(HomePrompt::CollectionEvent, &PromptCollection);

    features.Widget<CollectionsTileGridItem>();
    features.Layout<CollectionEventEndingDialog>("UI/Collections/CollectionEventEndingDialog");
    features.Layout<CollectionEventGachaRewardDialog>("UI/Collections/CollectionEventGachaRewardDialog");
    features.Layout<CollectionEventIntroDialog>("UI/Collections/CollectionEventIntroDialog");
    features.Layout<CurrencyShopDialog>("UI/Collections/CollectionEventShopDialog");
}

} // namespace client
