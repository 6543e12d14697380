#include "content/KnownETs.h"
#include "economy/wheel/PrizeWheelDialog.h"
#include "state/LivePlayer.h"
#include "ui/Sample.h"

namespace client {
namespace {

using namespace game::KnownETs;

void AddOwnedSpins(game::LivePlayer& player) {
    (*player.record.mutable_prize_wheel_owned_spins_by_etid())[PrizeWheelNonHighCpm] = 10;
}

const Samples prizeWheelSamples(
    "economy/wheel",
    {
        {"PrizeWheelDialog", [] { return PrizeWheelDialog::Display(PrizeWheelNonHighCpm, VideoWheel{}); }},
        {"PrizeWheelDialog-day", [] { return PrizeWheelDialog::Display(PrizeWheelFree, DailyWheel{}); }},
        {"PrizeWheelDialog-money",
         [] { return PrizeWheelDialog::Display(PrizeWheelIapNonPayer, OwnedWheel{IapPrizeWheelNonPayer}); }},
        {"PrizeWheelDialog-owned", [] { return PrizeWheelDialog::DisplayOwned(); }, &AddOwnedSpins},
        {"PrizeWheelDialog-waiting", [] { return PrizeWheelDialog::Display(PrizeWheelNonHighCpm, InfiniteWheel{}); },
         [](game::LivePlayer& player) {
             auto& flags = *player.record.mutable_flags();
             flags[fmt::format("wheel_{}_prize_type", PrizeWheelNonHighCpm)] = game::ResourceGrant;
             flags[fmt::format("wheel_{}_prize_subject", PrizeWheelNonHighCpm)] = Coins;
             flags[fmt::format("wheel_{}_prize_amount", PrizeWheelNonHighCpm)] = 5;
         }},
        {"PrizeWheelDialog-winter",
         [] { return PrizeWheelDialog::DisplayAs("UI/Dialogs/PrizeWheelDialogWinter", PrizeWheelFree, DailyWheel{}); }},
        {"PrizeWheelDialog-halloween",
         [] {
             return PrizeWheelDialog::DisplayAs("UI/Dialogs/PrizeWheelDialogHalloween", PrizeWheelFree, DailyWheel{});
         }},
    });

} // namespace
} // namespace client
