#include "economy/pick_prize/PickPrize.h"

#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticsManager.h"
#include "cosmetics/CosmeticUnlock.h"
#include "platform/core/Log.h"
#include "state/Grants.h"
#include "state/LootTables.h"
#include "state/PuzzleDates.h"
#include "state/RandomManager.h"
#include "state/Resources.h"

namespace game {

namespace {

const platform::Log pickPrizeLog("game.PickPrizeCommand");

std::vector<int> WithoutOwnedTiles(const Player& player, std::vector<int> tiles) {
    std::erase_if(tiles, [&](int tile) { return player.cosmetic_state().owned_tile_styles().contains(tile); });
    return tiles;
}

/// Chooses the tile style that can be won in this game. Rotates through those styles in the content's list that the
/// player can still get here. If none is left, chooses a style from past events.
void ChooseTile(PickPrizeState& state, const PickPrizeComponent& content, const LivePlayer& player, Time now) {
    const auto& listed = content.tile_rewards().tile_etids();
    auto tiles = WithoutOwnedTiles(player.record, {listed.begin(), listed.end()});
    std::erase_if(tiles, [&](int tile) { return IsTileToBeCollected(player, tile, now); });
    if (!tiles.empty()) {
        const auto period = std::chrono::seconds(content.tile_rewards().rotate_time());
        const bool hasCycleStarted = state.tile_cycle_timestamp().seconds() > 0;
        const Time nextTileChange = hasCycleStarted ? ToTime(state.tile_cycle_timestamp()) : now;
        if (!hasCycleStarted || state.tile_reward_index() < 0) {
            state.set_tile_reward_index(0);
            *state.mutable_tile_cycle_timestamp() = ToTimestamp(nextTileChange + period);
        } else if (IsOver(nextTileChange, period, now)) {
            state.set_tile_reward_index(state.tile_reward_index() + 1);
            *state.mutable_tile_cycle_timestamp() = ToTimestamp(std::min(nextTileChange, now) + period);
        }
        state.set_tile_reward_index(state.tile_reward_index() % int(tiles.size()));
        state.set_tile_etid(tiles[std::size_t(state.tile_reward_index())]);
        return;
    }
    const auto& cosmetics = client::ServiceLocator::CosmeticsManager;
    const auto pastTiles = WithoutOwnedTiles(player.record, cosmetics ? cosmetics->GetPastTiles() : std::vector<int>());
    // Chooses one of these tile styles at random. The seed is the game's id, so that the style does not change during a
    // game.
    state.set_tile_etid(
        pastTiles.empty() ? 0 : pastTiles[std::size_t(client::Random(int(state.id())).Next(int(pastTiles.size())))]);
}

/// Returns the saved state. Creates it for the first game, and resets it for a new game after the cooldown. Null if the
/// content has no such game.
PickPrizeState* PrepareState(LivePlayer& player, int etid, Time now) {
    if (!PickPrizeContent(player, etid)) return nullptr;
    // GetPickPrizeState must run before operator[], which would create an empty state.
    PickPrizeState state = GetPickPrizeState(player, etid, now);
    return &((*player.record.mutable_pick_prize_states())[etid] = std::move(state));
}

bool CanAffordCoins(LivePlayer& player, int coins, Time now) { return GetCoins(player, now) >= coins; }

bool RollChance(LivePlayer& player, int percent) { return player.Get<RandomManager>().RollInclusive(0, 99) < percent; }

bool RollLoss(LivePlayer& player, const PickPrizeStage& stage) {
    return stage.max_lose_chance() > 0 && RollChance(player, player.Get<RandomManager>().RollInclusive(
                                                                 stage.min_lose_chance(), stage.max_lose_chance()));
}

std::optional<Grant> DrawStagePrize(LivePlayer& player, const PickPrizeStage& stage, int tile, Time now) {
    if (stage.tile_chance() > 0 && tile && RollChance(player, stage.tile_chance()))
        return MakeGrant(CollectionTileGrant, tile, 1);
    const LootTableResult drawn = ProcessLootTable(player, stage.loot(), now);
    if (!drawn.ResourceGrants.empty()) return drawn.ResourceGrants.front();
    return drawn.OtherGrants.empty() ? std::nullopt : std::optional(drawn.OtherGrants.front());
}

} // namespace

const PickPrizeComponent* PickPrizeContent(const LivePlayer& player, int etid) {
    const auto* content = FindComponent<PickPrizeComponent>(player, etid);
    return content && !content->stages().empty() ? content : nullptr;
}

PickPrizeState GetPickPrizeState(const LivePlayer& player, int etid, Time now) {
    const auto* content = PickPrizeContent(player, etid);
    if (!content) return {};
    const auto& states = player.record.pick_prize_states();
    const auto found = states.find(etid);
    PickPrizeState newGame;
    if (found == states.end()) {
        newGame.set_id(1);
        newGame.set_tile_reward_index(-1);
        *newGame.mutable_tile_cycle_timestamp() = ToTimestamp(now);
    } else {
        const PickPrizeState& state = found->second;
        const std::chrono::seconds cooldown(content->cooldown());
        if (!state.cooldown() || !IsOver(ToTime(state.cooldown_timestamp()), cooldown, now)) {
            PickPrizeState current = state;
            // One of the possible prizes is a tile style. If the player has got it elsewhere in the meantime, chooses
            // another one.
            if (OwnsCosmetic(player.record, CosmeticType_Tile, state.tile_etid()))
                ChooseTile(current, *content, player, now);
            return current;
        }
        newGame.set_id(state.id() + 1);
        newGame.set_tile_reward_index(state.tile_reward_index());
        *newGame.mutable_tile_cycle_timestamp() = state.tile_cycle_timestamp();
    }
    ChooseTile(newGame, *content, player, now);
    return newGame;
}

bool IsComplete(const PickPrizeState& state, const PickPrizeComponent& content) {
    return state.stage() >= content.stages_size();
}

bool CanPick(const PickPrizeState& state, const PickPrizeComponent& content) {
    // After a loss in the first stage, the player may pick again for free, since no prizes were won yet.
    return !state.cooldown() && !IsComplete(state, content) && (!state.lost() || state.stage() == 0);
}

int PriceAfter(const google::protobuf::RepeatedPtrField<PickPrizePlayCost>& steps, int previousUses) {
    if (steps.empty()) return 0;
    const auto step =
        std::ranges::find_if(steps, [previousUses](const auto& each) { return each.value() >= previousUses; });
    return (step == steps.end() ? *steps.rbegin() : *step).coin_cost();
}

PlayerCommand CreatePickPrizeCommand(int etid, int stage) {
    PickPrizeCommand payload;
    payload.set_etid(etid);
    payload.set_stage(stage);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const PickPrizeCommand& command, CommandScope& scope) {
    auto* state = PrepareState(scope.player, command.etid(), scope.now);
    if (!state) return ErrorResult("No such game");
    const PickPrizeComponent& content = *PickPrizeContent(scope.player, command.etid());
    if (!CanPick(*state, content) || command.stage() != state->stage()) return OkResult();
    const PickPrizeStage& stage = content.stages(state->stage());
    PickPrizeCommandResult result;
    state->set_lost(RollLoss(scope.player, stage));
    if (!state->lost()) {
        const auto prize = DrawStagePrize(scope.player, stage, state->tile_etid(), scope.now);
        if (!prize) {
            pickPrizeLog.Error("Stage {} has no prize for this player", command.stage());
            return OkResult();
        }
        *state->add_rewards() = *prize;
        state->set_stage(state->stage() + 1);
        *result.mutable_reward() = *prize;
    }
    return OkResult(std::move(result));
}

static void SpendCoins(CommandScope& scope, int coins, const char* source) {
    GrantResource(scope.player, KnownETs::Coins, -coins, scope.now,
                  scope.CreateContext(GrantContextType::PickPrize,
                                      {{client::StatsProp::additional_source, std::string(source)}}));
}

PlayerCommand CreatePickPrizeRetryCommand(int etid, int coinCost) {
    PickPrizeRetryCommand payload;
    payload.set_etid(etid);
    payload.set_coin_cost(coinCost);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const PickPrizeRetryCommand& command, CommandScope& scope) {
    auto* state = PrepareState(scope.player, command.etid(), scope.now);
    // Does nothing if there is no lost game to continue, since the player must not pay for nothing.
    if (!state || !state->lost() || state->cooldown()) return OkResult();
    if (!CanAffordCoins(scope.player, command.coin_cost(), scope.now))
        return ErrorResult("Player does not have enough coins");
    SpendCoins(scope, command.coin_cost(), "retry");
    state->set_lost(false);
    state->set_retry_count(state->retry_count() + 1);
    return OkResult();
}

PlayerCommand CreatePickPrizeExitCommand(int etid) {
    PickPrizeExitCommand payload;
    payload.set_etid(etid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const PickPrizeExitCommand& command, CommandScope& scope) {
    auto* state = PrepareState(scope.player, command.etid(), scope.now);
    if (!state || state->cooldown()) return OkResult(); // the player has already left the game
    const PickPrizeComponent& content = *PickPrizeContent(scope.player, command.etid());
    if (!state->lost()) {
        ProcessGrants(scope.player, state->rewards(), scope.now, scope.CreateContext(GrantContextType::PickPrize));
        if (std::ranges::any_of(state->rewards(),
                                [](const Grant& won) { return won.grant_type() == CollectionTileGrant; }))
            ChooseTile(*state, content, scope.player, scope.now);
    }
    state->set_cooldown(true);
    *state->mutable_cooldown_timestamp() = ToTimestamp(scope.now + std::chrono::seconds(content.cooldown()));
    state->set_completed_count(state->completed_count() + 1);
    return OkResult();
}

PlayerCommand CreatePickPrizePlayAgainCommand(int etid, int coinCost) {
    PickPrizePlayAgainCommand payload;
    payload.set_etid(etid);
    payload.set_coin_cost(coinCost);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const PickPrizePlayAgainCommand& command, CommandScope& scope) {
    auto* state = PrepareState(scope.player, command.etid(), scope.now);
    // Does nothing if the cooldown has already ended, since there is nothing to pay for.
    if (!state || !state->cooldown()) return OkResult();
    if (!CanAffordCoins(scope.player, command.coin_cost(), scope.now))
        return ErrorResult("Player does not have enough coins");
    if (command.coin_cost() > 0) SpendCoins(scope, command.coin_cost(), "play_again");
    state->set_stage(0);
    state->clear_rewards();
    state->set_retry_count(0);
    state->set_lost(false);
    state->set_cooldown(false);
    return OkResult();
}

void AddPickPrizeCommands(CommandTable& commands) {
    commands.Add<PickPrizeCommand>();
    commands.Add<PickPrizeRetryCommand>();
    commands.Add<PickPrizeExitCommand>();
    commands.Add<PickPrizePlayAgainCommand>();
}

} // namespace game
