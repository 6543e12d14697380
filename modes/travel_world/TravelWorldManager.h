#pragma once

#include "match/rules/MatchNews.h"
#include "modes/travel_world/TravelWorldRules.h"

namespace client {

/// Leads the player round the world: what he may choose from, and the stamps that his turns bring.
class TravelWorldManager : public platform::Object {
public:
    void Init();

    bool IsFeatureUnlocked() const;
    /// He is on his way, and can pay for a square.
    bool CanOpenSquare() const;
    /// Makes the next offer when one is due.
    platform::Task<void> SelectNextLocations();
    /// What he has earned by turns is his now.
    platform::Errand<void> ClaimTurnProgress();

    // --- An experiment: his progress with turns lapses after a while
    bool IsExpirationVariant() const;
    /// When; none while nothing runs.
    std::optional<platform::Time> ExpiresAt() const;

    /// When what his last turns have brought is gone, if there is anything.
    std::optional<platform::Time> LapsesAt() const;

    bool HasSeenIntro() const;
    void MarkIntroSeen();
    /// Whether the player has been there; until then the tab of events counts it.
    bool WasVisited() const;
    void MarkVisited();

private:
    void OnTurnTaken(const TurnNews& turn);
    void TryExpireAchievement();
    void TryStartExpirationTimer(bool force);

    bool isOffering = false;
};

/// For code that runs only while there is one.
TravelWorldManager& Travel();

} // namespace client
