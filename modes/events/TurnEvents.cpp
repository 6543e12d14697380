#include "modes/events/TurnEvents.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyTurns.h"
#include "levels/BoardGrid.h"
#include "match/rules/TurnProgress.h"
#include "modes/events/EventPrizes.h"
#include "modes/events/GameEventManager.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "ui/Loc.h"

namespace client {

namespace {

/// How far the last turn advanced the player in an event with goals. Shown on the board.
std::optional<TurnProgress> eventProgress;

/// An event with goals: the player's score before the turn, and the points needed for the next goal.
struct GoalEvent {
    const EventInstance* Event;
    int Before, Goal;
    bool DoBonusCellsCount;
    std::set<int> WordLengths = {};
};

std::vector<GoalEvent> FindGoalEvents(const TurnSummary& turn) {
    std::vector<GoalEvent> goalEvents;
    for (const EventInstance* event : ServiceLocator::Events->FindEligibleEvents()) {
        if (!event->HasStarted() || event->HasEnded()) continue;
        if (const EventGoals goals = GoalsOf(*event); goals.ReachedTiers < int(goals.Tiers.size()))
            goalEvents.push_back(
                {event, ServiceLocator::Social->Events->GetScore(*event), goals.NextPoints(),
                 turn.BonusCells > 0 && ServiceLocator::Events->CanLogAction(*event, "BonusTiles", {})});
    }
    return goalEvents;
}

/// Adds the points for the turn's words to the event. Returns the lengths of the words that earned points.
std::set<int> LogWords(const EventInstance& event, const TurnSummary& turn) {
    int countedWords = 0;
    std::set<int> lengths;
    for (const auto& word : turn.Words) {
        const int length = int(game::LettersOf(word.answer()).size());
        if (!ServiceLocator::Events->CanLogAction(event, "PlayWord", {{"length", length}})) continue;
        ++countedWords;
        lengths.insert(length);
    }
    if (countedWords > 0) ServiceLocator::Events->ForceRegisterAndScore(event, countedWords);
    return lengths;
}

/// Reports the turn to all events. Then chooses the event whose progress bar is shown after the turn: the first one
/// that has goals and in which the turn earned points.
void LogTurn(const TurnSummary& turn) {
    auto& events = *ServiceLocator::Events;
    auto goalEvents = FindGoalEvents(turn);
    events.LogAction("BigScore", {{"turn_score", turn.Points}}, 1);
    if (turn.IsPerfect) events.LogAction("PerfectTurn", {}, 1);
    if (turn.BonusCells > 0) events.LogAction("BonusTiles", {}, turn.BonusCells);
    for (const EventInstance* event : events.FindEligibleEvents()) {
        if (!event->HasStarted() || event->HasEnded()) continue;
        auto lengths = LogWords(*event, turn);
        const auto goalEvent = std::ranges::find(goalEvents, event, &GoalEvent::Event);
        if (goalEvent != goalEvents.end()) goalEvent->WordLengths = std::move(lengths);
    }
    const EventManager& service = *ServiceLocator::Social->Events;
    const auto advancedEvent = std::ranges::find_if(
        goalEvents, [&](const GoalEvent& goalEvent) { return service.GetScore(*goalEvent.Event) > goalEvent.Before; });
    if (advancedEvent == goalEvents.end()) return;
    const EventPresentation& presentation = advancedEvent->Event->Presentation;
    eventProgress = TurnProgress{.Icon = presentation.ScoreIconPrefab,
                                 .Text = Loc::alize(game::Events, presentation.ShortNameKey),
                                 .Before = std::min(advancedEvent->Before, advancedEvent->Goal),
                                 .Now = std::min(service.GetScore(*advancedEvent->Event), advancedEvent->Goal),
                                 .Goal = advancedEvent->Goal,
                                 .WordLengths = std::move(advancedEvent->WordLengths),
                                 .IsByBonusCells = advancedEvent->DoBonusCellsCount};
}

void LogSeasonalLeagueEventIfAny(const TurnSummary& turn) {
    if (turn.SeasonalTiles < 1) return;
    const auto events = ServiceLocator::Events->FindEligibleEvents();
    const bool isRunning = std::ranges::any_of(events, [](const EventInstance* event) {
        return event->Type == EventType::Seasonal && event->HasStarted() && !event->HasEnded() &&
               event->IsJoinedBy("SeasonalPointsEarned");
    });
    if (isRunning) ServiceLocator::Events->LogAction("SeasonalPointsEarned", {}, turn.SeasonalTiles);
}

/// Returns today's progress towards the daily bonus for turns. Returns nullopt if no progress should be shown, for
/// example to newcomers.
std::optional<TurnProgress> DescribeDailyTurns(const TurnSummary& turn) {
    if (!turn.IsCounted) return std::nullopt;
    const game::LivePlayer& player = *GameState::Player;
    const auto turns = game::GetDailyTurns(player);
    if (!turns || game::CountStartedMatches(player) <= game::Newcomer::MatchesWithoutOtherFeatures ||
        game::GetExperimentVariant(ExperimentNames::EngagementReward01) < 1)
        return std::nullopt;
    return TurnProgress{.Icon = "Art/Icons/Chest",
                        .Text = Loc::alize("daily_turns_title"),
                        .Before = std::min(turns->Played - 1, turns->NextStepTurns),
                        .Now = std::min(turns->Played, turns->NextStepTurns),
                        .Goal = turns->NextStepTurns};
}

} // namespace

void ListenToTurns() {
    static const auto listener = std::make_shared<platform::Object>();
    // Removes the previous listener, since this runs again when the game restarts.
    MatchHooks::TurnTaken.Remove(*listener);
    MatchHooks::TurnTaken.Add(*listener, [](const TurnSummary& turn) {
        eventProgress.reset();
        if (turn.IsCounted)
            WrapErrors(Enqueue(game::CreateIncrementDailyBonusProgressCommand(game::KnownETs::DailyBonusTurns,
                                                                              game::DailyTurnsPlayed)));
        if (!ServiceLocator::Events) return;
        LogSeasonalLeagueEventIfAny(turn);
        if (turn.IsCounted) LogTurn(turn);
        if (turn.Match.IsWackyMode()) ServiceLocator::Events->LogAction("WackyModePointsEarned", {}, turn.Points);
    });
    TurnProgressBars::Add(TurnProgressBars::SoloEvent, [](const TurnSummary&) { return eventProgress; });
    TurnProgressBars::Add(TurnProgressBars::DailyTurns, &DescribeDailyTurns);
}

} // namespace client
