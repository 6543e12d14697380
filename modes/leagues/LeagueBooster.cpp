#include "modes/leagues/LeagueBooster.h"

#include "content/KnownETs.h"
#include "state/Grants.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

const LeagueBoosterState* FindRunningLeagueBooster(const Player& player, Time now) {
    const auto& booster = player.league_booster();
    return player.has_league_booster() && ToTime(booster.expiration()) > now ? &booster : nullptr;
}

int BoostLeaguePoints(const Player& player, int points, Time now) {
    const auto* booster = FindRunningLeagueBooster(player, now);
    if (!booster || booster->multiplier_percent() <= 0) return points;
    return int(std::nearbyint(float(booster->multiplier_percent() + 100) / 100 * float(points)));
}

int NextLeagueBoosterIndex(const Player& player, const LeagueBoosterComponent& content, Time now) {
    const auto* booster = FindRunningLeagueBooster(player, now);
    return booster ? std::min(booster->active_tier_index() + 1, content.tiers_size() - 1) : 0;
}

PlayerCommand CreateActivateLeagueBoosterCommand(int tier, bool didW2e) {
    ActivateLeagueBoosterCommand payload;
    payload.set_override_tier(tier);
    payload.set_did_w2e(didW2e);
    return Command(std::move(payload));
}

/// Starts the booster. If a stronger tier than the requested one is active, restarts the stronger tier.
static PlayerCommandResult ApplyBooster(LivePlayer& player, const ActivateLeagueBoosterCommand& command, Time now) {
    const auto* content = FindComponent<LeagueBoosterComponent>(player, KnownETs::FeatureLeaguesBooster);
    if (!content) return ErrorResult("cannot activate league booster, no tuning");
    if (!CheckFeature(player, KnownETs::FeatureLeaguesBooster, now))
        return ErrorResult("cannot activate league booster, feature not unlocked");
    const auto* running = FindRunningLeagueBooster(player.record, now);
    int index = NextLeagueBoosterIndex(player.record, *content, now);
    if (command.override_tier() > 0)
        index = std::max(command.override_tier() - 1, running ? running->active_tier_index() : 0);
    if (index < 0 || index >= content->tiers_size())
        return ErrorResult("cannot activate league booster, tier index out of bounds");
    const LeagueBooster& tier = content->tiers(index);
    if (!command.force_free() && !(tier.can_activate_rv() && command.did_w2e())) {
        if (GetCoins(player, now) < tier.coin_cost())
            return ErrorResult(fmt::format("cannot activate league booster tier {} not enough coins", index));
        GrantResource(player, KnownETs::Coins, -tier.coin_cost(), now, GrantContextType::LeagueBooster);
    }
    const int seconds = command.override_duration() > 0 ? command.override_duration() : tier.duration_seconds();
    auto& booster = *player.record.mutable_league_booster();
    booster.set_active_tier_index(index);
    booster.set_multiplier_percent(tier.multiplier_percent());
    *booster.mutable_expiration() = ToTimestamp(now + std::chrono::seconds(seconds));
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const ActivateLeagueBoosterCommand& command, CommandScope& scope) {
    return ApplyBooster(scope.player, command, scope.now);
}

static void GiveLeagueBooster(LivePlayer& player, const Grant& grant, Time now, const GrantContext&,
                              GrantResult& result) {
    ActivateLeagueBoosterCommand gift;
    gift.set_force_free(true);
    gift.set_override_duration(grant.expiring_seconds());
    gift.set_override_tier(grant.grant_amount());
    if (ApplyBooster(player, gift, now).successful()) result.Add(grant);
}

void AddLeagueBoosterCommands(CommandTable& commands) {
    commands.Add<ActivateLeagueBoosterCommand>();
    RegisterGrant(LeagueBoosterGrant, &GiveLeagueBooster);
}

} // namespace game
