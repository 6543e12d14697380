#include "match/powerups/PowerUpLessons.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "state/Flags.h"

namespace client {

namespace {

/// -1 until the lessons have begun.
int Begun() { return game::GetFlag(*GameState::Player, "forced_powerup_ftue", -1); }
int MatchesStarted() { return game::GetCounterValue(*GameState::Player, "MatchesStarted"); }

/// The second turn of the n-th match is when something is taught; from then on it stays.
bool IsReached(int match, int turnCount) {
    const int matches = MatchesStarted();
    return matches > match || (matches == match && turnCount > 1);
}

} // namespace

bool IsPowerUpTaught(const PowerUpOwner& owner, int etid) {
    const auto duel = owner.PlayedDuel();
    if (!duel || Begun() < 1) return true;
    switch (etid) {
    case game::KnownETs::DirectRevealPowerup: return IsReached(1, duel->TurnCount);
    case game::KnownETs::PowerUpHint: return IsReached(2, duel->TurnCount);
    case game::KnownETs::PowerUpSwap:
    case game::KnownETs::PowerUpSuperSwap: return IsReached(3, duel->TurnCount);
    default: return true;
    }
}

bool IsPowerUpBarTaught(const PowerUpOwner& owner) {
    const auto duel = owner.PlayedDuel();
    return !duel || (Begun() > 0 && (MatchesStarted() != 1 || duel->TurnCount > 1));
}

bool IsCoinVideoTaught(const PowerUpOwner& owner) {
    const auto duel = owner.PlayedDuel();
    return !duel || (Begun() >= 0 && IsReached(4, duel->TurnCount));
}

bool AreFreeCoinsDue(const PowerUpOwner& owner) {
    return owner.PlayedDuel() && IsCoinVideoTaught(owner) &&
           !game::CheckFlag(*GameState::Player, "forced_powerup_ftue_5_coins");
}

} // namespace client
