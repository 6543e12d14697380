#include "modes/collections/CollectionRules.h"

#include "cosmetics/CosmeticUnlock.h"
#include "modes/EventVideos.h"
#include "platform/core/Log.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {
const platform::Log collectionLog("game.CollectionEvent");
// Name of the counter for rewarded videos and free spins of the wheel. While it is at a multiple of ten, each spin wins
// a guaranteed prize.
constexpr auto spinsCounter = "collections_infinite_roulette_spins";
} // namespace

PlayerCommand CreateCollectionEventRvCommand(int eventEtid, CollectionVideo video) {
    CollectionEventRvCommand payload;
    payload.set_collection_event_etid(eventEtid);
    payload.set_currency_reward_etid(video.currencyEtid);
    payload.set_currency_reward_amount(video.amount);
    payload.set_is_roulette(video.isRoulette);
    payload.set_roulette_period_seconds(video.roulettePeriodSeconds);
    return Command(std::move(payload));
}
PlayerCommand CreateCollectionEventPurchaseGachaCommand(int eventEtid) {
    CollectionEventPurchaseGachaCommand payload;
    payload.set_collection_event_etid(eventEtid);
    return Command(std::move(payload));
}

static PlayerCommandResult ExecuteCommand(const CollectionEventRvCommand& command, CommandScope& scope) {
    const auto events = LoadTileEvents(scope.player, scope.now);
    const auto event = std::ranges::find(events, command.collection_event_etid(), &TileEvent::Etid);
    if (event == events.end()) return ErrorResult("no such collection event");
    CollectionEventState state = GetEventState(scope.player, events, *event);
    if (IsVideoPeriodOver(state, scope.now) && command.is_roulette()) SetCounter(scope.player, spinsCounter, 0);
    CountEventVideo(state, scope.now,
                    command.is_roulette() ? std::optional(std::chrono::seconds(command.roulette_period_seconds()))
                                          : std::nullopt);
    IncrementCounter(scope.player, spinsCounter);
    (*scope.player.record.mutable_collection_event_states())[command.collection_event_etid()] = std::move(state);
    if (command.is_roulette()) return OkResult();
    return GrantEventVideoReward(scope, command.currency_reward_etid(), command.currency_reward_amount(),
                                 GrantContextType::CollectionShopRv);
}

static PlayerCommandResult ExecuteCommand(const CollectionEventPurchaseGachaCommand& command, CommandScope& scope) {
    const auto* event = FindComponent<CollectionEventComponent>(scope.player, command.collection_event_etid());
    if (!event || event->gacha_variant_requirements().empty() || !event->has_gacha_grant() ||
        event->gacha_part_currency_cost() <= 0)
        return ErrorResult("no event or gacha reqs");
    if (!CheckRequirements(event->gacha_variant_requirements(), scope.player, scope.now))
        return ErrorResult("gacha variant not active");
    const int currency = GetCurrencyEtid(*event, scope.player, scope.now), cost = event->gacha_part_currency_cost();
    if (GetResourceValue(scope.player, currency, scope.now) < cost) return ErrorResult("not enough currency");
    GrantResource(scope.player, currency, -cost, scope.now, scope.CreateContext(GrantContextType::CollectionGacha));
    google::protobuf::RepeatedPtrField<Grant> grants;
    *grants.Add() = event->gacha_grant();
    const auto grantResult =
        ProcessGrants(scope.player, grants, scope.now, scope.CreateContext(GrantContextType::CollectionGacha));
    CollectionEventPurchaseGachaCommandResult result;
    for (const Grant& grant : grantResult.AllGrants)
        if (grant.grant_type() == CosmeticPartGrant) result.set_cosmetic_part_etid(grant.grant_subject_id());
    if (!result.cosmetic_part_etid()) collectionLog.Error("failed to find part granted for collection gacha");
    return OkResult(std::move(result));
}

void AddCollectionCommands(CommandTable& commands) {
    commands.Add<CollectionEventPurchaseGachaCommand>();
    commands.Add<CollectionEventRvCommand>();
}

bool IsGuaranteedPrizeSpin(const Player& player, const CollectionEventState& eventState, bool isFree, Time now) {
    const auto spinCount = player.counters().find(spinsCounter);
    if (isFree && IsVideoPeriodOver(eventState, now))
        return false; // this spin begins a new period, which resets the counter
    return spinCount != player.counters().end() && (spinCount->second + isFree) % 10 == 0;
}

int CountCollected(const Player& player, const CollectionEventState& eventState) {
    return int(std::ranges::count_if(eventState.tile_etids(),
                                     [&](int tile) { return OwnsCosmetic(player, CosmeticType_Tile, tile); }));
}

bool IsCollectionRewardDue(const Player& player, const CollectionEventState& eventState) {
    return eventState.tile_etids_size() > 0 && eventState.reward_tile_etid() > 0 &&
           CountCollected(player, eventState) == eventState.tile_etids_size() &&
           !OwnsCosmetic(player, CosmeticType_Tile, eventState.reward_tile_etid());
}

int CountTileParts(const Player& player, int tileEtid) {
    const auto& parts = player.cosmetic_state().parts_inventory();
    const auto tileParts = parts.find(tileEtid);
    return tileParts == parts.end() ? 0 : tileParts->second;
}

} // namespace game
