#pragma once

#include "match/rules/MatchHooks.h"
#include "modes/travel_world/TravelWorldRules.h"

namespace client {

/// Runs the mode: offers places to choose from, and grants the stamps that turns earn.
class TravelWorldManager : public platform::Object {
public:
    void Init();

    bool IsFeatureUnlocked() const;
    /// Whether a place is open and the player can pay for a square.
    bool CanOpenSquare() const;
    /// Offers new places to choose from, if an offer is due.
    platform::Task<void> SelectNextLocations();
    /// Grants the stamps that the player has earned by turns.
    platform::DetachedTask<void> ClaimTurnProgress();

    // --- An experiment in which progress towards stamps expires
    bool IsExpirationVariant() const;
    /// Returns when the timer ends; nullopt if none was started.
    std::optional<platform::Time> ExpiresAt() const;

    /// Like ExpiresAt(), but nullopt if there is no progress to lose.
    std::optional<platform::Time> ProgressExpiresAt() const;

    bool HasSeenIntro() const;
    void MarkIntroSeen();
    /// Whether the player has opened the mode. Until then the events tab has a badge.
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
