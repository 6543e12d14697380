#include "state/LootTables.h"

#include "app/util/Lists.h"
#include "platform/core/Log.h"
#include "state/RandomManager.h"
#include "state/Requirements.h"

namespace game {

namespace {

constexpr const char *LootStream = "LootTables", *ShuffleStream = "ListShuffle";
/// Maximum depth of nested tables; prevents endless recursion if tables in the content refer to each other.
constexpr int MaxDepth = 16;

auto SubjectAndAmount(const Grant& grant) { return std::pair(grant.grant_subject_id(), grant.grant_amount()); }

bool Intersects(std::span<const Grant> exclude, const LootTableOutcome& outcome) {
    return std::ranges::any_of(exclude, [&](const Grant& excluded) {
        return std::ranges::any_of(outcome.grants(), [&](const Grant& grant) {
            return SubjectAndAmount(grant) == SubjectAndAmount(excluded);
        });
    });
}

/// Rolls a loot table and the tables nested in it, and collects the resulting grants.
class LootRoll {
public:
    LootRoll(LivePlayer& player, Time now, bool fillMode)
        : player(player), dice(player.Get<RandomManager>()), now(now), fillMode(fillMode) {}

    void Process(const LootTableComponent& table, const LootTableOptions& options) {
        if (!Passes(table)) return;
        for (int pass = 0; pass < options.count; ++pass)
            for (const LootTableRoll& roll : table.rolls()) {
                if (!Passes(roll)) continue;
                for (int i = 0; i < roll.roll_count(); ++i) Perform(roll, options);
            }
    }

    /// Collects everything that the table can give, instead of rolling it.
    void Collect(const LootTableComponent& table) {
        if (!Passes(table)) return;
        for (const LootTableRoll& roll : table.rolls())
            if (Passes(roll))
                for (const LootTableOutcome& outcome : roll.outcomes())
                    if (Passes(outcome)) Pick(outcome);
    }

    LootTableResult result;

private:
    template <class Record> bool Passes(const Record& record) const {
        return bool(CheckVisibleAndUnlocked(RequirementsOf(record), player, now));
    }

    void Perform(const LootTableRoll& roll, const LootTableOptions& options) {
        std::vector<const LootTableOutcome*> eligible;
        for (const LootTableOutcome& outcome : roll.outcomes())
            if (Passes(outcome) && !Intersects(options.exclude, outcome)) eligible.push_back(&outcome);

        switch (fillMode ? All : options.rollType.value_or(roll.roll_type())) {
        case All:
            for (const auto* outcome : eligible) Pick(*outcome);
            break;
        case Uniform: PickOne(eligible, [](const LootTableOutcome&) { return 1; }); break;
        case Weighted:
            PickOne(eligible, [](const LootTableOutcome& outcome) { return std::max(1, outcome.weight()); });
            break;
        case Chance:
            for (const auto* outcome : eligible)
                if (!(outcome->chance() <= 0) && DrawFraction() <= outcome->chance()) Pick(*outcome);
            break;
        default: break;
        }
    }

    /// Picks one of the outcomes at random, in proportion to their weights. Draws a random number even if there is no
    /// outcome, so that the results of later rolls stay the same.
    template <class Weight> void PickOne(const std::vector<const LootTableOutcome*>& eligible, Weight weight) {
        std::int64_t sum = 0;
        for (const auto* outcome : eligible) sum += weight(*outcome);
        const int range = int(std::min<std::int64_t>(sum, std::numeric_limits<int>::max()));
        std::int64_t remaining = RandomManager::Reduce(dice.RollRaw(LootStream), range);
        for (const auto* outcome : eligible)
            if ((remaining -= weight(*outcome)) < 0) return Pick(*outcome);
    }

    float DrawFraction() {
        return float(RandomManager::Reduce(dice.RollRaw(LootStream), std::numeric_limits<int>::max())) * 0x1p-31f;
    }

    void Pick(const LootTableOutcome& outcome) {
        for (const Grant& grant : outcome.grants()) AddGrant(grant);
    }

    void AddGrant(const Grant& grant) {
        switch (grant.grant_type()) {
        case UnknownGrant: return ProcessNested(grant);
        case ResourceGrant: result.ResourceGrants.push_back(grant); return;
        case RandomResourceGrant: result.ResourceGrants.push_back(RollAmount(player, grant, LootStream)); return;
        case CounterGrant:
        case ExpiringResourceGrant:
        case DiscountedResourceGrant:
        case LeagueScoreGrant:
        case CollectionCurrencyGrant:
        case CollectionTileGrant:
        case CosmeticPartGrant: result.OtherGrants.push_back(grant); return;
        default: logger.Error("Unhandled grant type {}", GrantType_Name(grant.grant_type()));
        }
    }

    /// Rolls the loot table that the grant refers to. Such a grant has no type.
    void ProcessNested(const Grant& grant) {
        const auto* table = FindComponent<LootTableComponent>(player, grant.grant_subject_id());
        if (!table) return logger.Error("Invalid loot table provided");
        if (depth >= MaxDepth) return logger.Error("Loot table {} leads back to itself", grant.grant_subject_id());
        ++depth;
        Process(*table, {.count = grant.grant_amount()});
        --depth;
    }

    LivePlayer& player;
    RandomManager& dice;
    const Time now;
    const bool fillMode;
    int depth = 0;
};

const LootTableComponent* FindTable(const LivePlayer& player, int etid) {
    const auto* table = FindComponent<LootTableComponent>(player, etid);
    if (!table) logger.Error("Invalid loot table provided");
    return table;
}

} // namespace

std::vector<Grant> LootTableResult::FlattenedResourceGrants() const {
    std::vector<Grant> flattened;
    for (const Grant& grant : ResourceGrants) {
        const auto same = std::ranges::find(flattened, grant.grant_subject_id(), &Grant::grant_subject_id);
        Grant& sum = same != flattened.end() ? *same : flattened.emplace_back();
        sum.set_grant_type(ResourceGrant);
        sum.set_grant_subject_id(grant.grant_subject_id());
        sum.set_grant_amount(sum.grant_amount() + grant.grant_amount());
    }
    return flattened;
}

GrantResult LootTableResult::Execute(LivePlayer& player, Time now, const GrantContext& context) const {
    GrantResult ignored, given{ResourceGrants};
    for (const Grant& grant : FlattenedResourceGrants()) ProcessGrant(player, grant, now, context, ignored);
    for (const Grant& grant : OtherGrants) {
        ProcessGrant(player, grant, now, context, given);
        // ProcessGrant does not report parts of cosmetics in its result. They are added here, since players are shown
        // everything that they get.
        if (grant.grant_type() == CosmeticPartGrant && CheckRequirements(grant.requirements(), player, now))
            given.Add(grant);
    }
    return given;
}

LootTableResult ProcessLootTable(LivePlayer& player, const LootTableComponent& table, Time now,
                                 const LootTableOptions& options) {
    LootRoll roll(player, now, false);
    roll.Process(table, options);
    return std::move(roll.result);
}

std::optional<LootTableResult> ProcessLootTable(LivePlayer& player, int lootTableEtid, Time now,
                                                std::span<const Grant> exclude) {
    const auto* table = FindTable(player, lootTableEtid);
    if (!table) return {};
    return ProcessLootTable(player, *table, now, {.exclude = exclude});
}

LootTableResult FillFromLootTable(LivePlayer& player, const LootTableComponent& table, int count,
                                  std::span<const Grant> avoid, Time now) {
    LootRoll allOutcomes(player, now, true);
    allOutcomes.Collect(table);

    std::set<std::pair<int, int>> seen;
    for (const Grant& grant : avoid) seen.insert(SubjectAndAmount(grant));
    std::vector<Grant> possible = std::move(allOutcomes.result.ResourceGrants), unseen;
    std::ranges::move(allOutcomes.result.OtherGrants, std::back_inserter(possible));
    for (const Grant& grant : possible)
        if (seen.insert(SubjectAndAmount(grant)).second) unseen.push_back(grant);

    auto& dice = player.Get<RandomManager>();
    const auto draw = [&](int n) { return dice.RollExclusive(ShuffleStream, 0, n); };
    client::Shuffle(unseen, draw);
    client::Shuffle(possible, draw);

    LootTableResult drawn;
    int remaining = count;
    const auto drawFrom = [&](const std::vector<Grant>& candidates) {
        for (const Grant& grant : candidates) {
            if (remaining <= 0) return;
            (grant.grant_type() == ResourceGrant ? drawn.ResourceGrants : drawn.OtherGrants).push_back(grant);
            --remaining;
        }
    };
    drawFrom(unseen);
    while (remaining > 0 && !possible.empty()) drawFrom(possible);
    return drawn;
}

std::optional<LootTableResult> FillFromLootTable(LivePlayer& player, int lootTableEtid, int count,
                                                 std::span<const Grant> avoid, Time now) {
    const auto* table = FindTable(player, lootTableEtid);
    if (!table) return {};
    return FillFromLootTable(player, *table, count, avoid, now);
}

std::vector<Grant> GetPossibleGrants(const LivePlayer& player, const LootTableComponent& table, GrantType type,
                                     int subjectId, Time now) {
    const auto passes = [&](const auto& record) {
        return bool(CheckVisibleAndUnlocked(RequirementsOf(record), player, now));
    };
    std::vector<Grant> possible;
    for (const LootTableRoll& roll : table.rolls()) {
        if (!passes(roll)) continue;
        for (const LootTableOutcome& outcome : roll.outcomes()) {
            if (!passes(outcome)) continue;
            for (const Grant& grant : FindGrants(outcome.grants(), type, subjectId))
                if (CheckRequirements(grant.requirements(), player, now)) possible.push_back(grant);
        }
    }
    return possible;
}

} // namespace game
