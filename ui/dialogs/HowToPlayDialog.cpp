#include "ui/dialogs/HowToPlayDialog.h"

#include "app/GameState.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"

namespace client {

namespace {
struct HowToPlayDialogParams : AnswerDialogParams<bool> {
    std::string buttonText;
};
} // namespace

platform::Task<bool> HowToPlayDialog::Display(std::string layout) {
    return Display(Options{.layout = std::move(layout)});
}

platform::Task<bool> HowToPlayDialog::Display(Options options) {
    auto parameters = std::make_shared<HowToPlayDialogParams>();
    parameters->AssetName = std::move(options.layout);
    parameters->IsSystemDialog = options.isSystemDialog;
    parameters->buttonText = std::move(options.buttonText);
    return ShowForAnswer(std::move(parameters));
}

platform::Task<void> HowToPlayDialog::DisplayOnce(std::string layout, std::string flag) {
    if (game::CheckFlag(*GameState::Player, flag)) co_return;
    co_await Enqueue(game::CreateSetFlagCommand(std::move(flag), 1));
    co_await Display(std::move(layout));
}

void HowToPlayDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Optional<&HowToPlayDialog::ButtonText, &HowToPlayDialog::OnOkClicked>();
}

void HowToPlayDialog::Show() {
    const auto& text = ParametersAs<HowToPlayDialogParams>().buttonText;
    if (!text.empty() && ButtonText) ButtonText->SetText(text);
}

} // namespace client
