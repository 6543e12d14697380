#include "devtools/DeveloperTools.h"
#include "economy/piggy_bank/PiggyBankManager.h"
#include "state/ISimulationManager.h"

namespace client {
namespace {

const DeveloperTools piggyBankTools([](DeveloperTools& tools) {
    tools.Button("Fill piggy bank", [] {
        WrapErrors(AskNumber([](int amount) { WrapErrors(Enqueue(game::CreateFillPiggyBankCommand(amount))); }));
    });
    tools.Button("Empty piggy bank", [] { WrapErrors(Enqueue(game::CreateResetPiggyBankCommand())); });
});

} // namespace
} // namespace client
