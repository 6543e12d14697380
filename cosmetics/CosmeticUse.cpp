#include "cosmetics/CosmeticUse.h"

#include "cosmetics/CosmeticUnlock.h"
#include "state/Requirements.h"
#include "state/Tuning.h"

namespace game {

CosmeticPrice GetCosmeticPrice(const CosmeticComponent& cosmetic, const LivePlayer& player, Time now) {
    for (const auto& other : cosmetic.cosmetic_currency_cost_overrides())
        if (CheckRequirements(other.requirements(), player, now)) return {other.cost(), other.etid()};
    return {cosmetic.cosmetic_currency_cost(), cosmetic.cosmetic_currency_etid_override()};
}

bool CanUseCosmetic(const LivePlayer& player, CosmeticKind kind, int etid, Time now) {
    if (!etid || OwnsCosmetic(player, kind, etid)) return true;
    if (kind != CosmeticType_Frame && kind != CosmeticType_Name) return false;
    const auto* cosmetic = FindComponent<CosmeticComponent>(player, etid);
    return cosmetic && GetCosmeticPrice(*cosmetic, player, now).Amount <= 0;
}

PlayerCommand CreateCosmeticUseCommand(CosmeticKind kind, int cosmeticEtid) {
    CosmeticUseCommand payload;
    payload.set_type(kind);
    payload.set_cosmetic_etid(cosmeticEtid);
    return Command(std::move(payload));
}

namespace {

template <class State> void OwnAndEquip(State& state, int etid) {
    if (etid && std::ranges::find(state.owned(), etid) == state.owned().end()) state.add_owned(etid);
    state.set_using_etid(etid);
}

} // namespace

PlayerCommandResult ExecuteCommand(const CosmeticUseCommand& command, CommandScope& scope) {
    const int etid = command.cosmetic_etid();
    const bool isNotOwned = etid && !OwnsCosmetic(scope.player, command.type(), etid);
    const auto state = [&]() -> CosmeticState& { return *scope.player.record.mutable_cosmetic_state(); };
    switch (command.type()) {
    case CosmeticType_Tile:
        if (isNotOwned) return ErrorResult("cannot use tile cosmetic doesnt own");
        state().set_tile_style_etid(etid);
        break;
    case CosmeticType_Avatar:
        if (isNotOwned) return ErrorResult("cannot use avatar cosmetic doesnt own");
        state().mutable_avatar_state()->set_avatar_etid(etid);
        break;
    case CosmeticType_Emoji: {
        if (isNotOwned) return ErrorResult("cannot use emoji cosmetic doesnt own");
        auto& equipped = *state().mutable_emoji_state()->mutable_using_etids();
        if (etid)
            equipped.Add(etid);
        else if (!equipped.empty())
            equipped.RemoveLast();
        break;
    }
    case CosmeticType_Frame:
        if (!CanUseCosmetic(scope.player, command.type(), etid, scope.now))
            return ErrorResult("cannot use frame cosmetic doesnt own");
        OwnAndEquip(*state().mutable_frame_state(), etid);
        break;
    case CosmeticType_Name:
        if (!CanUseCosmetic(scope.player, command.type(), etid, scope.now))
            return ErrorResult("cannot use name cosmetic doesnt own");
        OwnAndEquip(*state().mutable_name_state(), etid);
        break;
    default: break;
    }
    return OkResult();
}

PlayerCommand CreateHideTileStylesCommand(bool areHidden) {
    CosmeticSettingsCommand payload;
    payload.set_type(CosmeticSettingsCommandType_TileStyleHidden);
    payload.set_bool_value(areHidden);
    return Command(std::move(payload));
}

PlayerCommand CreateBotTileStyleCommand(std::int64_t botId, int tileEtid) {
    CosmeticSettingsCommand payload;
    payload.set_type(CosmeticSettingsCommandType_BotTileStyle);
    payload.set_int_value(tileEtid);
    payload.set_long_value(botId);
    return Command(std::move(payload));
}

bool HaveBotTileStylesExpired(const LivePlayer& player, Time now) {
    const CosmeticState& state = player.record.cosmetic_state();
    const std::chrono::seconds lifetime(Tuning(player).cosmetics_bot_tiles_refresh_seconds());
    return !state.has_last_rolled_bot_tiles() || ToTime(state.last_rolled_bot_tiles()) + lifetime < now;
}

PlayerCommandResult ExecuteCommand(const CosmeticSettingsCommand& command, CommandScope& scope) {
    CosmeticState& state = *scope.player.record.mutable_cosmetic_state();
    if (command.type() == CosmeticSettingsCommandType_TileStyleHidden)
        state.set_placed_tile_styles_hidden(command.bool_value());
    if (command.type() == CosmeticSettingsCommandType_BotTileStyle) {
        if (HaveBotTileStylesExpired(scope.player, scope.now)) { // the tile styles of all bots expire at the same time
            state.clear_bot_tile_styles();
            *state.mutable_last_rolled_bot_tiles() = ToTimestamp(scope.now);
        }
        (*state.mutable_bot_tile_styles())[command.long_value()] = command.int_value();
    }
    return OkResult();
}

void AddCosmeticUseCommands(CommandTable& commands) {
    commands.Add<CosmeticUseCommand>();
    commands.Add<CosmeticSettingsCommand>();
}

} // namespace game
