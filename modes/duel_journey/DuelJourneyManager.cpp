#include "modes/duel_journey/DuelJourneyManager.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "levels/LevelCreatorManager.h"
#include "match/game_over/DuelJourneyEnd.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/practice/PracticeCommands.h"
#include "match/records/MatchResult.h"
#include "match/rules/Match.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/PracticeMatches.h"
#include "platform/core/Dates.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/events/EventManager.h"
#include "services/social/SocialManager.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "state/Purchases.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/Payment.h"
#include "ui/PlayerIcons.h"
#include "ui/UIUtils.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

using platform::DetachedTask;
using platform::Task;
using namespace std::chrono_literals;
namespace KnownETs = game::KnownETs;

namespace {

constexpr const char *firstJourneyFlag = "duel_journey_ftue", *firstJourneyCompleteFlag = "duel_journey_ftue_complete",
                     *firstJourneyTimer = "duel_journey_ftue_activated", *seenEventFlag = "dule_journey_seen_event",
                     *paymentSource = "duel_journey_out_of_lives";
/// Players who installed the game before this date skip the first journey.
const platform::Time minInstallDate =
    platform::Time(std::chrono::sys_days(std::chrono::year(2022) / 6 / 24).time_since_epoch());

const std::string matchId(game::DuelsJourneyMatchId);
/// Fallback avatars for the bots, used if PictureService lists none.
const std::vector<std::string> packedAvatars{"Bear", "Cat", "Fox", "Frog", "Owl", "Panda", "Rabbit", "Robot"};

game::LivePlayer& Player() { return *GameState::Player; }
bool IsHardModeEnabled() { return GetExperimentVariant(ExperimentNames::DuelJourneyHardMode) != 0; }
std::string HardModePromptFlag(std::int64_t eventId) {
    return fmt::format("duel_journey_hard_mode_prompt_{}", eventId);
}

constexpr const char* endSeenFlag = "duel_journey_end_told";
int IdForFlag(const game::DuelJourneyLocalState& journey) { return int(journey.event_id() & 0x7fffffff); }

} // namespace

void DuelJourneyManager::Init() {
    game::FindDuelJourneyGoal =
        [manager = platform::Ref(this)](std::int64_t eventId) -> std::optional<game::DuelJourneyGoal> {
        const auto* event = manager ? manager->FindEvent(eventId) : nullptr;
        if (!event) return std::nullopt;
        const Boss& boss = manager->GetBossCharacter(*event);
        return game::DuelJourneyGoal{int(manager->LevelsOf(*event).levels.size()), boss.id(), boss.name()};
    };
    Player().events.On<game::DuelJourneyBossDefeatedModelEvent>(*this, [this](const auto&) { RegisterForJourney(); });
    if (game::CheckFlag(Player(), firstJourneyFlag)) return;
    const bool isEligible = GetExperimentVariant(ExperimentNames::DuelJourneyFtue) != 0 &&
                            game::ToTime(Player().record.install_date()) >= minInstallDate;
    WrapErrors(Enqueue(game::CreateSetFlagCommand(firstJourneyFlag, isEligible ? 1 : 2)));
}

/// Reloads the events when a new session has replaced the EventManager.
void DuelJourneyManager::Update() {
    const auto social = ServiceLocator::Social;
    if (!social || !social->Events || eventManager == social->Events || social->Events->Catalog().empty()) return;
    eventManager = social->Events;
    social->Events->changed.Add(*this, &DuelJourneyManager::ReadEvents);
    ReadEvents();
    RequestFinalRanks();
}

void DuelJourneyManager::ReadEvents() {
    std::vector<DuelJourneyEvent> journeys;
    for (const auto& event : eventManager->Catalog())
        if (auto journey = DuelJourneyEvent::Parse(event)) journeys.push_back(std::move(*journey));
    SetEvents(std::move(journeys));
}

void DuelJourneyManager::SetEvents(std::vector<DuelJourneyEvent> newEvents) {
    events = std::move(newEvents);
    std::ranges::sort(events, {}, &DuelJourneyEvent::endsOn);
    generatedLevels.clear();
}

/// Registers the player for the current journey, by adding 0 points. Only registered players can claim the reward after
/// the journey's end.
void DuelJourneyManager::RegisterForJourney() {
    const auto* journey = GetEventInstance();
    if (!eventManager || !journey) return;
    const auto event = std::ranges::find(eventManager->Catalog(), journey->uniqueId, &EventInstance::UniqueId);
    if (event != eventManager->Catalog().end()) ServiceLocator::Social->Events->AddPoints(*event, 0);
}

/// Makes the player's rank in ended journeys final at the service. Leaves out journeys whose reward is still unclaimed.
void DuelJourneyManager::RequestFinalRanks() {
    for (const auto& event : eventManager->Catalog()) {
        const auto* journey = FindEvent(event.UniqueId);
        if (journey && journey->endsOn < GameTime::Now() && eventManager->HasRegistered(event.UniqueId) &&
            !IsUnclaimed(*journey))
            WrapErrors([](EventInstance ended) -> Task<void> {
                co_await ServiceLocator::Social->Events->ClaimPlace(std::move(ended));
            }(event));
    }
}

// --- An ended journey

int DuelJourneyManager::CountUnseenWins() const {
    const auto& journey = Player().record.duel_journey_local_state();
    const auto* event = FindEvent(journey.event_id());
    // A journey that is not in the list of events has ended, unless the list is still empty.
    const bool isOver = event ? event->endsOn <= GameTime::Now() : !events.empty();
    const bool isEndSeen = game::GetFlag(Player().record, endSeenFlag, -1) == IdForFlag(journey);
    return isOver && !journey.rewards_claimed() && !isEndSeen ? journey.progress() : 0;
}

Task<void> DuelJourneyManager::MarkEndSeen() {
    co_await Enqueue(game::CreateSetFlagCommand(endSeenFlag, IdForFlag(Player().record.duel_journey_local_state())));
}

// --- The current journey

bool DuelJourneyManager::IsUnlocked() const {
    return GameState::Player && Feature::IsUnlocked(KnownETs::FeatureEvents) &&
           (IsFtueEnabled() || Feature::IsUnlocked(KnownETs::FeatureDuelJourney));
}

const DuelJourneyEvent* DuelJourneyManager::FirstJourney() const {
    const auto activated = game::GetTimer(Player(), firstJourneyTimer);
    if (!IsFtueEnabled() || activated <= 0) return nullptr;
    if (!firstJourneyEvent)
        firstJourneyEvent = DuelJourneyEvent::CreateFirst(game::DuelJourneyTuning(Player(), firstJourneyId),
                                                          platform::FromUnixTime(activated));
    return firstJourneyEvent ? &*firstJourneyEvent : nullptr;
}

const DuelJourneyEvent* DuelJourneyManager::FindEvent(std::int64_t eventId) const {
    if (eventId == firstJourneyId) return FirstJourney();
    const auto found = std::ranges::find(events, eventId, &DuelJourneyEvent::uniqueId);
    return found == events.end() ? nullptr : &*found;
}

bool DuelJourneyManager::IsUnclaimed(const DuelJourneyEvent& event) {
    const auto& journey = Player().record.duel_journey_local_state();
    const int levels = int(LevelsOf(event).levels.size());
    return journey.event_id() == event.uniqueId && !journey.rewards_claimed() && levels > 0 &&
           (journey.progress() >= levels || (journey.progress() + 1 == levels && FindUncountedVictory(event)));
}

/// Returns the player's last match if it was won before the journey ended, but the win is not recorded yet; otherwise
/// null. A win is recorded when the player opens the match's result.
const game::PracticeMatch* DuelJourneyManager::FindUncountedVictory(const DuelJourneyEvent& event) {
    const auto& record = Player().record;
    const auto lastMatch = record.practice_matches().find(matchId);
    const bool isUncounted = lastMatch != record.practice_matches().end() &&
                             lastMatch->second.event_id() == event.uniqueId &&
                             lastMatch->second.status() == game::MatchComplete &&
                             platform::FromUnixTime(double(lastMatch->second.last_move_on())) < event.endsOn &&
                             !Contains(record.recent_matches_completed(), matchId);
    return isUncounted && game::DetermineWinner(lastMatch->second.save_state()) == record.id() ? &lastMatch->second
                                                                                               : nullptr;
}

const DuelJourneyEvent* DuelJourneyManager::GetEventInstance() {
    if (!GameState::Player) return nullptr;
    const auto now = GameTime::Now();
    const auto* playerJourney = Player().record.has_duel_journey_local_state()
                                    ? FindEvent(Player().record.duel_journey_local_state().event_id())
                                    : nullptr;
    if (playerJourney && IsUnclaimed(*playerJourney)) return playerJourney;
    if (const auto* first = FirstJourney(); first && now < first->endsOn) return first;
    for (const auto& event : events)
        if (event.IsRunning(now)) return &event;
    if (playerJourney && playerJourney->uniqueId != firstJourneyId) return playerJourney;
    for (const auto& event : events)
        if (event.startsOn > now) return &event;
    return nullptr;
}

Run DuelJourneyManager::CurrentRun() {
    const auto* event = GetEventInstance();
    return event ? Run{event->uniqueId, !event->IsRunning(GameTime::Now())} : Run();
}

std::optional<DuelJourneyManager::NextJourney> DuelJourneyManager::GetNextDuelJourney() const {
    const auto now = GameTime::Now();
    const auto* first = FirstJourney();
    // Weekly journeys are unavailable until the first journey ends.
    const auto earliestStart = first ? std::max(first->endsOn, now) : now;
    for (const auto& event : events)
        if (const auto start = std::max(event.startsOn, earliestStart); start > now && event.endsOn > earliestStart)
            return NextJourney{start, &event};
    return std::nullopt;
}

std::int64_t DuelJourneyManager::GetEventInstanceId() {
    const auto* event = GetEventInstance();
    return event ? event->uniqueId : 0;
}

game::DuelJourneyLocalState DuelJourneyManager::GetState() {
    return game::DuelJourneyOf(Player(), GetEventInstanceId());
}

// --- Levels

/// Returns which rules apply to the player's journey: an index into `event.config.overrides`, or -1 for the default
/// rules.
int DuelJourneyManager::ChooseConfig(const DuelJourneyEvent& event) const {
    const auto journey = game::DuelJourneyOf(Player(), event.uniqueId);
    const auto& overrides = event.config.overrides;
    if (journey.config_index() >= 0 && journey.config_index() < int(overrides.size())) return journey.config_index();
    if (journey.max_progress() > 0 || journey.hard_mode()) return -1;
    const auto matching = std::ranges::find_if(overrides, [](const auto& choice) {
        return choice.requirements && game::CheckRequirements(*choice.requirements, Player(), GameTime::Now());
    });
    return matching == overrides.end() ? -1 : int(matching - overrides.begin());
}

const DuelJourneyManager::GeneratedLevels& DuelJourneyManager::LevelsOf(const DuelJourneyEvent& event) {
    const auto cached = generatedLevels.find(event.uniqueId);
    if (cached != generatedLevels.end()) return cached->second;
    const auto& pictures = PictureService::Current;
    JourneyOpponents opponents{.names = &game::DuelJourneyTuning(Player(), event.uniqueId).bot_names(),
                               .icons = pictures ? pictures->AvailableProfileImages() : std::vector<std::string>(),
                               .boss = GetBossCharacter(event)};
    if (opponents.icons.empty()) opponents.icons = packedAvatars;
    if (event.uniqueId != firstJourneyId &&
        game::CheckFeature(Player(), KnownETs::FeatureDJVeryHardBoss, GameTime::Now()))
        opponents.bossDifficultyEtid = KnownETs::BotDifficultyVeryHard;
    GeneratedLevels generated{.configIndex = ChooseConfig(event)};
    generated.levels = GenerateJourneyLevels(event, event.config.LevelRulesAt(generated.configIndex), opponents);
    generated.hardLevels = generated.levels;
    MakeOpponentsHard(generated.hardLevels, GetExperimentVariant(ExperimentNames::VeryHardBots) != 0);
    return generatedLevels[event.uniqueId] = std::move(generated);
}

const std::vector<JourneyLevel>& DuelJourneyManager::GetLevels() {
    static const std::vector<JourneyLevel> none;
    const auto* event = GetEventInstance();
    if (!event) return none;
    const GeneratedLevels& generated = LevelsOf(*event);
    return GetState().hard_mode() ? generated.hardLevels : generated.levels;
}

int DuelJourneyManager::GetReviveCost() {
    const auto* event = GetEventInstance();
    return event ? ReviveCostOf(event->config, int(GetLevels().size()) - GetState().progress()) : 0;
}

bool DuelJourneyManager::IsCurDuelJourneyComplete() {
    return GetEventInstance() && GetState().progress() >= int(GetLevels().size());
}
bool DuelJourneyManager::HasPlayableDuelJourney() {
    const auto* event = GetEventInstance();
    return event && event->IsRunning(GameTime::Now()) && !IsCurDuelJourneyComplete();
}
bool DuelJourneyManager::CanClaimRewards() {
    const auto* event = GetEventInstance();
    return event && IsUnclaimed(*event);
}

const google::protobuf::RepeatedPtrField<DuelJourneyManager::Boss>& DuelJourneyManager::AllBosses() {
    const auto* tuning = ET::Find<game::DuelJourneyLocalComponent>(KnownETs::DuelJourneyLocalTuning);
    return (tuning ? *tuning : game::DuelJourneyLocalComponent::default_instance()).boss_characters();
}

const DuelJourneyManager::Boss& DuelJourneyManager::GetBossCharacter(const DuelJourneyEvent& event) const {
    const auto& eventBosses = game::DuelJourneyTuning(Player(), event.uniqueId).boss_characters();
    const auto& bosses = eventBosses.empty() ? AllBosses() : eventBosses;
    if (bosses.empty()) return Boss::default_instance();
    const auto& rotation = event.config.bosses;
    return bosses[rotation ? rotation->IndexAt(event.startsOn, bosses.size()) : WrapIndex(event.Id32(), bosses.size())];
}

const DuelJourneyManager::Boss& DuelJourneyManager::GetBossCharacter() {
    const auto* event = GetEventInstance();
    return event ? GetBossCharacter(*event) : Boss::default_instance();
}

// --- Matches

/// Whether the player has a match to continue. A match that has ended also counts until the player has seen its result,
/// for example if the game was closed just after the last turn.
bool DuelJourneyManager::HasUnfinishedMatch() {
    const auto& record = Player().record;
    const auto match = record.practice_matches().find(matchId);
    return match != record.practice_matches().end() && match->second.event_id() == GetEventInstanceId() &&
           !Contains(record.recent_matches_completed(), matchId);
}

DetachedTask<std::string> DuelJourneyManager::BeginDuelsJourneyMatch() {
    const ReentrancyGuard guard(isBeginning);
    if (!guard || !GameState::Player) co_return "";
    if (HasUnfinishedMatch()) co_return matchId;
    const auto canPlay = [this] { return HasPlayableDuelJourney() && GetState().lives_left() > 0; };
    if (!canPlay() || !ServiceLocator::LevelCreator) co_return "";
    const std::int64_t eventId = GetEventInstanceId();
    const int progress = GetState().progress(), configIndex = LevelsOf(*GetEventInstance()).configIndex;
    const JourneyLevel level = GetLevels()[size_t(progress)];
    auto board = co_await ServiceLocator::LevelCreator->CreatePracticeLevel(
        {.player = Player().record.id(), .difficulty = level.boardDifficulty}, ServiceLocator::Preferences->Locale(),
        "");
    // The journey may have ended while the board was generated.
    if (!board || GetEventInstanceId() != eventId || !canPlay()) co_return "";
    game::SetDJForceDisplayTimerCommand playedCommand;
    playedCommand.set_set_play_clicked(true);
    co_await EnqueueTogether({game::CreateBeginPracticeMatchCommand(
                                  {.type = game::LocalMatchType::DuelsJourney,
                                   .board = std::move(*board),
                                   .id = matchId,
                                   .difficulty = level.boardDifficulty,
                                   .source = matchId,
                                   .rematchOf = matchId,
                                   .eventId = eventId,
                                   .opponent = {level.opponentName, level.opponentIcon, level.botDifficultyEtid}}),
                              game::CreateDuelJourneySetConfigIndexCommand(eventId, configIndex),
                              game::CreateBeginDuelJourneyMatchCommand(), game::Command(std::move(playedCommand)),
                              game::CreateSetFlagCommand(settledJourneyMatchFlag, 0)});
    hasJustClaimed = false;
    // Registers the player before the match against the boss. Only registered players can claim the reward after the
    // journey has ended.
    if (progress + 1 == int(GetLevels().size())) RegisterForJourney();
    LogMatchStart(progress + 1);
    co_return matchId;
}

DetachedTask<void> DuelJourneyManager::PlayLevel() {
    if (isBeginning) co_return;
    std::string openedMatchId;
    {
        const LoadingCover cover("starting_match_loading_screen");
        openedMatchId = co_await BeginDuelsJourneyMatch();
    }
    if (!openedMatchId.empty() && ServiceLocator::Matches)
        co_return ServiceLocator::Matches->OnOpenMatchRequested(openedMatchId);
    WrapErrors(ShowMatchStartFailure());
}

Task<void> DuelJourneyManager::Concede() {
    if (HasUnfinishedMatch())
        co_await Enqueue(game::CreateDuelJourneyMatchFinishedCommand(GetEventInstanceId(), false, false));
}

Task<bool> DuelJourneyManager::Revive() {
    const std::int64_t eventId = GetEventInstanceId();
    const auto price = [this, eventId]() -> std::optional<ResourcePrice> {
        const bool isReviveUseful =
            GetEventInstanceId() == eventId && HasPlayableDuelJourney() && GetState().lives_left() <= 0;
        return isReviveUseful ? std::optional(ResourcePrice{GetReviveCost()}) : std::nullopt;
    };
    const auto paid =
        co_await Pay(OfferForCoins(price, paymentSource, {game::CreateDuelJourneyReviveCommand(eventId)}));
    if (paid) LogDuelJourneyViewPayToContinue(true);
    co_return paid.IsPaid;
}

bool DuelJourneyManager::CanReviveForVideo() const {
    return GetExperimentVariant(ExperimentNames::DjNonPayer) != 0 &&
           game::GetTotalLifetimeSpendCents(Player().record) < 1 && game::FeatureHooks::IsRewardedVideoAvailable();
}

DetachedTask<bool> DuelJourneyManager::ReviveForVideo() {
    if (!HasPlayableDuelJourney()) co_return false;
    const auto watched = co_await game::FeatureHooks::WatchRewardedVideo(
        {.Reason = paymentSource,
         .Placement = paymentSource,
         .RewardedAmount = -1,
         .Reward = {game::CreateDuelJourneyReviveCommand(GetEventInstanceId())}});
    if (watched) LogDuelJourneyViewPayToContinue(true);
    co_return watched.IsRewarded;
}

Task<void> DuelJourneyManager::GiveUp() {
    LogDuelJourneyViewPayToContinue(false);
    co_await Enqueue(game::CreateResetDuelJourneyStateCommand(GetEventInstanceId()));
}

DetachedTask<std::optional<std::vector<game::Grant>>> DuelJourneyManager::ClaimRewards() {
    const ReentrancyGuard guard(isClaiming);
    if (!guard || !CanClaimRewards()) co_return std::nullopt;
    const DuelJourneyEvent event = *GetEventInstance();
    if (const auto* uncountedWin = FindUncountedVictory(event))
        if (auto result = ResultOf(ToMatch(*uncountedWin, Player().record.id()), uncountedWin->save_state()))
            co_await RecordMatchComplete(*std::move(result));
    std::vector commands{game::CreateClaimDuelJourneyRewardsCommand(event.uniqueId, event.rewards)};
    const bool startsHardMode =
        event.uniqueId != firstJourneyId && IsHardModeEnabled() && event.IsRunning(GameTime::Now());
    if (startsHardMode) commands.push_back(game::CreateActivateDuelJourneyHardModeCommand(event.uniqueId));
    const auto results = co_await EnqueueTogether(std::move(commands));
    if (event.uniqueId == firstJourneyId) Stats::Count(StatsAction::ftue_dj_claim);
    if (!results.front().successful()) co_return std::nullopt;
    hasJustClaimed = true;
    const auto& rewards = results.front().claim_duel_journey_rewards_result().grants();
    co_return std::vector<game::Grant>(rewards.begin(), rewards.end());
}

Task<void> DuelJourneyManager::BeginHardModeIfDue() {
    const auto* event = GetEventInstance();
    if (!event || event->uniqueId == firstJourneyId || !IsHardModeEnabled() || !event->IsRunning(GameTime::Now()) ||
        !IsCurDuelJourneyComplete() || !GetState().rewards_claimed() || GetState().hard_mode())
        co_return;
    co_await Enqueue(game::CreateActivateDuelJourneyHardModeCommand(event->uniqueId));
}

std::string DuelJourneyManager::ScreenAfterMatch() {
    return !hasJustClaimed && HasPlayableDuelJourney() ? "DuelJourney" : "";
}

// --- What the player has seen

bool DuelJourneyManager::SeenCurrentEvent() {
    const auto* event = GetEventInstance();
    return !event || game::GetFlag(Player(), seenEventFlag, -1) == event->Id32();
}

Task<void> DuelJourneyManager::SetSeenCurrentEvent() {
    const auto* event = GetEventInstance();
    if (!event) co_return;
    const std::string boss = GetBossCharacter(*event).id();
    if (!SeenCurrentEvent()) co_await Enqueue(game::CreateSetFlagCommand(seenEventFlag, event->Id32()));
    if (!boss.empty() && !Player().record.duel_journey_boss_counts().contains(boss))
        co_await Enqueue(game::CreateDiscoveredDuelJourneyBossCommand(boss));
}

bool DuelJourneyManager::IsFtueEnabled() const { return game::GetFlag(Player(), firstJourneyFlag, -1) == 1; }

bool DuelJourneyManager::ShouldStartFtue() const {
    return GameState::Player && IsFtueEnabled() && game::GetTimer(Player(), firstJourneyTimer) <= 0 &&
           game::CheckFlag(Player(), game::Flag_FTUEComplete) && Player().record.turns_completed() > 0;
}

Task<void> DuelJourneyManager::ActivateFtue() { co_await Enqueue(game::CreateActivateDuelJourneyFtueCommand()); }

bool DuelJourneyManager::ShouldShowFtueComplete() {
    return !game::CheckFlag(Player(), firstJourneyCompleteFlag) && GetEventInstanceId() == firstJourneyId &&
           IsCurDuelJourneyComplete();
}

void DuelJourneyManager::MarkFtueComplete() {
    WrapErrors(Enqueue(game::CreateSetFlagCommand(firstJourneyCompleteFlag, 1)));
}

bool DuelJourneyManager::ShouldShowHardModePrompt() {
    const auto* event = GetEventInstance();
    return event && event->uniqueId != firstJourneyId && GetState().hard_mode() &&
           !game::CheckFlag(Player(), HardModePromptFlag(event->uniqueId));
}

void DuelJourneyManager::MarkShownHardModePrompt() {
    WrapErrors(Enqueue(game::CreateSetFlagCommand(HardModePromptFlag(GetEventInstanceId()), 1)));
}

// --- Reminders and analytics

/// Schedules the reminder five hours before the journey ends, or at another hour if that is at night.
void DuelJourneyManager::ScheduleEndReminder(const ScheduleReminder& schedule) {
    if (!IsUnlocked() || !HasPlayableDuelJourney() || GetState().progress() <= 0) return;
    const auto end = ToLocalTime(GetEventInstance()->endsOn);
    auto reminderTime = end - 5h;
    const auto day = platform::GetStartOfDay(reminderTime);
    const auto hour = std::chrono::floor<std::chrono::hours>(reminderTime - day).count();
    if (hour >= 20) reminderTime = day + 19h;
    if (hour <= 8) reminderTime = day + 9h < end ? day + 9h : day - 5h;
    const auto hours = std::lrint(std::chrono::duration<double, std::ratio<3600>>(end - reminderTime).count());
    const Loc::Substitutions substitutions{{"hours", std::to_string(hours)},
                                           {"boss_name", BossName(GetBossCharacter().name())}};
    schedule(FromLocalTime(reminderTime), Loc::alize(game::Notifications, "dj_ending_notif_title", substitutions),
             Loc::alize(game::Notifications, "dj_ending_notif_body", substitutions));
}

void DuelJourneyManager::ScheduleStartReminder(const ScheduleReminder& schedule) {
    const auto next = IsUnlocked() ? GetNextDuelJourney() : std::nullopt;
    if (!next) return;
    const Loc::Substitutions substitutions{{"boss_name", BossName(GetBossCharacter(*next->event).name())}};
    schedule(next->start, Loc::alize(game::Notifications, "dj_starting_notif_title", substitutions),
             Loc::alize(game::Notifications, "dj_starting_notif_body", substitutions));
}

void DuelJourneyManager::LogDuelJourneyEnter(const std::string& source) {
    const auto* event = GetEventInstance();
    const auto levels = GetLevels().size();
    if (!event || levels == 0) return;
    Stats::Count(StatsAction::duel_journey_enter, {{StatsProp::boss, GetBossCharacter().name()},
                                                   {StatsProp::progress, float(GetState().progress()) / float(levels)},
                                                   {StatsProp::variant, LevelsOf(*event).configIndex + 1},
                                                   {StatsProp::source, source.empty() ? "none" : source}});
}

void DuelJourneyManager::LogMatchStart(int level) {
    Stats::Count(GetEventInstanceId() == firstJourneyId ? StatsAction::ftue_dj_play : StatsAction::duel_journey_play,
                 {{StatsProp::actual_level, level},
                  {StatsProp::lives_left, GetState().lives_left()},
                  {StatsProp::levels_left, int(GetLevels().size()) - GetState().progress()}});
}

void DuelJourneyManager::LogDuelJourneyViewPayToContinue(bool accepted) {
    Stats::Count(StatsAction::duel_journey_view_pay_to_continue,
                 {{StatsProp::accepted, accepted},
                  {StatsProp::lives_left, GetState().lives_left()},
                  {StatsProp::levels_left, int(GetLevels().size()) - GetState().progress()}});
}

DuelJourneyManager& DuelJourneys() { return *ServiceLocator::DuelJourney; }

} // namespace client
