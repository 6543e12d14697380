#include "economy/daily_bonus/DailyCards.h"

#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyBonusKinds.h"
#include "state/LootTables.h"

namespace game {

namespace {

using CardsState = DailyBonusRandomCardsPersistentState;

/// Accessors for one of the four prizes. The protobuf message has no list of prizes, but separate fields for each of
/// them.
struct CardFields {
    bool (CardsState::*has)() const;
    const Grant& (CardsState::*prize)() const;
    Grant* (CardsState::*mutablePrize)();
    bool (CardsState::*isWon)() const;
    void (CardsState::*setWon)(bool);
    int (CardsState::*tappedIndex)() const;
    void (CardsState::*setTappedIndex)(int);
};
#define CARD(name)                                                                                                     \
    CardFields {                                                                                                       \
        &CardsState::has_##name##_card, &CardsState::name##_card, &CardsState::mutable_##name##_card,                  \
            &CardsState::name##_card_claimed, &CardsState::set_##name##_card_claimed,                                  \
            &CardsState::name##_card_player_index, &CardsState::set_##name##_card_player_index                         \
    }
const std::array<CardFields, DailyCardPrizes> cardFields{CARD(first), CARD(second), CARD(third), CARD(fourth)};
#undef CARD

std::vector<Grant> JoinGrants(LootTableResult loot) {
    std::ranges::move(loot.OtherGrants, std::back_inserter(loot.ResourceGrants));
    return std::move(loot.ResourceGrants);
}

CardsState Deal(LivePlayer& player, const DailyBonusRandomCards& cards, Time now) {
    const int lootTableEtid = cards.loot_table_entity_template_id();
    CardsState cardsState;
    std::vector<Grant> dealt;
    for (const CardFields& card : cardFields) {
        const auto loot = JoinGrants(ProcessLootTable(player, lootTableEtid, now, dealt).value_or(LootTableResult()));
        if (loot.empty()) continue; // the player can get nothing from this loot table
        *(cardsState.*card.mutablePrize)() = dealt.emplace_back(loot[0]);
    }
    const int unwinnableCount = cards.card_count() - DailyCardPrizes;
    if (unwinnableCount > 0)
        for (Grant& grant : JoinGrants(
                 FillFromLootTable(player, lootTableEtid, unwinnableCount, dealt, now).value_or(LootTableResult())))
            *cardsState.add_missed_cards() = std::move(grant);
    return cardsState;
}

int CountWon(const DailyCards& cards) { return int(std::ranges::count(cards, true, &DailyCard::IsWon)); }

void ClaimCard(CommandScope& scope, const DailyBonus& bonus, DailyBonusState& state, int tappedIndex,
               GrantResult& grantResult) {
    const DailyCards cards = DailyCardsOf(state);
    const DailyCard* next = NextPrize(cards);
    if (!next || !CanPickCard(state)) return;
    ProcessGrant(scope.player, *next->Prize, scope.now, scope.CreateContext(GrantContextType::daily_gift), grantResult);
    const CardFields& card = cardFields[std::size_t(next - cards.data())];
    CardsState& cardsState = *state.mutable_random_cards();
    (cardsState.*card.setWon)(true);
    (cardsState.*card.setTappedIndex)(tappedIndex);
    if (IsWithin(ToTime(state.state_generation_date()), std::chrono::hours(24), bonus.now))
        state.set_streak(state.streak() + 1);
}

} // namespace

const DailyBonusKind CardsBonus{
    // The cards of an earlier day stay until the player has won one of them.
    .needsNewPeriod =
        [](const DailyBonus& bonus) {
            const auto cards = DailyCardsOf(*bonus.state);
            return !bonus.state->has_random_cards() ||
                   ((CountWon(cards) > 0 || !NextPrize(cards)) && bonus.IsOutdated());
        },
    .canClaim = [](const DailyBonus& bonus) { return NextPrize(DailyCardsOf(*bonus.state)) != nullptr; },
    .startPeriod =
        [](LivePlayer& player, const DailyBonus& bonus, DailyBonusState& state) {
            *state.mutable_random_cards() = Deal(player, bonus.content.random_cards(), bonus.now);
            state.mutable_progress()->erase(DailyCardPicks);
            *state.mutable_state_generation_date() = ToTimestamp(bonus.TodaysClaimDate());
        },
    .claim = &ClaimCard,
};

DailyCards DailyCardsOf(const DailyBonusState& state) {
    const CardsState& cardsState = state.random_cards();
    DailyCards cards;
    for (std::size_t i = 0; i < cardFields.size(); ++i)
        cards[i] = {(cardsState.*cardFields[i].has)() ? &(cardsState.*cardFields[i].prize)() : nullptr,
                    (cardsState.*cardFields[i].isWon)(), (cardsState.*cardFields[i].tappedIndex)()};
    return cards;
}

const DailyCard* NextPrize(const DailyCards& cards) {
    const auto next = std::ranges::find_if(cards, [](const DailyCard& card) { return card.Prize && !card.IsWon; });
    return next == cards.end() ? nullptr : &*next;
}

bool CanPickCard(const DailyBonusState& state) {
    const auto cards = DailyCardsOf(state);
    const auto extraPicks = state.progress().find(DailyCardPicks);
    return NextPrize(cards) && CountWon(cards) <= (extraPicks == state.progress().end() ? 0 : extraPicks->second);
}

bool IsFreeCardAvailable(const LivePlayer& player, int etid, Time now) {
    if (!IsDailyBonusUnlocked(player, etid, now)) return false;
    return DailyBonusUpdateRequired(player, etid, now) ||
           CountWon(DailyCardsOf(*FindDailyBonusState(player, etid))) == 0;
}

} // namespace game
