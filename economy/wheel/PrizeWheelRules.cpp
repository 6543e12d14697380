#include "economy/wheel/PrizeWheelRules.h"

#include "app/util/Lists.h"
#include "cosmetics/CosmeticGrants.h"
#include "platform/core/Log.h"
#include "state/AdOffers.h"
#include "state/RandomManager.h"
#include "state/Requirements.h"

namespace game {

namespace {

const platform::Log wheelLog("game.PrizeWheel");

struct Candidate {
    PrizeWheelItem Item;
    std::size_t Table;
};
using Candidates = std::vector<Candidate>;

/// Chooses the items of a wheel at random. The seed is fixed, so that the wheel does not change each time it is shown.
class WheelFiller {
public:
    WheelFiller(const PrizeWheelComponent& wheel, const LivePlayer& player, Time now)
        : wheel(wheel), player(player), now(now), picked(std::size_t(wheel.tables_size())) {}

    void PlaceFirst(const Candidate& candidate) {
        placed.push_back(candidate.Item);
        ++picked[candidate.Table];
    }

    /// Adds up to `count` random candidates to the wheel. Despite the name, a higher `pick_weight` makes an item less
    /// likely to be chosen.
    void Pick(Candidates& candidates, int count) {
        int total = 0;
        for (const auto& candidate : candidates) total += candidate.Item.pick_weight();
        while (!candidates.empty() && count > 0) {
            const auto chosen = candidates.begin() + Draw(candidates, total);
            const Candidate next = std::move(*chosen);
            candidates.erase(chosen);
            total -= next.Item.pick_weight();
            const int maxPicks = wheel.tables(int(next.Table)).max_picks();
            if (maxPicks >= 1 && picked[next.Table] >= maxPicks) continue;
            if (!CheckRequirements(next.Item.requirements(), player, now)) continue;
            ++picked[next.Table];
            --count;
            placed.insert(placed.begin() + (placed.empty() ? 0 : dice.Next(int(placed.size()) + 1)), next.Item);
        }
    }

    std::vector<PrizeWheelItem> placed;

private:
    int Draw(const Candidates& candidates, int total) {
        const double roll = dice.NextDouble();
        const double totalWeight = double(total) * double(candidates.size() - 1);
        double sum = 0;
        for (std::size_t i = 0; totalWeight > 0 && i < candidates.size(); ++i) {
            sum += (total - candidates[i].Item.pick_weight()) / totalWeight;
            if (sum > roll) return int(i);
        }
        return 0;
    }

    const PrizeWheelComponent& wheel;
    const LivePlayer& player;
    Time now;
    std::vector<int> picked; // number of placed items from each table
    client::Random dice{0};
};

/// Copies the items of each table, with the amounts multiplied.
std::vector<Candidates> CopyTables(const PrizeWheelComponent& wheel, float multiplier) {
    std::vector<Candidates> tables(std::size_t(wheel.tables_size()));
    for (std::size_t i = 0; i < tables.size(); ++i)
        for (const PrizeWheelItem& item : wheel.tables(int(i)).items()) {
            PrizeWheelItem& copy = tables[i].emplace_back(item, i).Item;
            if (multiplier > 0 && copy.has_grant())
                copy.mutable_grant()->set_grant_amount(
                    int(std::nearbyint(float(copy.grant().grant_amount()) * multiplier)));
        }
    return tables;
}

std::optional<Candidate> TakeFirstSpinReward(std::vector<Candidates>& tables) {
    for (Candidates& table : tables) {
        const auto found = std::ranges::find_if(table, [](const auto& c) { return c.Item.first_spin_reward(); });
        if (found == table.end()) continue;
        const Candidate first = *found;
        table.erase(found);
        return first;
    }
    return {};
}

} // namespace

float GetPrizeWheelMultiplier(const LivePlayer& player) {
    switch (GetRVBoostLevel(player)) {
    case 1: return 1.5f;
    case 2: return 2;
    case 3: return 2.5f;
    default: return -1;
    }
}

PrizeWheelItems GetPrizeWheelItems(const PrizeWheelComponent& wheel, const LivePlayer& player, Time now,
                                   float multiplier) {
    auto tables = CopyTables(wheel, multiplier);
    WheelFiller filler(wheel, player, now);
    const auto first = TakeFirstSpinReward(tables);
    if (first) filler.PlaceFirst(*first);
    Candidates remaining;
    for (std::size_t i = 0; i < tables.size(); ++i) {
        filler.Pick(tables[i], wheel.tables(int(i)).min_picks());
        remaining.insert(remaining.end(), tables[i].begin(), tables[i].end());
    }
    filler.Pick(remaining, wheel.picks() - int(filler.placed.size()));

    PrizeWheelItems items{.Items = std::move(filler.placed)};
    const auto won = std::ranges::find_if(items.Items, &PrizeWheelItem::first_spin_reward);
    if (first) items.FirstSpinPrizeIndex = int(won - items.Items.begin());
    for (auto& item : items.Items) // replaces grants of "any tile style" and "any avatar" with particular ones
        if (item.has_grant()) *item.mutable_grant() = AssignCosmetic(player, item.grant(), now);
    return items;
}

std::vector<double> GetProbabilities(std::span<const float> chances) {
    float sum = 0;
    for (const float chance : chances) sum += chance;
    const auto unsetCount = std::ranges::count(chances, 0.f); // items without a probability share the rest up to 1
    const float remainingShare = sum < 1 && unsetCount > 0 ? (1 - sum) / float(unsetCount) : 0,
                totalChance = std::max(sum, 1.f);
    std::vector<double> probabilities;
    for (const float chance : chances) probabilities.push_back((chance == 0 ? remainingShare : chance) / totalChance);
    return probabilities;
}

int ChooseByChance(LivePlayer& player, std::span<const float> chances) {
    const int roll = player.Get<RandomManager>().RollExclusive(1, std::numeric_limits<int>::max());
    const double fraction = std::ldexp(double(roll), -31);
    double total = 0;
    for (int i = 0; const double probability : GetProbabilities(chances)) {
        total += probability;
        if (fraction < total) return i;
        ++i;
    }
    return 0;
}

int ChooseWinningPrize(LivePlayer& player, std::span<const PrizeWheelItem> items) {
    std::vector<float> chances;
    float sum = 0;
    for (const auto& item : items) sum += chances.emplace_back(item.chance());
    if (sum >= 1 && std::ranges::count(chances, 0.f))
        wheelLog.Error("Prize wheel item has no chance of being pick because it has chance set to 0 and the sum of "
                       "all other items chance is over 1");
    return ChooseByChance(player, chances);
}

PlayerCommand CreateSpinPrizeWheelCommand(int wheelEtid, WheelPrize forced, WheelPrize avoided, float multiplier) {
    SpinPrizeWheelCommand payload;
    payload.set_prize_wheel_etid(wheelEtid);
    payload.set_force_prize_etid(forced.Etid);
    payload.set_force_prize_amount(forced.Amount);
    payload.set_avoid_prize_etid(avoided.Etid);
    payload.set_avoid_qty(avoided.Amount);
    payload.set_multiplier(multiplier);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const SpinPrizeWheelCommand& command, CommandScope& scope) {
    const auto* wheel = FindComponent<PrizeWheelComponent>(scope.player, command.prize_wheel_etid());
    if (!wheel) return ErrorResult(fmt::format("There is no prize wheel {}", command.prize_wheel_etid()));
    const auto [items, firstReward] = GetPrizeWheelItems(*wheel, scope.player, scope.now, command.multiplier());
    if (items.empty()) return ErrorResult(fmt::format("Prize wheel {} is empty", command.prize_wheel_etid()));

    int wonIndex = firstReward;
    if (const WheelPrize forced{command.force_prize_etid(), command.force_prize_amount()}; forced.Etid) {
        const auto found = std::ranges::find_if(items, [&](const auto& item) { return forced.Is(item.grant()); });
        if (found != items.end()) wonIndex = int(found - items.begin());
    }
    if (wonIndex < 0) {
        const WheelPrize avoided{command.avoid_prize_etid(), command.avoid_qty()};
        constexpr int maxDraws = 100; // prevents an endless loop if the wheel contains only the prize to avoid
        int draws = 0;
        do wonIndex = ChooseWinningPrize(scope.player, items);
        while (++draws < maxDraws && avoided.Etid && avoided.Is(items[std::size_t(wonIndex)].grant()));
    }
    PrizeWheelRewardGrantedModelEvent event;
    event.set_prize_index(wonIndex);
    event.mutable_prizes()->Assign(items.begin(), items.end());
    scope.player.Raise(std::move(event));
    return OkResult();
}

void AddPrizeWheelCommands(CommandTable& commands) { commands.Add<SpinPrizeWheelCommand>(); }

} // namespace game
