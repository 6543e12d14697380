#include "economy/piggy_bank/PiggyBankDialog.h"
#include "state/Flags.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Sample.h"

namespace client {
namespace {

auto WithCoins(int amount) {
    return [amount](game::LivePlayer& player) {
        game::IncTurnsCompletedForFeatures(player, 200);
        player.record.mutable_piggy_bank_state()->set_amount(amount);
    };
}
platform::Task<bool> Open() { return PiggyBankDialog::Display("sample"); }

const Samples samples("economy/piggy_bank",
                      {
                          {"PiggyBankDialog", &Open, WithCoins(42)},
                          {"PiggyBankDialog-buyable", &Open, WithCoins(120)},
                          {"PiggyBankDialog-full", &Open, WithCoins(163)},
                          {"PiggyBankTutorialDialog",
                           [] { return HowToPlayDialog::Display("UI/Dialogs/PiggyBankTutorialDialog"); }},
                      });

} // namespace
} // namespace client
