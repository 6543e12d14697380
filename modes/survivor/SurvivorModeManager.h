#pragma once

#include "app/util/Lists.h"
#include "modes/survivor/SurvivorRules.h"
#include "services/social/events/EventManager.h"
#include "ui/ObservedRun.h"

namespace client {

struct Features;
void RegisterSurvivorMode(Features& features);

/// Runs tournaments against many bots. Each round is one turn with a goal. A player who misses the goal is eliminated.
class SurvivorModeManager : public platform::Object {
public:
    /// Ends a tournament that was interrupted because the game was closed.
    platform::Task<void> OnSessionStart(bool isNewDay);

    static bool IsFeatureUnlocked();
    static int Tickets();
    /// Returns the state of the running tournament; after its end, that of the last one.
    static const game::SurvivorModeState& State();
    static Run CurrentRun();
    /// Returns the running ranking in which tournaments earn points; nullopt if there is none.
    std::optional<EventInstance> FindLeaderboard() const;

    /// If a new ranking is running, grants the prize for the previous one and returns it. If the service does not
    /// answer, grants nothing; a later call tries again.
    platform::DetachedTask<std::vector<game::Grant>> ClaimLastRanking();

    /// Starts a tournament: finds opponents and spends a ticket. Returns false if that was not possible.
    /// `didWatchVideo` is for analytics.
    platform::Task<bool> StartNewTournament(bool didWatchVideo = false);
    /// Starts the next round on a new board. `extraCommands` are executed and saved together with the start. Returns
    /// false if the round could not be started.
    platform::Task<bool> StartNewRound(std::vector<game::PlayerCommand> extraCommands = {});
    /// Cancels a tournament whose first board could not be created, and refunds the ticket.
    static platform::DetachedTask<void> CancelTournament();
    /// Ends the round and shows its result. Returns when the player has started the next round or the tournament has
    /// ended.
    platform::Task<void> EndRound(bool didSurvive, int validPlacedLetters);
    /// Ends the tournament, then grants and shows the prize for the player's place. Does nothing if the tournament has
    /// already ended.
    platform::DetachedTask<void> EndTournament(bool didSurvive);

private:
    platform::Task<std::map<std::int64_t, std::string>> FindOpponents(int count);
    platform::Task<std::optional<game::QuibbletGameState>> CreateRoundBoard(game::SurvivorModeRound round);
    void SubmitLeaderboardScore(int letterPoints, int taskPoints, int placePoints) const;
    void ScorePlace(int place) const;
    /// Ends the tournament and grants the prize for the player's place. Saves both together with `extraCommands`. Then
    /// shows the prize. Does nothing if no tournament is running.
    platform::DetachedTask<void> EndTournamentAtPlace(int place, std::vector<game::PlayerCommand> extraCommands = {});
    static platform::Task<void> OpenRound();

    Random random;
    bool isStarting = false, isEnding = false;
};

} // namespace client
