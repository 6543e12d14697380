#pragma once

#include "economy/points_chest/PointsChest.h"
#include "match/rules/TurnProgress.h"

namespace client {

struct Features;

/// The player's points chest, as matches, home and its own screens see it.
class PointsChestManager : public platform::Object {
public:
    void Init();
    static bool IsUnlocked();
    static game::PointsChestState State();
    /// None for content without a chest.
    static const game::PointsChestComponent* Content();
    static bool CanOpenChest() { return IsUnlocked() && game::CanOpenChest(State()); }
    /// "5 turns to open it", or to the next one.
    static std::string TurnsText();
    /// The picture of a tier's chest, from 0.
    static std::string PictureOf(int tier);
    /// Where its rewards are picked, if any wait; else how it fills.
    static void Open();

    /// The reward behind that card. None when it was picked before, or nothing waits.
    platform::Task<std::optional<game::Grant>> PickReward(int pickedIndex);
    /// What the last turn has moved in it; none when it did not count.
    const std::optional<TurnProgress>& LastTurn() const { return lastTurn; }

private:
    void OnTurnTaken(const TurnNews& turn);
    platform::Task<void> Count(int rightLetters);

    std::optional<TurnProgress> lastTurn;
};

void RegisterPointsChest(Features& features);

} // namespace client
