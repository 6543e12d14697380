#pragma once

#include "economy/pick_prize/PickPrize.h"
#include "platform/core/Task.h"
#include "state/FeatureHooks.h"

namespace client {

struct Features;

/// The player's game of pick a prize, for its screens and the home screen.
class PickPrizeManager : public platform::Object {
public:
    static bool IsUnlocked();
    /// Returns the game's content; null if there is none.
    static const game::PickPrizeComponent* Content();
    static game::PickPrizeState State();
    /// Returns the stage to show, from 0; the first one during the cooldown.
    static int ShownStage();
    static int RetryCoinCost();
    static int PlayAgainCoinCost();

    /// Opens the game's screen; `source` is for analytics.
    static platform::Task<void> BeginPlay(std::string source);

    /// The faces of a stage's cards, the picked one first; none for the losing card.
    using Faces = std::vector<std::optional<game::Grant>>;
    /// Plays the current stage. Returns nothing if no card could be picked.
    platform::DetachedTask<Faces> PickNextReward();
    /// Pays to repeat the lost stage. Returns whether the player paid.
    platform::DetachedTask<bool> Retry();
    /// Ends the cooldown, for coins or a video. Returns whether the player paid.
    platform::DetachedTask<bool> PlayAgain(bool withVideo);
    /// Grants the prizes and starts the cooldown.
    platform::DetachedTask<void> Exit();
};

/// Adds up rewards of the same kind, in their order.
std::vector<game::Grant> JoinRewards(const google::protobuf::RepeatedPtrField<game::Grant>& rewards);

void RegisterPickPrize(Features& features);

} // namespace client
