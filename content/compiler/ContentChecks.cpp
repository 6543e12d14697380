#include "content/compiler/ContentChecks.h"

#include <algorithm>
#include <set>

namespace client {

namespace {

using game::ComponentSet;

/// Returns the number of different rewards that the loot table can give.
int CountPrizes(const game::LootTableComponent& table) {
    std::set<std::pair<int, int>> prizes;
    for (const auto& roll : table.rolls())
        for (const auto& outcome : roll.outcomes())
            if (!outcome.grants().empty())
                prizes.emplace(outcome.grants(0).grant_subject_id(), outcome.grants(0).grant_amount());
    return int(prizes.size());
}

std::string CheckPointsChest(const ComponentSet& components) {
    const auto& chest = components.points_chest();
    int picks = 0, points = 0;
    for (const auto& tier : chest.tiers()) {
        if (tier.reward_picks() < 1) return "a tier of the chest has no picks";
        if (tier.points_needed() <= points) return "each tier of the chest must need more points than the one before";
        points = tier.points_needed();
        picks = std::max(picks, tier.reward_picks());
    }
    if (chest.turns_to_open() < 1 || !picks) return "the chest can never be opened";
    return CountPrizes(components.loot_table()) < picks ? "the chest has fewer prizes than picks" : "";
}

std::string CheckPiggyBank(const ComponentSet& components) {
    const auto& bank = components.piggy_bank();
    if (!bank.iap_etid() || !bank.resource_etid()) return "the bank has no product or no content";
    const bool canBeBought = bank.purchase_amount() > 0 && bank.purchase_amount() <= bank.fill_amount();
    return canBeBought && bank.amount_per_fill() > 0 ? "" : "the bank can never be bought";
}

std::string CheckPickPrize(const ComponentSet& components) {
    const auto& game = components.pick_prize();
    if (game.stages().empty()) return "the game has no stages";
    if (game.retry_costs().empty() || game.play_again_costs().empty()) return "the game has no prices";
    for (const auto& stage : game.stages())
        if (stage.cards() < 1 || !CountPrizes(stage.loot())) return "a stage of the game has no cards or no prizes";
    return game.cooldown() < 1 ? "the game has no cooldown" : "";
}

std::string CheckScratchCard(const ComponentSet& components) {
    return components.scratch_card().rewards().empty() ? "the scratch card has no prizes" : "";
}

std::string CheckDailyBonus(const ComponentSet& components) { return FindContentError(components.daily_bonus()); }

std::string CheckPrizeWheel(const ComponentSet& components) {
    const auto& tables = components.prize_wheel().tables();
    const bool hasPrizes = std::ranges::any_of(tables, [](const auto& table) { return !table.items().empty(); });
    return hasPrizes && components.prize_wheel().picks() > 0 ? "" : "the wheel has no prizes";
}

std::string CheckOffer(const ComponentSet& components) {
    const auto& offer = components.lto();
    if (!offer.iap_entity_template_id() && offer.lto_items().empty()) return "the offer sells nothing";
    const bool ends =
        offer.duration_seconds() > 0 || offer.has_end_calendar_date() || !offer.end_time_day_of_week().empty();
    return ends ? "" : "the offer never ends";
}

struct Check {
    bool (ComponentSet::*has)() const;
    std::string (*findError)(const ComponentSet&);
};
constexpr Check checks[] = {
    {&ComponentSet::has_daily_bonus, &CheckDailyBonus},  {&ComponentSet::has_lto, &CheckOffer},
    {&ComponentSet::has_prize_wheel, &CheckPrizeWheel},  {&ComponentSet::has_pick_prize, &CheckPickPrize},
    {&ComponentSet::has_piggy_bank, &CheckPiggyBank},    {&ComponentSet::has_points_chest, &CheckPointsChest},
    {&ComponentSet::has_scratch_card, &CheckScratchCard}};

} // namespace

std::string FindContentError(const game::DailyBonusSystemComponent& bonus) {
    const bool isLadder = bonus.has_rv_ladder();
    if (!isLadder && !bonus.has_random_cards() && !bonus.has_turn_progress()) return "the bonus offers nothing";
    if (isLadder != bonus.has_last_claim_cooldown())
        return isLadder ? "the ladder needs a cooldown after each free gift"
                        : "only a ladder can have a cooldown after the last claim";
    if (bonus.has_time_of_day())
        return bonus.time_of_day().reward_frequency_hours() < 24 ? "the bonus can be claimed twice on the same day"
                                                                 : "";
    const auto& variants = isLadder ? bonus.last_claim_cooldown().variants() : bonus.experimental_cooldown().variants();
    const bool hasCooldown = !variants.empty() && std::ranges::all_of(variants, [](const auto& variant) {
        return variant.reward_frequency_seconds() > 0;
    });
    return hasCooldown ? "" : "the bonus has no cooldown";
}

std::string FindContentError(const ComponentSet& components) {
    for (const Check& check : checks)
        if ((components.*check.has)())
            if (std::string problem = check.findError(components); !problem.empty()) return problem;
    return "";
}

} // namespace client
