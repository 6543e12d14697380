#include "modes/events/DraftEvents.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "modes/duel_journey/DuelJourneyManager.h"
#include "modes/events/GameEventManager.h"
#include "platform/core/Log.h"
#include "state/ET.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/ObservedRun.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"

namespace game {

PlayerCommand CreateInitDraftStateCommand(std::int64_t eventId) {
    InitDraftStateCommand payload;
    payload.set_event_id(eventId);
    return Command(std::move(payload));
}

static PlayerCommandResult ExecuteCommand(const InitDraftStateCommand& command, CommandScope& scope) {
    const auto* tuning = FindComponent<DraftEventTuningComponent>(scope.player, KnownETs::DefaultDraftEventTuning);
    if (!tuning) return ErrorResult("There is no draft event");
    Player& player = scope.player.record;
    auto& states = *player.mutable_draft_states();
    const bool isPayer = player.lifetime_spend_cents() > 0 || player.lifetime_spend_subscription_cents() > 0;
    DraftEventState& state = states[command.event_id()] = {};
    state.set_event_id(command.event_id());
    *state.mutable_created_on() = ToTimestamp(scope.now);
    *state.mutable_costs() = isPayer ? tuning->payer_cost() : tuning->non_payer_cost();
    *state.mutable_reward_structure() = isPayer ? tuning->payer_rewards() : tuning->non_payer_rewards();
    for (auto entry = states.begin(); entry != states.end();)
        if (scope.now - ToTime(entry->second.created_on()) > std::chrono::hours(14 * 24))
            entry = states.erase(entry);
        else
            ++entry;
    return OkResult();
}

void AddDraftEventCommands(CommandTable& commands) { commands.Add<InitDraftStateCommand>(); }

const DraftEventState* FindDraftState(const Player& player, std::int64_t eventId) {
    const auto found = player.draft_states().find(eventId);
    return found == player.draft_states().end() ? nullptr : &found->second;
}

} // namespace game

namespace client {

namespace {

const platform::Log draftLog("client.DraftEventView");

/// Returns the duel journey's boss with this id, or null.
const game::DuelJourneyLocalComponent::Character* FindBoss(const std::string& id) {
    const auto* journey = ET::Find<game::DuelJourneyLocalComponent>(game::KnownETs::DuelJourneyLocalTuning);
    if (!journey) return nullptr;
    const auto boss = std::ranges::find(journey->boss_characters(), id, [](const auto& known) { return known.id(); });
    return boss == journey->boss_characters().end() ? nullptr : &*boss;
}

Run CurrentRun() {
    const auto event = FindActiveDraftEvent();
    return event ? Run{event->UniqueId} : Run();
}

} // namespace

std::optional<EventInstance> FindActiveDraftEvent() {
    std::optional<EventInstance> last;
    if (ServiceLocator::Events)
        for (EventInstance& event : ServiceLocator::Events->GetActiveEvents())
            if (event.Type == EventType::Draft) last = std::move(event);
    return last;
}

void DraftEventViewListItem::Describe(platform::Description& d) {
    d.Bind<&DraftEventViewListItem::Name, &DraftEventViewListItem::StageLabel, &DraftEventViewListItem::PlayButton,
           &DraftEventViewListItem::OnPlayClicked>();
    d.Optional<&DraftEventViewListItem::ProfileImage, &DraftEventViewListItem::FrameOn,
               &DraftEventViewListItem::FrameOff>();
}

void DraftEventViewListItem::Init(const game::DraftEventTuningTier& tier, int tierNum,
                                  const game::DraftEventState& state) {
    if (const auto* boss = FindBoss(tier.dj_identity())) {
        SafeSetText(Name, BossName(boss->name()));
        SafeSetSprite(ProfileImage, "Art/Avatars/" + boss->bot_icon());
    }
    SafeSetText(StageLabel, game::General, "draft_stage", {{"stage", std::to_string(tierNum)}});
    const int nextTier = state.threshold_achieved() + 1;
    PlayButton->SetActive(tierNum == nextTier && state.lives_remaining() > 0);
    SafeSetActive(FrameOn, tierNum >= nextTier);
    SafeSetActive(FrameOff, tierNum < nextTier);
}

void DraftEventViewListItem::OnPlayClicked() { WrapErrors(ServiceLocator::DuelJourney->PlayLevel()); }

void DraftEventView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&DraftEventView::Items, &DraftEventView::timeLeftText, &DraftEventView::OnHelpClicked>();
}

void DraftEventView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    LeaveWhenRunEnds(*this, &CurrentRun);
    WrapErrors(Setup());
}

platform::Task<void> DraftEventView::Setup() {
    const auto event = FindActiveDraftEvent();
    const auto* tuning = ET::Find<game::DraftEventTuningComponent>(game::KnownETs::DefaultDraftEventTuning);
    if (!event || !tuning) co_return draftLog.Error("There is no draft event to show");
    const game::Player& player = GameState::Player->record;
    if (!game::FindDraftState(player, event->UniqueId))
        co_await Enqueue(game::CreateInitDraftStateCommand(event->UniqueId));
    const game::DraftEventState* state = game::FindDraftState(player, event->UniqueId);
    if (!state) co_return Back();
    for (std::size_t i = 0; i < Items.size(); ++i) {
        const auto tier = tuning->tuning_tiers().find(int(i) + 1);
        Items[i]->node->SetActive(tier != tuning->tuning_tiers().end());
        if (tier != tuning->tuning_tiers().end()) Items[i]->Init(tier->second, int(i) + 1, *state);
    }
    timeLeftText->Show({.End = event->EndsOn, .TextKey = "duel_journey_time_left", .Format = &TimeLeftLabel::TwoParts});
}

void DraftEventView::OnHelpClicked() {
    WrapErrors(HowToPlayDialog::Display("UI/DuelJourney/DuelJourneyTutorialDialog"));
}

void RegisterDraftEvents(Features& features) {
    game::AddDraftEventCommands(*features.commands);
    features.Widget<DraftEventViewListItem>();
    HomeEntries::Get().AddScreen<DraftEventView>("DraftEventView", "UI/Events/DraftEventView");
}

} // namespace client
