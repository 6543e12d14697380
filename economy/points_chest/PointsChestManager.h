#pragma once

#include "economy/points_chest/PointsChest.h"
#include "match/rules/TurnProgress.h"

namespace client {

struct Features;

/// The player's points chest, for matches, the home screen and its own screens.
class PointsChestManager : public platform::Object {
public:
    void Init();
    static bool IsUnlocked();
    static game::PointsChestState State();
    /// Returns the chest's content; null if there is none.
    static const game::PointsChestComponent* Content();
    static bool CanOpenChest() { return IsUnlocked() && game::CanOpenChest(State()); }
    /// Returns "5 turns to open it", or the turns until the next chest.
    static std::string TurnsText();
    /// Returns the sprite of a tier's chest, from 0.
    static std::string PictureOf(int tier);
    /// Opens the dialog to pick rewards if there are any, else the one about the progress.
    static void Open();

    /// Returns the reward of the card; none if it was picked before or no picks are left.
    platform::Task<std::optional<game::Grant>> PickReward(int pickedIndex);
    /// Returns the progress of the last turn; none if it did not count.
    const std::optional<TurnProgress>& LastTurnProgress() const { return lastTurnProgress; }

private:
    void OnTurnTaken(const TurnSummary& turn);
    platform::Task<void> CountTurn(int correctLetters);

    std::optional<TurnProgress> lastTurnProgress;
};

void RegisterPointsChest(Features& features);

} // namespace client
