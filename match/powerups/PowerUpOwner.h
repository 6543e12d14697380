#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace client {

/// A puzzle with a bar of power-ups.
class PowerUpOwner {
public:
    virtual ~PowerUpOwner() = default;

    /// Returns the ids of the puzzle's power-ups, in the order of their buttons.
    virtual std::vector<int> PowerUps() const = 0;
    /// Whether the puzzle accepts taps now.
    virtual bool AcceptsInput() const = 0;
    /// Uses a power-up. The implementation also takes the payment, unless `isFree`.
    virtual void UsePowerUp(int etid, bool isFree) = 0;

    /// Whether the power-up would have any effect now.
    virtual bool CanUsePowerUp(int etid) const { return true; }
    /// Tells the player why the power-up cannot be used.
    virtual void ExplainUnusable(int etid) {}
    /// Whether the power-up was already used and has an effect until the end of this puzzle.
    virtual bool IsPowerUpActive(int etid) const { return false; }
    /// Returns the price in this puzzle. `defaultPrice` is the price in matches.
    virtual int PowerUpPrice(int etid, int defaultPrice) const { return defaultPrice; }
    /// Whether a power-up is being used. The bar does not change meanwhile.
    virtual bool IsPowerUpInUse() const { return false; }

    /// Pauses the puzzle's clock until the returned object is destroyed, e.g. during a video.
    virtual std::shared_ptr<void> PauseClock() { return nullptr; }
    /// Returns the prefix for the names of videos in analytics.
    virtual std::string VideoSource() const { return {}; }

    struct MatchProgress {
        /// The number of matches that the player has started at this difficulty, including this one; -1 if the match
        /// does not count as one of the player's first.
        int FTUEMatchCount = -1;
        int TurnCount = 0;
    };
    /// Returns the state of the match against an opponent; none for solo puzzles.
    virtual std::optional<MatchProgress> CurrentMatch() const { return std::nullopt; }
};

} // namespace client
