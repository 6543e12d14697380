#include "cosmetics/CosmeticUnlock.h"

#include "app/util/Lists.h"
#include "state/Commands.h"
#include "state/Flags.h"
#include "state/Resources.h"

namespace game {

bool OwnsCosmetic(const Player& player, CosmeticKind kind, int cosmeticEtid) {
    const CosmeticState& state = player.cosmetic_state();
    switch (kind) {
    case CosmeticType_Tile: return state.owned_tile_styles().contains(cosmeticEtid);
    case CosmeticType_Avatar: return client::Contains(state.avatar_state().owned_avatars(), cosmeticEtid);
    case CosmeticType_Emoji: return client::Contains(state.emoji_state().owned_emojis(), cosmeticEtid);
    case CosmeticType_Frame: return client::Contains(state.frame_state().owned(), cosmeticEtid);
    case CosmeticType_Name: return client::Contains(state.name_state().owned(), cosmeticEtid);
    default: return false;
    }
}

static std::string TileNumberFlag(int tileEtid) { return fmt::format("{}_tile_number", tileEtid); }

void AddOwnedTile(Player& player, int tileEtid) {
    auto& tiles = *player.mutable_cosmetic_state()->mutable_owned_tile_styles();
    if (tiles.insert({tileEtid, true}).second) (*player.mutable_flags())[TileNumberFlag(tileEtid)] = int(tiles.size());
}

int GetTileNumber(const Player& player, int tileEtid) { return GetFlag(player, TileNumberFlag(tileEtid), 0); }

PlayerCommandResult UnlockCosmetic(LivePlayer& player, CosmeticKind kind, int cosmeticEtid, Time now,
                                   const CosmeticCosts& costs) {
    for (const auto& [resource, amount] : costs)
        if (GetResourceValue(player, resource, now) < amount)
            return ErrorResult("player cant afford cosmetic purchase cost");
    const bool isOwned = OwnsCosmetic(player, kind, cosmeticEtid);
    const auto charge = [&](GrantContextType reason) {
        for (const auto& [resource, amount] : costs) GrantResource(player, resource, -amount, now, reason);
    };
    CosmeticState& state = *player.record.mutable_cosmetic_state();
    switch (kind) {
    case CosmeticType_Tile:
        if (isOwned) return ErrorResult("already owns cosmetic");
        charge(GrantContextType::CosmeticTile);
        AddOwnedTile(player.record, cosmeticEtid);
        break;
    case CosmeticType_Avatar:
        if (isOwned) return ErrorResult("Already owns avatar");
        charge(GrantContextType::CosmeticAvatar);
        state.mutable_avatar_state()->add_owned_avatars(cosmeticEtid);
        break;
    case CosmeticType_Emoji:
        if (isOwned) return ErrorResult("Already owns emoji");
        charge(GrantContextType::CosmeticEmoji);
        state.mutable_emoji_state()->add_owned_emojis(cosmeticEtid);
        break;
    case CosmeticType_Frame:
        if (isOwned) return ErrorResult("Already owns frame");
        charge(GrantContextType::CosmeticAvatar);
        state.mutable_frame_state()->add_owned(cosmeticEtid);
        break;
    case CosmeticType_Name:
        if (isOwned) return ErrorResult("Already owns name style");
        charge(GrantContextType::CosmeticAvatar);
        state.mutable_name_state()->add_owned(cosmeticEtid);
        break;
    default: break;
    }
    return OkResult();
}

PlayerCommand CreateCosmeticUnlockCommand(CosmeticKind kind, int cosmeticEtid, const CosmeticCosts& costs) {
    CosmeticUnlockCommand payload;
    payload.set_type(kind);
    payload.set_cosmetic_etid(cosmeticEtid);
    payload.mutable_purchase_costs()->insert(costs.begin(), costs.end());
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const CosmeticUnlockCommand& command, CommandScope& scope) {
    const auto& costs = command.purchase_costs();
    return UnlockCosmetic(scope.player, command.type(), command.cosmetic_etid(), scope.now,
                          {costs.begin(), costs.end()});
}

void AddCosmeticUnlockCommands(CommandTable& commands) { commands.Add<CosmeticUnlockCommand>(); }

} // namespace game
