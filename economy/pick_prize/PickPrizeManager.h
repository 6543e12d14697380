#pragma once

#include "economy/pick_prize/PickPrize.h"
#include "platform/core/Task.h"
#include "state/FeatureHooks.h"

namespace client {

struct Features;

/// The player's game of pick a prize, as its screens and home see it.
class PickPrizeManager : public platform::Object {
public:
    static bool IsUnlocked();
    /// Null for content without the game.
    static const game::PickPrizeComponent* Content();
    static game::PickPrizeState State();
    /// The stage that is shown: the first one while the game rests.
    static int ShownStage();
    static int RetryCoinCost();
    static int PlayAgainCoinCost();

    /// Opens its screen at home; the source says what led there, for analytics.
    static platform::Task<void> BeginPlay(std::string source);

    /// What lies under the cards of a stage, the picked one first; nothing stands for the card that loses.
    using Faces = std::vector<std::optional<game::Grant>>;
    /// Empty when no card could be picked.
    platform::Errand<Faces> PickNextReward();
    /// Pays for the lost stage. False when he did not.
    platform::Errand<bool> Retry();
    /// Ends the rest, with coins or a video.
    platform::Errand<bool> PlayAgain(bool withVideo);
    /// Takes what was won.
    platform::Errand<void> Exit();
};

/// Amounts of the same thing joined, in the order in which they came.
std::vector<game::Grant> JoinRewards(const google::protobuf::RepeatedPtrField<game::Grant>& rewards);

void RegisterPickPrize(Features& features);

} // namespace client
