#include "progression/reward_pass/RewardPass.h"

#include "app/util/SeededRandom.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticUnlock.h"
#include "platform/core/Log.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/ReplacedRuns.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {

/// Player flag with the number of passes that are kept for later seasons.
constexpr const char* nextSeasonPassFlag = "reward_pass_for_next_season";
constexpr auto passBackupName = "reward_pass";

int CountKeys(const LivePlayer& player, Time now) {
    return GetResourceValue(player, KnownETs::RewardPassResource, now);
}

std::optional<Grant> FindFirstGrant(const LivePlayer& player, const GrantList& grants, Time now) {
    const auto found = std::ranges::find_if(grants, [&](const Grant& grant) {
        return grant.grant_type() != UnknownGrant && CheckRequirements(grant.requirements(), player, now);
    });
    return found == grants.end() ? std::nullopt : std::optional(*found);
}

/// Returns the season's own tile style. If the player owns it already, returns a tile style of a past event that the
/// player does not own; 0 if there is none. The event id is the seed, so that each call makes the same choice until the
/// player gets another tile style.
int PickTileReward(const LivePlayer& player, std::int64_t eventId) {
    const auto isNew = [&](int tile) { return !OwnsCosmetic(player.record, CosmeticType_Tile, tile); };
    const int seasonTile = PassContent(player).tile_etid();
    if (seasonTile != 0 && isNew(seasonTile)) return seasonTile;
    auto pastTiles = PastPassTiles();
    std::erase_if(pastTiles, std::not_fn(isNew));
    if (pastTiles.empty()) return 0;
    client::SplitMix64 random{std::uint32_t(eventId)};
    return pastTiles[random.Generate() % pastTiles.size()];
}

/// Adds the unclaimed free rewards of the completed tiers up to `lastTier` to `unclaimedRewards`, and marks them as
/// claimed. With `premium`, handles the premium rewards instead, if the player has the pass.
void CollectUnclaimed(const LivePlayer& player, RewardPassState& pass, bool premium, int lastTier, Time now,
                      std::vector<Grant>& unclaimedRewards) {
    if (premium && !pass.purchased_premium()) return;
    const int lastClaimedTier = premium ? pass.claimed_premium_tier_index() : pass.claimed_normal_tier_index();
    for (int tier = lastClaimedTier + 1; tier <= lastTier && IsTierComplete(player, tier, now); ++tier) {
        auto grant = premium ? PremiumGrant(player, tier, now) : NormalGrant(player, tier, now);
        premium ? pass.set_claimed_premium_tier_index(tier) : pass.set_claimed_normal_tier_index(tier);
        if (!grant) continue;
        if (grant->grant_type() == CollectionTileGrant) pass.set_tile_etid(grant->grant_subject_id());
        unclaimedRewards.push_back(std::move(*grant));
    }
}

std::vector<Grant> CollectAllUnclaimed(const LivePlayer& player, RewardPassState& pass, Time now) {
    std::vector<Grant> unclaimedRewards;
    const int lastTier = PassContent(player).tiers_size() - 1;
    for (const bool premium : {false, true}) CollectUnclaimed(player, pass, premium, lastTier, now, unclaimedRewards);
    return unclaimedRewards;
}

GenericGrantsCommandResult GrantRewards(LivePlayer& player, const std::vector<Grant>& unclaimedRewards, Time now,
                                        const GrantContext& context) {
    return ProcessGrants(player, GrantList(unclaimedRewards.begin(), unclaimedRewards.end()), now, context)
        .ToCommandResult();
}

/// Ends the season that is stored in the player's record. Grants its unclaimed rewards, backs up its state and removes
/// its keys. A bought pass that has brought no premium reward is kept for the next season, unless the player already
/// has a pass for that season.
GenericGrantsCommandResult CloseSeason(LivePlayer& player, Time now) {
    Player& record = player.record;
    if (!record.has_reward_pass_state()) return {};
    auto& pass = *record.mutable_reward_pass_state();
    const auto unclaimedRewards = CollectAllUnclaimed(player, pass, now);
    if (IsPassUnused(pass) && !HasPassForNextSeason(record)) {
        pass.set_purchased_premium(false);
        ++(*record.mutable_flags())[nextSeasonPassFlag];
    }
    auto result = GrantRewards(player, unclaimedRewards, now, GrantContextType::RewardPass);
    Player backup;
    *backup.mutable_reward_pass_state() = pass;
    (*backup.mutable_wallet())[KnownETs::RewardPassResource] = CountKeys(player, now);
    BackUpRun(record, passBackupName, pass.event_id(), backup, now);
    GrantResource(player, KnownETs::RewardPassResource, -CountKeys(player, now), now, GrantContextType::RewardPass);
    return result;
}

/// Changes the season in the player's record to that of the event. If the player has played that season before,
/// restores its state. Returns the rewards that were granted for the previous season.
GenericGrantsCommandResult SwitchSeason(LivePlayer& player, std::int64_t eventId, Time now) {
    Player& record = player.record;
    if (eventId == 0 || (record.has_reward_pass_state() && record.reward_pass_state().event_id() == eventId)) return {};
    Player backup;
    const bool isResumed = RestoreRun(record, passBackupName, eventId, backup);
    auto result = CloseSeason(player, now);
    RewardPassState& pass = *record.mutable_reward_pass_state();
    if (isResumed) {
        pass = backup.reward_pass_state();
        GrantResource(player, KnownETs::RewardPassResource, backup.wallet().at(KnownETs::RewardPassResource), now,
                      GrantContextType::RewardPass);
        return result;
    }
    pass.Clear();
    pass.set_event_id(eventId);
    pass.set_claimed_normal_tier_index(-1);
    pass.set_claimed_premium_tier_index(-1);
    pass.set_tile_etid(PickTileReward(player, eventId));
    return result;
}

/// Activates a pass that the player bought earlier, if the event is the running season and the player has no pass for
/// it.
void UseCarriedPass(LivePlayer& player, std::int64_t eventId) {
    if (eventId != 0 && eventId == CurrentPassEvent() && HasPassForNextSeason(player) &&
        !player.record.reward_pass_state().purchased_premium()) {
        player.record.mutable_reward_pass_state()->set_purchased_premium(true);
        --(*player.record.mutable_flags())[nextSeasonPassFlag];
    }
}

/// Returns what the player gets for buying the pass now: the pass, and the premium rewards of the tiers already
/// reached. The first grant stands for the pass. Its subject is the season, its amount is the number of seasons, and
/// its subject id is the number of tiers whose premium rewards are included.
std::vector<Grant> ResolvePassGrant(const LivePlayer& player, const Grant& grant, Time now) {
    if (!grant.grant_subject().empty()) return {grant};
    const auto event = CurrentPassEvent();
    RewardPassState pass = PassOf(player.record, event);
    std::vector<Grant> sold(1, grant);
    pass.set_purchased_premium(true);
    if (event != 0) CollectUnclaimed(player, pass, true, PassContent(player).tiers_size() - 1, now, sold);
    sold[0].set_grant_subject(std::to_string(event));
    sold[0].set_grant_subject_id(pass.claimed_premium_tier_index() + 1);
    sold[0].set_grant_amount(event != 0 && IsNextSeasonIncluded(player, now) ? 2 : 1);
    return sold;
}

/// Grants a pass. Activates it at once if a season is running and the player has no pass for that season; otherwise
/// keeps it for later. The premium rewards that the player has already reached are sold together with the pass, so this
/// function marks them as claimed.
void GrantPass(LivePlayer& player, const Grant& grant, Time now, const GrantContext&, GrantResult& result) {
    const auto event = CurrentPassEvent();
    SwitchSeason(player, event, now);
    (*player.record.mutable_flags())[nextSeasonPassFlag] += grant.grant_amount();
    const auto& pass = player.record.reward_pass_state();
    if (std::to_string(pass.event_id()) == grant.grant_subject() && !pass.purchased_premium())
        player.record.mutable_reward_pass_state()->set_claimed_premium_tier_index(grant.grant_subject_id() - 1);
    UseCarriedPass(player, event);
    result.Add(grant);
}

} // namespace

bool IsPassUnused(const RewardPassState& pass) {
    return pass.purchased_premium() && pass.claimed_premium_tier_index() < 0;
}

bool IsNextSeasonIncluded(const LivePlayer& player, Time now) {
    return CurrentPassEnd() - now <= std::chrono::days(7) &&
           !IsTierComplete(player, PassContent(player).tiers_size() / 3 - 1, now);
}

bool HasPassForNextSeason(const Player& player) { return CheckFlag(player, nextSeasonPassFlag); }

const RewardPassComponent& PassContent(const LivePlayer& player) {
    const auto* content = FindComponent<RewardPassComponent>(player, KnownETs::RewardPassMain);
    return content ? *content : RewardPassComponent::default_instance();
}

const RewardPassState& PassOf(const Player& player, std::int64_t eventId) {
    static const auto initialState = [] {
        RewardPassState pass;
        pass.set_claimed_normal_tier_index(-1);
        pass.set_claimed_premium_tier_index(-1);
        return pass;
    }();
    const auto& pass = player.reward_pass_state();
    return player.has_reward_pass_state() && pass.event_id() == eventId ? pass : initialState;
}

bool IsTierComplete(const LivePlayer& player, int tierIndex, Time now) {
    const auto& tiers = PassContent(player).tiers();
    return tierIndex >= 0 && tierIndex < tiers.size() && CountKeys(player, now) >= tiers[tierIndex].amount();
}

std::optional<Grant> NormalGrant(const LivePlayer& player, int tierIndex, Time now) {
    return FindFirstGrant(player, PassContent(player).tiers(tierIndex).normal_grants(), now);
}

std::optional<Grant> PremiumGrant(const LivePlayer& player, int tierIndex, Time now) {
    const auto& tier = PassContent(player).tiers(tierIndex);
    const auto& pass = player.record.reward_pass_state();
    int tile = pass.tile_etid();
    // If the player has got this tile style elsewhere since the season started, another one replaces it.
    if (tile != 0 && pass.claimed_premium_tier_index() < tierIndex &&
        OwnsCosmetic(player.record, CosmeticType_Tile, tile))
        tile = PickTileReward(player, pass.event_id());
    if (!tier.grant_tile() || tile == 0) return FindFirstGrant(player, tier.premium_grants(), now);
    return MakeGrant(CollectionTileGrant, tile, 1);
}

std::vector<Grant> UnclaimedPassRewards(const LivePlayer& player, std::int64_t eventId, Time now) {
    RewardPassState pass = PassOf(player.record, eventId);
    return CollectAllUnclaimed(player, pass, now);
}

int GetCurrentTierIndex(const LivePlayer& player, std::int64_t eventId, Time now) {
    const auto& pass = PassOf(player.record, eventId);
    int nextTier = pass.claimed_normal_tier_index() + 1;
    if (IsTierComplete(player, nextTier, now) && !NormalGrant(player, nextTier, now)) ++nextTier;
    return pass.purchased_premium() ? std::min(nextTier, pass.claimed_premium_tier_index() + 1) : nextTier;
}

PlayerCommand CreateRewardPassClaimRewardsCommand(std::int64_t eventId, int tierIndex, bool premium) {
    RewardPassClaimRewardsCommand payload;
    payload.set_event_id(eventId);
    payload.set_tier_index(tierIndex);
    payload.set_premium(premium);
    return Command(payload);
}
PlayerCommand CreateRewardPassResetCommand(std::int64_t eventId) {
    RewardPassResetCommand payload;
    payload.set_event_id(eventId);
    return Command(payload);
}

PlayerCommandResult ExecuteCommand(const RewardPassClaimRewardsCommand& command, CommandScope& scope) {
    logger.Info("Executing RewardPassClaimRewards command.");
    if (command.event_id() == 0) return OkResult();
    SwitchSeason(scope.player, command.event_id(), scope.now);
    UseCarriedPass(scope.player, command.event_id());
    std::vector<Grant> unclaimedRewards;
    CollectUnclaimed(scope.player, *scope.player.record.mutable_reward_pass_state(), command.premium(),
                     command.tier_index(), scope.now, unclaimedRewards);
    if (unclaimedRewards.empty()) return OkResult();
    return OkResult(
        GrantRewards(scope.player, unclaimedRewards, scope.now, scope.CreateContext(GrantContextType::RewardPass)));
}

PlayerCommandResult ExecuteCommand(const RewardPassResetCommand& command, CommandScope& scope) {
    logger.Info("Executing RewardPassReset command.");
    auto result = SwitchSeason(scope.player, command.event_id(), scope.now);
    UseCarriedPass(scope.player, command.event_id());
    return result.grants().empty() ? OkResult() : OkResult(std::move(result));
}

void AddRewardPassCommands(CommandTable& commands) {
    commands.Add<RewardPassClaimRewardsCommand>();
    commands.Add<RewardPassResetCommand>();
    MarkAutomatic<RewardPassResetCommand>();
    RegisterGrant(RewardPassGrant, GrantPass);
    RegisterGrantResolver(RewardPassGrant, ResolvePassGrant);
}

} // namespace game
