#pragma once

#include "economy/pick_prize/PickPrize.h"
#include "platform/core/Task.h"
#include "state/FeatureHooks.h"

namespace client {

struct Features;

/// Gives the screens access to "pick a prize", a game in which the player picks cards.
class PickPrizeManager : public platform::Object {
public:
    static bool IsUnlocked();
    /// Returns the settings of "pick a prize"; null if the content records contain none.
    static const game::PickPrizeComponent* Content();
    static game::PickPrizeState State();
    /// Returns the index of the stage to show; 0 during the cooldown.
    static int ShownStage();
    static int RetryCoinCost();
    static int PlayAgainCoinCost();

    /// Opens the screen of "pick a prize". `source` is for analytics.
    static platform::Task<void> BeginPlay(std::string source);

    /// What the cards of a stage show, the picked card first. An empty entry is the losing card.
    using Faces = std::vector<std::optional<game::Grant>>;
    /// Picks a card in the current stage, and returns what the cards show. Returns an empty list if no card can be
    /// picked now.
    platform::DetachedTask<Faces> PickNextReward();
    /// Pays to repeat the lost stage. Returns whether the player paid.
    platform::DetachedTask<bool> Retry();
    /// Ends the cooldown if the player pays coins or watches a video. Returns false if the player does neither.
    platform::DetachedTask<bool> PlayAgain(bool withVideo);
    /// Leaves the game: grants the prizes unless the game is lost, and starts the cooldown.
    platform::DetachedTask<void> Exit();
};

/// Adds up rewards of the same kind, and keeps the order in which the kinds first occur.
std::vector<game::Grant> JoinRewards(const google::protobuf::RepeatedPtrField<game::Grant>& rewards);

void RegisterPickPrize(Features& features);

} // namespace client
