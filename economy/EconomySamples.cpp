#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "economy/due_rewards/DueRewardsDialog.h"
#include "economy/level_up/LevelUpDialog.h"
#include "economy/offers/OfferDialog.h"
#include "state/Grants.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/Sample.h"

namespace client {
namespace {

using namespace game::KnownETs;

game::Grant Reward(int resource, int amount) { return game::MakeGrant(game::ResourceGrant, resource, amount); }

ChestOpenedDialog::Grants Rewards(int count) {
    const std::array all{Reward(Coins, 12500), Reward(PowerUpHint, 3), Reward(PowerUpSwap, 2),
                         Reward(PowerUpTimeExtend, 1), Reward(StarCurrency, 40)};
    ChestOpenedDialog::Grants rewards;
    for (int i = 0; i < count; ++i) rewards.push_back(all[std::size_t(i) % all.size()]);
    return rewards;
}

void ReachLevel(game::LivePlayer& player) {
    auto& level = (*player.record.mutable_level_state())[FeaturePlayerLevel];
    level.set_level_index(11);
    *level.add_unseen_grants() = Reward(Coins, 250);
    *level.add_unseen_grants() = Reward(PowerUpHint, 2);
}

const Samples economySamples(
    "economy",
    {
        {"ChestOpenedDialog", [] { return ChestOpenedDialog::Display(Rewards(3)); }},
        {"ChestOpenedDialog-for-a-while",
         [] {
             auto rewards = Rewards(3);
             for (int minutes = 5; auto& reward : rewards) {
                 reward.set_grant_type(game::ExpiringResourceGrant);
                 reward.set_expiring_seconds(minutes * 60);
                 minutes *= 12;
             }
             return ChestOpenedDialog::Display(std::move(rewards));
         }},
        {"ChestOpenedDialog-many",
         [] {
             auto rewards = Rewards(15);
             for (int minutes = 0; auto& reward : rewards) {
                 if ((minutes += 5) <= 25) continue;
                 reward.set_grant_type(game::ExpiringResourceGrant);
                 reward.set_expiring_seconds(minutes * 60);
             }
             return ChestOpenedDialog::Display(std::move(rewards));
         }},
        {"DueRewardsDialog",
         [] {
             return DueRewardsDialog::Display({{"Art/Icons/Calendar", Loc::alize("calendar_title"), Rewards(2)},
                                               {"Art/Icons/Heart", Loc::alize("welcome_back_header"), Rewards(5)},
                                               {"Art/Icons/Chest", Loc::alize("points_chest_title"), Rewards(1)}});
         }},
        {"DueRewardsDialog-none",
         [] {
             std::vector<GrantedReward> ended;
             for (const char* event : {"event_survivor_week", "event_stakes_week"})
                 ended.push_back({"Art/Icons/Trophy",
                                  Loc::alize("event_ended_at_place",
                                             {{"event", Loc::alize(game::Events, event)}, {"place", "214"}}),
                                  {}});
             return DueRewardsDialog::Display(std::move(ended));
         }},
        {"LevelUpDialog", [] { return LevelUpDialog::Display(FeaturePlayerLevel); }, &ReachLevel},
        {"OfferDialog", [] { return OfferDialog::Display(IapStarterBundleControl, Offers::Bundle); }},
        {"OfferDialog-starter", [] { return OfferDialog::Display(IapStarterBundleControl, Offers::Starter); }},
        {"RewardsOverlayDialog", [] { return ChestOpenedDialog::DisplayAsOverlay(Rewards(4)); }},
    });

} // namespace
} // namespace client
