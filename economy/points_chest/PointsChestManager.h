#pragma once

#include "economy/points_chest/PointsChest.h"
#include "match/rules/TurnProgress.h"

namespace client {

struct Features;

/// Runs the player's points chest: counts turns for it, and grants the rewards that the player picks.
class PointsChestManager : public platform::Object {
public:
    void Init();
    static bool IsUnlocked();
    static game::PointsChestState State();
    /// Returns the definition of the chest from the content records; null if there is none.
    static const game::PointsChestComponent* Content();
    static bool CanOpenChest() { return IsUnlocked() && game::CanOpenChest(State()); }
    /// Returns a text such as "5 turns to open it". During the cooldown, the text tells the number of turns until the
    /// next chest.
    static std::string TurnsText();
    /// Returns the name of the sprite for a tier's chest; `tier` counts from 0.
    static std::string PictureOf(int tier);
    /// Opens the dialog in which the player picks rewards. If no rewards can be picked now, opens the dialog that shows
    /// the progress.
    static void Open();

    /// Picks a card and returns its reward. Returns none if the card was picked before, or if no picks are left.
    platform::Task<std::optional<game::Grant>> PickReward(int pickedIndex);
    /// Returns the progress that the last turn brought; none if it brought none.
    const std::optional<TurnProgress>& LastTurnProgress() const { return lastTurnProgress; }

private:
    void OnTurnTaken(const TurnSummary& turn);
    platform::Task<void> CountTurn(int correctLetters);

    std::optional<TurnProgress> lastTurnProgress;
};

void RegisterPointsChest(Features& features);

} // namespace client
