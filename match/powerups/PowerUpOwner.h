#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace client {

/// A puzzle with a bar of power-ups below it.
class PowerUpOwner {
public:
    virtual ~PowerUpOwner() = default;

    /// The power-ups that it offers, from the left.
    virtual std::vector<int> PowerUps() const = 0;
    /// Whether it takes taps now.
    virtual bool TakesInput() const = 0;
    /// Brings one about: whoever uses it pays with it or with coins, unless it is free.
    virtual void UsePowerUp(int etid, bool isFree) = 0;

    /// Whether there is anything that it could do now.
    virtual bool CanUsePowerUp(int etid) const { return true; }
    /// The player taps one that cannot be used, and wants to know why.
    virtual void ExplainUnusable(int etid) {}
    /// Whether it works already, and until the end of this game.
    virtual bool IsPowerUpActive(int etid) const { return false; }
    /// Some puzzles ask for more than the usual coins.
    virtual int PowerUpPrice(int etid, int coins) const { return coins; }
    /// While one is brought about, the bar stays as it is.
    virtual bool IsPowerUpShowing() const { return false; }

    /// The puzzle's time stands still as long as the answer lives: a video runs.
    virtual std::shared_ptr<void> HoldTime() { return nullptr; }
    /// Begins the name under which analytics hears of its videos for coins.
    virtual std::string VideoSource() const { return {}; }

    struct Duel {
        int FTUEMatchCount = -1; // of the boards chosen for newcomers
        int TurnCount = 0;
    };
    /// None for puzzles that are solved alone.
    virtual std::optional<Duel> PlayedDuel() const { return std::nullopt; }
};

} // namespace client
