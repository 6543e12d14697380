#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "cosmetics/CosmeticEmojiEquipt.h"
#include "cosmetics/CosmeticPrompts.h"
#include "platform/core/Dates.h"
#include "state/Flags.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

platform::Task<void> OpenWardrobe(std::string tab) {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    ShowCosmeticInventoryView("sample", tab);
}

/// Gives the player some tile styles, an avatar and a frame, and equips one of each.
void GiveSampleCosmetics(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 100);
    player.record.set_turns_completed(100);
    const auto etid = [&](const char* name) {
        return player.Templates().GetEntityTemplateByNameThisIsExpensive(name)->entity_template_id();
    };
    auto& cosmetics = *player.record.mutable_cosmetic_state();
    for (const char* tile : {"e_cosmetic_tile_ghost", "e_cosmetic_tile_fall_orange", "e_cosmetic_tile_jan_23_02",
                             "e_cosmetic_tile_jan_23_05", "e_cosmetic_tile_cats_eye", "e_cosmetic_tile_green_bats",
                             "e_cosmetic_tile_summer_01", "e_cosmetic_tile_summer_04", "e_cosmetic_tile_mummy",
                             "e_cosmetic_tile_fall_leaves_red", "e_cosmetic_tile_pot_of_gold"})
        (*cosmetics.mutable_owned_tile_styles())[etid(tile)] = true;
    cosmetics.set_tile_style_etid(etid("e_cosmetic_tile_ghost"));
    cosmetics.mutable_avatar_state()->add_owned_avatars(etid("e_cosmetic_avatar_octopus"));
    cosmetics.mutable_avatar_state()->set_avatar_etid(etid("e_cosmetic_avatar_octopus"));
    cosmetics.mutable_frame_state()->add_owned(etid("e_cosmetic_frame_leaves"));
    cosmetics.mutable_frame_state()->set_using_etid(etid("e_cosmetic_frame_leaves"));
}

const Samples cosmeticsSamples("cosmetics",
                               {{"Wardrobe", [] { return OpenWardrobe(""); }, &GiveSampleCosmetics},
                                {"Wardrobe-emojis", [] { return OpenWardrobe("EMOJI"); }, &GiveSampleCosmetics},
                                {"Wardrobe-frames", [] { return OpenWardrobe("PREMIUM"); }, &GiveSampleCosmetics},
                                {"Wardrobe-letters", [] { return OpenWardrobe("TILE"); }, &GiveSampleCosmetics},
                                {"Emojis", [] { return CosmeticEmojiEquiptDialog::Display(); }, &GiveSampleCosmetics},
                                {"LimitedAvatars",
                                 [] {
                                     game::SetTimer(*GameState::Player, "lto_avatars",
                                                    std::int64_t(platform::ToUnixTime(GameTime::Now())));
                                     return LtoAvatarsDialog::Display();
                                 }},
                                {"Reminder", [] { return GemPersonalizationReminderDialog::Display(); }},
                                {"TileStyleIntro", [] { return TileStyleIntroDialog::Display(); }}});

} // namespace
} // namespace client
