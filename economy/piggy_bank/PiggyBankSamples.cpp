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
platform::Task<bool> OpenPiggyBank() { return PiggyBankDialog::Display("sample"); }

const Samples piggyBankSamples("economy/piggy_bank",
                               {
                                   {"PiggyBankDialog", &OpenPiggyBank, WithCoins(42)},
                                   {"PiggyBankDialog-buyable", &OpenPiggyBank, WithCoins(120)},
                                   {"PiggyBankDialog-full", &OpenPiggyBank, WithCoins(163)},
                                   {"PiggyBankTutorialDialog",
                                    [] { return HowToPlayDialog::Display("UI/Dialogs/PiggyBankTutorialDialog"); }},
                               });

} // namespace
} // namespace client
