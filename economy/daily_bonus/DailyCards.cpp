#include "economy/daily_bonus/DailyCards.h"

#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyBonusKinds.h"
#include "state/LootTables.h"

namespace game {

namespace {

using Hand = DailyBonusRandomCardsPersistentState;

/// The accessors of one prize; the message has separate fields for each of the four.
struct CardFields {
    bool (Hand::*has)() const;
    const Grant& (Hand::*prize)() const;
    Grant* (Hand::*mutablePrize)();
    bool (Hand::*isWon)() const;
    void (Hand::*setWon)(bool);
    int (Hand::*place)() const;
    void (Hand::*setPlace)(int);
};
#define CARD(name)                                                                                                     \
    CardFields {                                                                                                       \
        &Hand::has_##name##_card, &Hand::name##_card, &Hand::mutable_##name##_card, &Hand::name##_card_claimed,        \
            &Hand::set_##name##_card_claimed, &Hand::name##_card_player_index, &Hand::set_##name##_card_player_index   \
    }
const std::array<CardFields, DailyCardPrizes> fields{CARD(first), CARD(second), CARD(third), CARD(fourth)};
#undef CARD

std::vector<Grant> All(LootTableResult loot) {
    std::ranges::move(loot.OtherGrants, std::back_inserter(loot.ResourceGrants));
    return std::move(loot.ResourceGrants);
}

Hand Deal(LivePlayer& player, const DailyBonusRandomCards& cards, Time now) {
    const int table = cards.loot_table_entity_template_id();
    Hand hand;
    std::vector<Grant> dealt;
    for (const CardFields& card : fields) {
        const auto loot = All(ProcessLootTable(player, table, now, dealt).value_or(LootTableResult()));
        if (loot.empty()) continue; // the loot table has nothing left
        *(hand.*card.mutablePrize)() = dealt.emplace_back(loot[0]);
    }
    const int others = cards.card_count() - DailyCardPrizes;
    if (others > 0)
        for (Grant& grant : All(FillFromLootTable(player, table, others, dealt, now).value_or(LootTableResult())))
            *hand.add_missed_cards() = std::move(grant);
    return hand;
}

int CountWon(const DailyCards& cards) { return int(std::ranges::count(cards, true, &DailyCard::IsWon)); }

void ClaimCard(CommandScope& scope, const DailyBonus& bonus, DailyBonusState& state, int place, GrantResult& given) {
    const DailyCards cards = DailyCardsOf(state);
    const DailyCard* next = NextOf(cards);
    if (!next || !CanPickCard(state)) return;
    ProcessGrant(scope.player, *next->Prize, scope.now, scope.CreateContext(GrantContextType::daily_gift), given);
    const CardFields& card = fields[std::size_t(next - cards.data())];
    Hand& hand = *state.mutable_random_cards();
    (hand.*card.setWon)(true);
    (hand.*card.setPlace)(place);
    if (IsWithin(ToTime(state.state_generation_date()), std::chrono::hours(24), bonus.now))
        state.set_streak(state.streak() + 1);
}

} // namespace

const DailyBonusKind CardsBonus{
    // An unused free pick never expires.
    .isOver =
        [](const DailyBonus& bonus) {
            const auto cards = DailyCardsOf(*bonus.state);
            return !bonus.state->has_random_cards() || ((CountWon(cards) > 0 || !NextOf(cards)) && bonus.IsOutdated());
        },
    .canClaim = [](const DailyBonus& bonus) { return NextOf(DailyCardsOf(*bonus.state)) != nullptr; },
    .begin =
        [](LivePlayer& player, const DailyBonus& bonus, DailyBonusState& state) {
            *state.mutable_random_cards() = Deal(player, bonus.content.random_cards(), bonus.now);
            state.mutable_progress()->erase(DailyCardPicks);
            *state.mutable_state_generation_date() = ToTimestamp(bonus.TodaysClaimDate());
        },
    .claim = &ClaimCard,
};

DailyCards DailyCardsOf(const DailyBonusState& state) {
    const Hand& hand = state.random_cards();
    DailyCards cards;
    for (std::size_t i = 0; i < fields.size(); ++i)
        cards[i] = {(hand.*fields[i].has)() ? &(hand.*fields[i].prize)() : nullptr, (hand.*fields[i].isWon)(),
                    (hand.*fields[i].place)()};
    return cards;
}

const DailyCard* NextOf(const DailyCards& cards) {
    const auto next = std::ranges::find_if(cards, [](const DailyCard& card) { return card.Prize && !card.IsWon; });
    return next == cards.end() ? nullptr : &*next;
}

bool CanPickCard(const DailyBonusState& state) {
    const auto cards = DailyCardsOf(state);
    const auto paid = state.progress().find(DailyCardPicks);
    return NextOf(cards) && CountWon(cards) <= (paid == state.progress().end() ? 0 : paid->second);
}

bool IsFreeCardWaiting(const LivePlayer& player, int etid, Time now) {
    if (!IsDailyBonusUnlocked(player, etid, now)) return false;
    return DailyBonusUpdateRequired(player, etid, now) ||
           CountWon(DailyCardsOf(*FindDailyBonusState(player, etid))) == 0;
}

} // namespace game
