#include "cosmetics/CosmeticEmojis.h"

#include "analytics/Stats.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticUnlock.h"

namespace game {

using client::Stats;
using client::StatsAction;
using client::StatsProp;

PlayerCommand CreateInitCosmeticEmojisCommand(const std::vector<int>& emojis) {
    InitCosmeticEmojisCommand payload;
    payload.mutable_emojis()->Add(emojis.begin(), emojis.end());
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const InitCosmeticEmojisCommand& command, CommandScope& scope) {
    CosmeticEmojiState& state = *scope.player.record.mutable_cosmetic_state()->mutable_emoji_state();
    state.mutable_owned_emojis()->MergeFrom(command.emojis());
    state.mutable_using_etids()->MergeFrom(command.emojis());
    return OkResult();
}

PlayerCommand CreateRemoveCosmeticEmojiCommand(int emojiEtid) {
    RemoveCosmeticEmojiCommand payload;
    payload.set_etid(emojiEtid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const RemoveCosmeticEmojiCommand& command, CommandScope& scope) {
    if (!scope.player.record.cosmetic_state().has_emoji_state()) return OkResult();
    auto& equipped = *scope.player.record.mutable_cosmetic_state()->mutable_emoji_state()->mutable_using_etids();
    if (const auto found = std::ranges::find(equipped, command.etid()); found != equipped.end()) equipped.erase(found);
    return OkResult();
}

PlayerCommand CreateTileStyleIntroViewedCommand() { return Command(TileStyleIntroViewedCommand()); }

PlayerCommandResult ExecuteCommand(const TileStyleIntroViewedCommand&, CommandScope& scope) {
    Player& player = scope.player.record;
    Stats::Count(StatsAction::feature_unlocked,
                 {{StatsProp::entity_template_name,
                   scope.player.Templates().GetEntityTemplateName(KnownETs::FeatureCosmetics)}});
    auto& features = *player.mutable_ftue_unlocking_features_state();
    (*features.mutable_logged_unlocks_by_feature_etid())[KnownETs::FeatureCosmetics] = true;
    (*features.mutable_new_dialog_seen_count_by_feature_etid())[KnownETs::FeatureCosmetics] = 1;
    for (const int tile : {KnownETs::TileStyleIntroFirstOption, KnownETs::TileStyleIntroSecondOption})
        AddOwnedTile(player, tile);
    return OkResult();
}

void AddCosmeticEmojiCommands(CommandTable& commands) {
    commands.Add<InitCosmeticEmojisCommand>();
    commands.Add<RemoveCosmeticEmojiCommand>();
    commands.Add<TileStyleIntroViewedCommand>(SavePolicy::Deferred);
}

} // namespace game
