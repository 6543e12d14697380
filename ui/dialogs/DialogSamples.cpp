#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/dialogs/ConfirmSpendDialog.h"
#include "ui/dialogs/FullScreenKeyboardDialog.h"
#include "ui/dialogs/KeepStreakDialog.h"
#include "ui/dialogs/ShareDialog.h"
#include "ui/dialogs/SingleRewardCelebrationDialog.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/Loc.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

StreakOffer Streak(bool allowsVideo) {
    return {.streak = 12,
            .header = Loc::alize("wordly_streak", {{"streak", "12"}}),
            .body = Loc::alize("wordly_streak_keep", {{"streak", "12"}}),
            .coins = 25,
            .allowsVideo = allowsVideo,
            .reason = "sample"};
}

const Samples
    samples("ui", {
                      {"AlertDialog",
                       [] {
                           return AlertDialog::Display(Loc::alize(game::General, "create_match_error_generic_header"),
                                                       Loc::alize(game::General, "create_match_error_generic_body"));
                       }},
                      {"ConfirmDialog",
                       [] {
                           return ConfirmDialog::DisplayWarning(
                               Loc::alize(game::General, "kick_player_body",
                                          {{"playerName", "Wilhelmina"}, {"teamName", "The Sunday Solvers"}}));
                       }},
                      {"ConfirmDialog-leave", [] { return ServiceLocator::UI->BeginPromptQuit(); }},
                      {"ConfirmSpendDialog",
                       [] {
                           return ConfirmSpendDialog::Display(Loc::alize("confirm_spend_header"),
                                                              Loc::alize("confirm_spend_body"), 1250, true);
                       }},
                      {"ConfirmSpendDialog-too-dear",
                       [] {
                           return ConfirmSpendDialog::Display(Loc::alize("confirm_spend_header"),
                                                              Loc::alize("confirm_spend_body"), 1250, false);
                       }},
                      {"FullScreenKeyboardDialog", [] { return FullScreenKeyboardDialog::Display("Marmalade"); }},
                      {"KeepStreakDialog", [] { return KeepStreakDialog::Display(Streak(false)); }},
                      {"KeepStreakDialog-video", [] { return KeepStreakDialog::Display(Streak(true)); }},
                      {"LoadingScreen", [] { return LoadingScreen::Display(); }},
                      {"Looks", [] { ServiceLocator::UI->AddHUDElement("UI/Gallery"); }},
                      {"ShareDialog", [] { return ShareDialog::Display([](auto, bool) { return "Tea"; }); }},
                      {"SingleRewardCelebrationDialog",
                       [] { return SingleRewardCelebrationDialog::Display(game::KnownETs::Coins, 12500); }},
                  });

} // namespace
} // namespace client
