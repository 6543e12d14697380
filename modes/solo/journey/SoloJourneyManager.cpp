#include "modes/solo/journey/SoloJourneyManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "levels/SoloLevels.h"
#include "modes/solo/SoloModeManager.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/events/EventManager.h"
#include "services/social/SocialManager.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Requirements.h"
#include "state/Rewards.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

namespace {

const platform::Log journeyLog("client.SoloJourneyManager");
constexpr const char *SeenEventFlag = "solo_journey_seen_event", *prizeReason = "solo_journey";

int FindConfigIndex(const SoloJourneyEvent& event) {
    const auto matching = std::ranges::find_if(event.config.configs, [](const auto& config) {
        return bool(game::CheckRequirements(config.requirements, *GameState::Player, GameTime::Now()));
    });
    return matching == event.config.configs.end() ? 0 : int(matching - event.config.configs.begin());
}

} // namespace

void SoloJourneyManager::Init() { GameState::Player->events.On(*this, &SoloJourneyManager::OnLevelCompleted); }

/// Reloads the events when a new session has replaced the EventManager.
void SoloJourneyManager::Update() {
    const auto social = ServiceLocator::Social;
    if (!social || !social->Events || source == social->Events || social->Events->Catalog().empty()) return;
    source = social->Events;
    social->Events->changed.Add(*this, &SoloJourneyManager::ReadEvents);
    ReadEvents();
}

void SoloJourneyManager::ReadEvents() {
    std::vector<SoloJourneyEvent> journeys;
    for (const auto& event : source->Catalog())
        if (auto journey = SoloJourneyEvent::Parse(event.UniqueId, event.StartsOn, event.EndsOn, event.Configuration))
            journeys.push_back(std::move(*journey));
    SetEvents(std::move(journeys));
}

void SoloJourneyManager::SetEvents(std::vector<SoloJourneyEvent> newEvents) {
    events = std::move(newEvents);
    std::ranges::sort(events, {}, &SoloJourneyEvent::endsOn);
    generatedLevelsEventId = 0;
    MovePrizeToPending(); // older versions of the game may have left the prize of a finished journey ungranted
    if (const auto* event = GetCurSoloJourneyEvent();
        event && game::CanResumeSoloJourney(GameState::Player->record, event->uniqueId))
        WrapErrors(Enqueue(game::CreateResumeSoloJourneyCommand(event->uniqueId)));
}

bool SoloJourneyManager::IsUnlocked() const {
    return GameState::Player && game::CheckFeature(*GameState::Player, KnownETs::FeatureSoloJourney, GameTime::Now());
}

const SoloJourneyEvent* SoloJourneyManager::GetCurSoloJourneyEvent() const {
    const auto now = GameTime::Now();
    for (const auto& event : events)
        if (event.startsOn <= now && now < event.endsOn) return &event;
    return nullptr;
}

const SoloJourneyEvent* SoloJourneyManager::GetEventInstance() const {
    if (const auto* running = GetCurSoloJourneyEvent()) return running;
    for (const auto& event : events | std::views::reverse)
        if (event.endsOn <= GameTime::Now()) return &event;
    return nullptr;
}

Run SoloJourneyManager::CurrentRun() const {
    const auto* event = GetCurSoloJourneyEvent();
    return {.id = event ? event->uniqueId : 0};
}

std::optional<game::Time> SoloJourneyManager::GetNextEventStartTime() const {
    std::optional<game::Time> next;
    for (const auto& event : events)
        if (event.startsOn > GameTime::Now() && (!next || event.startsOn < *next)) next = event.startsOn;
    return next;
}

const game::SoloJourneyLocalState& SoloJourneyManager::GetState() const {
    const auto* event = GetEventInstance();
    return game::SoloJourneyOf(GameState::Player->record, event ? event->uniqueId : 0);
}

const std::vector<SoloJourneyManager::Level>& SoloJourneyManager::GetLevels() {
    static const std::vector<Level> none;
    const auto* event = GetEventInstance();
    if (!event) return none;
    if (generatedLevelsEventId == event->uniqueId) return generatedLevels;
    int index = GetState().config_index();
    if (index < 0 || index >= int(event->config.configs.size())) {
        index = FindConfigIndex(*event);
        WrapErrors(Enqueue(game::CreateSoloJourneySetConfigIndexCommand(event->uniqueId, index)));
    }
    generatedLevels = GenerateLevels(*event, index);
    generatedLevelsEventId = event->uniqueId;
    return generatedLevels;
}

std::vector<SoloJourneyManager::Level> SoloJourneyManager::GenerateLevels(const SoloJourneyEvent& event,
                                                                          int configIndex) {
    const auto& config = event.config.configs.at(configIndex);
    game::RandomManager random(std::uint32_t(event.Id32()));
    const auto* count = PickByChance(config.levelCounts, random);
    std::vector<Level> levels(count ? count->count : config.levelCounts.back().count);
    for (auto& level : levels) {
        const auto* board = PickByChance(config.boardDifficulties, random);
        level.boardDifficulty = board ? board->difficulty : "Easy";
    }
    return levels;
}

void SoloJourneyManager::MovePrizeToPending() {
    const auto& journey = GameState::Player->record.solo_journey_state();
    const auto event = std::ranges::find(events, journey.event_id(), &SoloJourneyEvent::uniqueId);
    if (event == events.end() || journey.rewards_claimed() || journey.config_index() < 0 ||
        journey.config_index() >= int(event->config.configs.size()) ||
        journey.progress() < int(GenerateLevels(*event, journey.config_index()).size()))
        return;
    std::vector<game::PlayerCommand> commands{game::CreateClaimSoloJourneyRewardsCommand(event->uniqueId, {})};
    if (!event->rewards.empty())
        commands.push_back(game::CreateAddPendingRewardCommand({event->rewards.begin(), event->rewards.end()},
                                                               prizeReason, KnownETs::FeatureSoloJourney));
    WrapErrors(EnqueueTogether(std::move(commands)));
}

const game::PendingReward* SoloJourneyManager::FindPendingPrize() const {
    const auto& pendingRewards = GameState::Player->record.pending_rewards();
    const auto prize = std::ranges::find(pendingRewards, prizeReason, &game::PendingReward::pending_reward_reason);
    return GetState().rewards_claimed() && prize != pendingRewards.end() ? &*prize : nullptr;
}

const game::SoloJourneyLocalComponent::Map* SoloJourneyManager::GetMap() const {
    const auto* tuning = ET::Find<game::SoloJourneyLocalComponent>(KnownETs::SoloJourneyTuning);
    if (!tuning || tuning->maps().empty()) return nullptr;
    const auto* event = GetEventInstance();
    if (!event) return &tuning->maps(0);
    const auto& rotation = event->config.generalConfig;
    return &tuning->maps(rotation ? rotation->IndexAt(event->startsOn, tuning->maps_size())
                                  : WrapIndex(event->Id32(), tuning->maps_size()));
}

bool SoloJourneyManager::HasSeenEvent() const {
    const auto* event = GetEventInstance();
    return !event || game::GetFlag(GameState::Player->record, SeenEventFlag, -1) == event->Id32();
}
void SoloJourneyManager::SetSeenEvent() {
    if (!HasSeenEvent()) WrapErrors(Enqueue(game::CreateSetFlagCommand(SeenEventFlag, GetEventInstance()->Id32())));
}

Task<bool> SoloJourneyManager::PlayLevel() {
    const ReentrancyGuard guard(isStartingLevel);
    if (!guard || !co_await BeginLevel()) co_return false;
    co_await BeginSoloGame({game::SoloBoard::SoloJourney}, false);
    co_return true;
}

Task<bool> SoloJourneyManager::BeginLevel() {
    const auto* event = GetCurSoloJourneyEvent();
    // Copies the id, since the events may be reloaded while the board is created.
    const std::int64_t eventId = event ? event->uniqueId : 0;
    const int progress = GetState().progress();
    if (!event || progress >= int(GetLevels().size())) co_return false;
    const auto difficulty = GetLevels()[progress].boardDifficulty;
    journeyLog.Info("Starting solo journey level for event {}, progress: {}", eventId, progress);
    if (!GetState().has_game_state() || !IsValidSoloBoard(GetState().game_state())) {
        auto board = co_await CreateSoloLevel(difficulty);
        if (!board) co_return false;
        const auto result =
            co_await Enqueue(game::CreateSoloJourneyGamePlayCommand(eventId, difficulty, std::move(*board)));
        if (!result.successful()) co_return false;
    }
    LogMatch(false, progress + 1, difficulty);
    co_return true;
}

Task<std::vector<game::Grant>> SoloJourneyManager::ClaimRewards() {
    std::vector<game::Grant> rewards;
    if (const auto* prize = FindPendingPrize()) {
        rewards.assign(prize->rewards().begin(), prize->rewards().end());
        co_await Enqueue(game::CreateClaimPendingRewardCommand(*prize));
    }
    co_return rewards;
}

void SoloJourneyManager::LogSoloJourneyEnter(const std::string& source) {
    Stats::Count(StatsAction::solo_journey_enter,
                 {{StatsProp::levels, int(GetLevels().size())}, {StatsProp::source, source.empty() ? "none" : source}});
}

void SoloJourneyManager::OnLevelCompleted(const game::SoloJourneyStateUpdateModelEvent&) {
    const int level = GetState().progress();
    if (level > 0 && level <= int(GetLevels().size())) LogMatch(true, level, GetLevels()[level - 1].boardDifficulty);
    MovePrizeToPending();
}

void SoloJourneyManager::LogMatch(bool isWon, int level, const std::string& difficulty) {
    Stats::Count(isWon ? StatsAction::solo_journey_win_match : StatsAction::solo_journey_start_match,
                 {{StatsProp::level, level},
                  {StatsProp::levels_left, int(GetLevels().size()) - GetState().progress()},
                  {StatsProp::puzzle_size, difficulty}});
}

void SoloJourneyManager::ScheduleLocalNotifs(const ScheduleReminder& schedule) const {
    const auto nextStart = IsUnlocked() ? GetNextEventStartTime() : std::nullopt;
    if (!nextStart) return;
    const auto localStart = ToLocalTime(*nextStart);
    auto morning = platform::GetStartOfDay(localStart) + std::chrono::hours(9);
    if (morning < localStart) morning += std::chrono::days(1);
    schedule(FromLocalTime(morning), Loc::alize(game::Notifications, "sj_starting_notif_title"),
             Loc::alize(game::Notifications, "sj_starting_notif_body"));
}

bool IsSoloJourneyActive() { return ServiceLocator::SoloJourney && ServiceLocator::SoloJourney->IsActive(); }

} // namespace client
