#pragma once

#include "match/rules/MatchHooks.h"
#include "modes/travel_world/TravelWorldRules.h"

namespace client {

/// Runs the travel mode: offers places to choose from, and grants the stamps that the player earns with turns.
class TravelWorldManager : public platform::Object {
public:
    void Init();

    bool IsFeatureUnlocked() const;
    /// Whether the player has chosen a place and has enough stamps to uncover a square.
    bool CanOpenSquare() const;
    /// Offers the next places to choose from. Does nothing while the player is still uncovering a place, or has not yet
    /// chosen from the last offer.
    platform::Task<void> SelectNextLocations();
    /// Grants the stamps that the player has earned with turns.
    platform::DetachedTask<void> ClaimTurnProgress();

    // --- An experiment in which the progress towards the next stamps expires
    bool IsExpirationVariant() const;
    /// Returns when the progress towards the next stamps expires; nullopt if the player is not in the experiment or the
    /// timer was never started.
    std::optional<platform::Time> ExpirationTimerEnd() const;

    /// Like ExpirationTimerEnd(), but returns nullopt if the player has made no progress that could expire.
    std::optional<platform::Time> ProgressExpiresAt() const;

    bool HasSeenIntro() const;
    void MarkIntroSeen();
    /// Whether the player has ever opened the mode.
    bool WasVisited() const;
    void MarkVisited();

private:
    void OnTurnTaken(const TurnSummary& turn);
    void TryExpireAchievement();
    void TryStartExpirationTimer(bool force);

    bool isOffering = false;
};

/// Returns the manager, which must exist.
TravelWorldManager& Travel();

} // namespace client
