#include "ui/dialogs/HowToPlayDialog.h"

#include "app/GameState.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"

namespace client {

platform::Task<bool> HowToPlayDialog::Display(std::string layout) {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = std::move(layout);
    return ShowForAnswer(std::move(parameters));
}

platform::Task<void> HowToPlayDialog::DisplayOnce(std::string layout, std::string flag) {
    if (game::CheckFlag(*GameState::Player, flag)) co_return;
    co_await Enqueue(game::CreateSetFlagCommand(std::move(flag), 1));
    co_await Display(std::move(layout));
}

void HowToPlayDialog::Describe(platform::Description& d) { AnswerDialog::Describe(d); }

} // namespace client
