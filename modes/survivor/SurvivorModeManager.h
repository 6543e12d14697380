#pragma once

#include "app/util/Lists.h"
#include "modes/survivor/SurvivorRules.h"
#include "services/social/events/EventManager.h"
#include "ui/ShownRun.h"

namespace client {

struct Features;
void RegisterSurvivorMode(Features& features);

/// Tournaments against many: a round is one turn, and who misses it is out.
class SurvivorModeManager : public platform::Object {
public:
    /// A tournament that was cut off ends with the place that the player had reached.
    platform::Task<void> OnSessionStart(bool isNewDay);

    static bool IsFeatureUnlocked();
    static int Tickets();
    /// How far the player is in his tournament.
    static const game::SurvivorModeState& State();
    static Run CurrentRun();
    /// The ranking that runs, and counts what happens here; none while there is none.
    std::optional<EventInstance> FindLeaderboard() const;

    /// A new ranking has begun: what his place in the last one brings here, once he looks. Nothing without an answer of
    /// the service; then another time.
    platform::Errand<std::vector<game::Grant>> ClaimLastRanking();

    /// Takes the ticket and finds opponents. Whoever has watched a video gets his ticket for it.
    platform::Task<bool> StartNewTournament(bool didWatchVideo = false);
    /// Deals the board of the next round, together with what pays for it, and opens it. Whether that went well.
    platform::Task<bool> StartNewRound(std::vector<game::PlayerCommand> with = {});
    /// For one whose first board never came: he has his ticket again.
    static platform::Errand<void> CallOffTournament();
    /// Ends when the player has decided how it goes on.
    platform::Task<void> EndRound(bool didSurvive, int validPlacedLetters);
    /// Gives what his place brings, once, and shows it.
    platform::Errand<void> EndTournament(bool didSurvive);

private:
    platform::Task<std::map<std::int64_t, std::string>> FindOpponents(int count);
    platform::Task<std::optional<game::QuibbletGameState>> DealBoard(game::SurvivorModeRound round);
    void SubmitLeaderboardScore(int letterPoints, int taskPoints, int placePoints) const;
    void CountPlace(int place) const;
    /// With the round that led there, if one did.
    platform::Errand<void> PayPlace(int place, std::vector<game::PlayerCommand> with = {});
    static platform::Task<void> OpenRound();

    Random random;
    bool isStarting = false, isEnding = false;
};

} // namespace client
