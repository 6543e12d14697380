#pragma once

#include "app/util/Lists.h"
#include "modes/survivor/SurvivorRules.h"
#include "services/social/events/EventManager.h"
#include "ui/ShownRun.h"

namespace client {

struct Features;
void RegisterSurvivorMode(Features& features);

/// Runs tournaments against many bots. Each round is one turn; a player who misses its goal is out.
class SurvivorModeManager : public platform::Object {
public:
    /// Ends an interrupted tournament with the place that the player had reached.
    platform::Task<void> OnSessionStart(bool isNewDay);

    static bool IsFeatureUnlocked();
    static int Tickets();
    /// Returns the state of the player's tournament.
    static const game::SurvivorModeState& State();
    static Run CurrentRun();
    /// Returns the running ranking that tournaments count for; nullopt if there is none.
    std::optional<EventInstance> FindLeaderboard() const;

    /// Grants the reward for the player's place in the last ranking, once a new one has begun. Returns nothing if the
    /// service does not answer; a later call tries again.
    platform::DetachedTask<std::vector<game::Grant>> ClaimLastRanking();

    /// Spends a ticket and finds opponents. `didWatchVideo` is for analytics.
    platform::Task<bool> StartNewTournament(bool didWatchVideo = false);
    /// Makes the board of the next round, starts the round together with the commands in `extraCommands`, and opens it.
    /// Returns whether that succeeded.
    platform::Task<bool> StartNewRound(std::vector<game::PlayerCommand> extraCommands = {});
    /// Cancels a tournament whose first board could not be made, and returns the ticket.
    static platform::DetachedTask<void> CancelTournament();
    /// Ends the round, and waits until the player has decided how to continue.
    platform::Task<void> EndRound(bool didSurvive, int validPlacedLetters);
    /// Grants the prize for the player's place once, and shows it.
    platform::DetachedTask<void> EndTournament(bool didSurvive);

private:
    platform::Task<std::map<std::int64_t, std::string>> FindOpponents(int count);
    platform::Task<std::optional<game::QuibbletGameState>> CreateRoundBoard(game::SurvivorModeRound round);
    void SubmitLeaderboardScore(int letterPoints, int taskPoints, int placePoints) const;
    void ScorePlace(int place) const;
    /// `extraCommands` holds the command that ends the last round, if any; the prize is saved together with it.
    platform::DetachedTask<void> GrantPrizeForPlace(int place, std::vector<game::PlayerCommand> extraCommands = {});
    static platform::Task<void> OpenRound();

    Random random;
    bool isStarting = false, isEnding = false;
};

} // namespace client
