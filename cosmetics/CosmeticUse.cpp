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
template <class State> PlayerCommandResult UseOrTake(State& state, int etid, const CommandScope& scope) {
    if (etid && std::ranges::find(state.owned(), etid) == state.owned().end()) {
        const auto* cosmetic = FindComponent<CosmeticComponent>(scope.player, etid);
        if (!cosmetic || GetCosmeticPrice(*cosmetic, scope.player, scope.now).Amount > 0)
            return ErrorResult("cannot use a cosmetic that has to be bought first");
        state.add_owned(etid);
    }
    state.set_using_etid(etid);
    return OkResult();
}

} // namespace

PlayerCommandResult ExecuteCommand(const CosmeticUseCommand& command, CommandScope& scope) {
    const int etid = command.cosmetic_etid();
    const bool isMissing = etid && !OwnsCosmetic(scope.player, command.type(), etid);
    CosmeticState& state = *scope.player.record.mutable_cosmetic_state();
    switch (command.type()) {
    case CosmeticType_Tile:
        if (isMissing) return ErrorResult("cannot use tile cosmetic doesnt own");
        state.set_tile_style_etid(etid);
        break;
    case CosmeticType_Avatar:
        if (isMissing) return ErrorResult("cannot use avatar cosmetic doesnt own");
        state.mutable_avatar_state()->set_avatar_etid(etid);
        break;
    case CosmeticType_Emoji: {
        if (isMissing) return ErrorResult("cannot use emoji cosmetic doesnt own");
        auto& used = *state.mutable_emoji_state()->mutable_using_etids();
        if (etid)
            used.Add(etid);
        else if (!used.empty())
            used.RemoveLast();
        break;
    }
    case CosmeticType_Frame: return UseOrTake(*state.mutable_frame_state(), etid, scope);
    case CosmeticType_Name: return UseOrTake(*state.mutable_name_state(), etid, scope);
    default: break;
    }
    return OkResult();
}

void AddCosmeticUseCommands(CommandTable& commands) { commands.Add<CosmeticUseCommand>(); }

} // namespace game
