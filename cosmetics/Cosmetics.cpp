#include "cosmetics/Cosmetics.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticEmojiEquipt.h"
#include "cosmetics/CosmeticEmojis.h"
#include "cosmetics/CosmeticGrants.h"
#include "cosmetics/CosmeticItem.h"
#include "cosmetics/CosmeticPrompts.h"
#include "cosmetics/CosmeticsInventoryView.h"
#include "cosmetics/CosmeticsManager.h"
#include "cosmetics/CosmeticUnlock.h"
#include "cosmetics/CosmeticUnlockedDialog.h"
#include "cosmetics/CosmeticUse.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

static platform::Task<bool> PromptTileStyleIntro(HomeArrival) {
    if (!game::FTUEExperiments::EarlyTileStyleUnlock() || ServiceLocator::CosmeticsManager->IsFeatureUnlocked() ||
        game::CountStartedMatches(GameState::Player->record) <= game::Newcomer::MatchesWithoutOtherFeatures)
        co_return false;
    co_return co_await TileStyleIntroDialog::Display();
}

void RegisterCosmetics(Features& features) {
    game::AddCosmeticUnlockCommands(*features.commands);
    game::AddCosmeticUseCommands(*features.commands);
    game::RegisterCosmeticGrants();
    game::AddCosmeticEmojiCommands(*features.commands);
    game::AddTileEventCommands(*features.commands);
    features.Manager(ServiceLocator::CosmeticsManager);
    features.Widget<CosmeticEmojiEquiptWidget>();
    features.Widget<CosmeticEmojiWidget>();
    features.Widget<CosmeticItem>();
    features.Layout<CosmeticEmojiEquiptDialog>("UI/Dialogs/CosmeticEmojiEquiptDialog");
    features.Layout<CosmeticUnlockedDialog>("UI/Cosmetics/CosmeticUnlockedDialog");
    features.Layout<GemPersonalizationReminderDialog>("UI/Dialogs/GemPersonalizationReminderDialog");
    features.Layout<LtoAvatarsDialog>("UI/Dialogs/LtoAvatarsDialog");
    features.Layout<TileStyleIntroDialog>("UI/Dialogs/TileStyleIntroDialog");
    for (const char* kind : {"new", "ending"})
        LocalNotifManager::Get().Add({"collection", kind, [kind](const ScheduleReminder& schedule) {
                                          if (ServiceLocator::CosmeticsManager)
                                              ServiceLocator::CosmeticsManager->ScheduleLocalNotifs(schedule, kind);
                                      }});

    HomeEntries& home = HomeEntries::Get();
    home.AddScreen<CosmeticsInventoryView>(CosmeticsInventoryView::ScreenId, "UI/Cosmetics/CosmeticsInventoryView");
    home.AddDestination(game::KnownETs::FeatureCosmeticAvatars,
                        [](const std::string& source) { ShowCosmeticInventoryView(source); });
    home.AddDestination(game::KnownETs::FeatureCosmeticEmojis,
                        [](const std::string& source) { ShowCosmeticInventoryView(source, "EMOJI"); });
    home.AddPrompt(HomePrompt::TileStyleIntro, &PromptTileStyleIntro);
    home.AddPrompt(HomePrompt::LimitedAvatars,
                   [](HomeArrival) { return ServiceLocator::CosmeticsManager->CheckForLtoAvatars(); });
    PlannedPrompts::Get().Add(game::KnownETs::FeatureGemCustomReminder,
                              {.isAvailable = [](const std::string&) { return IsPersonalizationReminderDue(); },
                               .show = &GemPersonalizationReminderDialog::Display,
                               .isRateLimited = false,
                               .after = AfterPrompt::Nothing});
    const auto areShown = [] { return !GameState::Player->record.cosmetic_state().placed_tile_styles_hidden(); };
    home.AddButton(
        SettingsRow::TileStyles,
        {.icon = "Art/Icons/Tile",
         .textKey = "settings_tile_styles",
         .open = [areShown] { WrapErrors(Enqueue(game::CreateHideTileStylesCommand(areShown()))); },
         .isVisible =
             [] { return GameState::Player && GameState::Player->record.cosmetic_state().tile_style_etid() > 0; },
         .isOn = areShown});
}

} // namespace client
