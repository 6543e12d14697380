#include "content/KnownETs.h"
#include "economy/points_chest/PointsChestDialog.h"
#include "economy/points_chest/PointsChestRewardPickDialog.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "ui/Sample.h"

namespace client {
namespace {

auto WithChest(int points, int turnsToOpen, int picksLeft, std::vector<int> picked = {}, int cooldownTurns = 0) {
    return [=](game::LivePlayer& player) {
        game::IncTurnsCompletedForFeatures(player, 34);
        game::PointsChestState& chest = *player.record.mutable_points_chest_state();
        chest.set_points(points);
        chest.set_turns_to_open(turnsToOpen);
        chest.set_turns_to_unlock(cooldownTurns);
        chest.set_reward_picks_left(picksLeft);
        for (const int index : picked) {
            chest.add_picked_indices(index);
            *chest.add_picked_grants() = game::MakeGrant(
                game::ResourceGrant, index % 2 ? game::KnownETs::Coins : game::KnownETs::PowerUpHint, 1);
        }
    };
}

const Samples pointsChestSamples(
    "economy/points_chest",
    {
        {"PointsChestDialog", &PointsChestDialog::Display, WithChest(37, 7, 0)},
        {"PointsChestDialog-resting", &PointsChestDialog::Display, WithChest(0, 20, 0, {}, 3)},
        {"PointsChestRewardPickDialog", &PointsChestRewardPickDialog::Display, WithChest(62, 0, 3)},
        {"PointsChestRewardPickDialog-picking", &PointsChestRewardPickDialog::Display, WithChest(62, 0, 1, {3, 8})},
    });

} // namespace
} // namespace client
