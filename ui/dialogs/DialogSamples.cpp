#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/dialogs/ConfirmSpendDialog.h"
#include "ui/dialogs/FullScreenKeyboardDialog.h"
#include "ui/dialogs/KeepStreakDialog.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/dialogs/ShareDialog.h"
#include "ui/dialogs/SingleRewardCelebrationDialog.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/Loc.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

StreakOffer SampleStreakOffer(bool allowsVideo) {
    return {.streak = 12,
            .header = Loc::alize("wordly_streak", {{"streak", "12"}}),
            .body = Loc::alize("wordly_streak_keep", {{"streak", "12"}}),
            .coins = 25,
            .allowsVideo = allowsVideo,
            .reason = "sample"};
}

void GiveCoins(game::LivePlayer& player) { (*player.record.mutable_wallet())[game::KnownETs::Coins] = 2000; }
platform::Task<bool> AskToBuy(const char* cosmeticName) {
    const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(cosmeticName);
    return ConfirmSpendDialog::ConfirmCosmeticPurchase({1250}, record->entity_template_id());
}

const Samples dialogSamples(
    "ui",
    {
        {"AlertDialog", &ShowMatchStartFailure},
        {"ConfirmDialog",
         [] {
             return ConfirmDialog::Display(
                 ConfirmDisposition::Warning, Loc::alize("kick_player_header", {{"playerName", "Wilhelmina"}}),
                 Loc::alize("kick_player_body", {{"playerName", "Wilhelmina"}, {"teamName", "The Sunday Solvers"}}));
         }},
        {"ConfirmDialog-leave", [] { return ServiceLocator::UI->BeginPromptQuit(); }},
        {"ConfirmSpendDialog", [] { return AskToBuy("e_cosmetic_avatar_koala"); }, &GiveCoins},
        {"ConfirmSpendDialog-letters", [] { return AskToBuy("e_cosmetic_tile_fall_brown"); }, &GiveCoins},
        {"ConfirmSpendDialog-too-dear",
         [] { return ConfirmSpendDialog::Display("Marmalade", Loc::alize("confirm_spend_body"), 1250, false); }},
        {"FullScreenKeyboardDialog", [] { return FullScreenKeyboardDialog::Display("Marmalade"); }},
        {"KeepStreakDialog", [] { return KeepStreakDialog::Display(SampleStreakOffer(false)); }},
        {"KeepStreakDialog-video", [] { return KeepStreakDialog::Display(SampleStreakOffer(true)); }},
        {"LoadingScreen", [] { return LoadingScreen::Display(); }},
        {"Looks", [] { ServiceLocator::UI->AddHUDElement("UI/Gallery"); }},
        {"ShareDialog", [] { return ShareDialog::Display([](auto, bool) { return "Tea"; }); }},
        {"SingleRewardCelebrationDialog",
         [] { return SingleRewardCelebrationDialog::Display(game::KnownETs::Coins, 12500); }},
    });

} // namespace
} // namespace client
