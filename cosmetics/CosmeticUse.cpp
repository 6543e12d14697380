#include "cosmetics/CosmeticUse.h"

#include "cosmetics/CosmeticUnlock.h"
#include "state/Requirements.h"

namespace game {

CosmeticPrice GetCosmeticPrice(const CosmeticComponent& cosmetic, const LivePlayer& player, Time now) {
    for (const auto& other : cosmetic.cosmetic_currency_cost_overrides())
        if (CheckRequirements(other.requirements(), player, now)) return {other.cost(), other.etid()};
    return {cosmetic.cosmetic_currency_cost(), cosmetic.cosmetic_currency_etid_override()};
}

PlayerCommand CreateCosmeticUseCommand(CosmeticKind kind, int cosmeticEtid) {
    CosmeticUseCommand payload;
    payload.set_type(kind);
    payload.set_cosmetic_etid(cosmeticEtid);
    return Command(std::move(payload));
}

namespace {

/// Frames and names: what is free is taken along.
bool CanTake(const google::protobuf::RepeatedField<std::int32_t>& owned, int etid, const CommandScope& scope) {
    if (!etid || std::ranges::find(owned, etid) != owned.end()) return true;
    const auto* cosmetic = FindComponent<CosmeticComponent>(scope.player, etid);
    return cosmetic && GetCosmeticPrice(*cosmetic, scope.player, scope.now).Amount <= 0;
}
template <class State> void Use(State& state, int etid) {
    if (etid && std::ranges::find(state.owned(), etid) == state.owned().end()) state.add_owned(etid);
    state.set_using_etid(etid);
}

} // namespace

PlayerCommandResult ExecuteCommand(const CosmeticUseCommand& command, CommandScope& scope) {
    const int etid = command.cosmetic_etid();
    const bool isMissing = etid && !OwnsCosmetic(scope.player, command.type(), etid);
    const CosmeticState& worn = scope.player.record.cosmetic_state();
    const auto state = [&]() -> CosmeticState& { return *scope.player.record.mutable_cosmetic_state(); };
    switch (command.type()) {
    case CosmeticType_Tile:
        if (isMissing) return ErrorResult("cannot use tile cosmetic doesnt own");
        state().set_tile_style_etid(etid);
        break;
    case CosmeticType_Avatar:
        if (isMissing) return ErrorResult("cannot use avatar cosmetic doesnt own");
        state().mutable_avatar_state()->set_avatar_etid(etid);
        break;
    case CosmeticType_Emoji: {
        if (isMissing) return ErrorResult("cannot use emoji cosmetic doesnt own");
        auto& used = *state().mutable_emoji_state()->mutable_using_etids();
        if (etid)
            used.Add(etid);
        else if (!used.empty())
            used.RemoveLast();
        break;
    }
    case CosmeticType_Frame:
        if (!CanTake(worn.frame_state().owned(), etid, scope))
            return ErrorResult("cannot use frame cosmetic doesnt own");
        Use(*state().mutable_frame_state(), etid);
        break;
    case CosmeticType_Name:
        if (!CanTake(worn.name_state().owned(), etid, scope)) return ErrorResult("cannot use name cosmetic doesnt own");
        Use(*state().mutable_name_state(), etid);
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

PlayerCommandResult ExecuteCommand(const CosmeticSettingsCommand& command, CommandScope& scope) {
    if (command.type() != CosmeticSettingsCommandType_TileStyleHidden) return ErrorResult("no such cosmetic setting");
    scope.player.record.mutable_cosmetic_state()->set_placed_tile_styles_hidden(command.bool_value());
    return OkResult();
}

const AssetRef* GetTileStyle(const LivePlayer& player) {
    const CosmeticState& state = player.record.cosmetic_state();
    const auto* cosmetic = state.tile_style_etid() > 0 && !state.placed_tile_styles_hidden()
                               ? FindComponent<CosmeticComponent>(player, state.tile_style_etid())
                               : nullptr;
    return cosmetic && cosmetic->has_tile_icon() ? &cosmetic->tile_icon() : nullptr;
}

void AddCosmeticUseCommands(CommandTable& commands) {
    commands.Add<CosmeticUseCommand>();
    commands.Add<CosmeticSettingsCommand>();
}

} // namespace game
