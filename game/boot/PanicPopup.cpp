#include "game/boot/PanicPopup.h"

#include "app/GameConstants.h"
#include "app/logging/LogSpooler.h"
#include "app/logging/Trace.h"
#include "game/boot/LocalIdentity.h"
#include "game/MainGame.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"

namespace client {

void PanicPopup::Describe(platform::Description& d) {
    d.Bind<&PanicPopup::HeaderText, &PanicPopup::BodyText, &PanicPopup::ButtonText, &PanicPopup::ButtonGO,
           &PanicPopup::SecondaryButtonText, &PanicPopup::SecondaryButtonGO, &PanicPopup::OnActionClicked,
           &PanicPopup::OnSecondaryActionClicked>();
    d.Optional<&PanicPopup::CloseButtonGO, &PanicPopup::ResetButton, &PanicPopup::UploadButton,
               &PanicPopup::OnCloseClicked, &PanicPopup::OnResetButtonClicked, &PanicPopup::OnUploadLogsClicked>();
}

// --- Contents

void PanicPopup::Show(const PanicReport& report) {
    const auto orDefault = [](const std::string& text, std::string_view key) {
        return text.empty() ? Loc::alize(game::System, key) : text;
    };
    const bool mayDelete = report.solution == PanicSolution::Restart && !GameConstants::IsReleaseBuild;
    Display(orDefault(report.header, "panic_header"), orDefault(report.body, "panic_body"),
            report.solution == PanicSolution::Update ? PanicAction::GoToStore : PanicAction::Restart,
            mayDelete ? PanicAction::DeleteUserBlob : PanicAction::None);
    for (const auto& button : {ResetButton, UploadButton})
        if (button) button->SetActive(false);
}

void PanicPopup::ShowAsError(const PanicReport& report) {
    Show(report);
    if (GameConstants::IsReleaseBuild) return;
    BodyText->SetText(fmt::format("{}\n\n{}", BodyText->GetText(), report.message));
    for (const auto& button : {ResetButton, UploadButton})
        if (button) button->SetActive(true);
}

void PanicPopup::Display(std::string header, std::string body, PanicAction primary, PanicAction secondary) {
    node->SetActive(true);
    node->SetAsLastSibling();
    HeaderText->SetText(std::move(header));
    BodyText->SetText(std::move(body));
    PrimaryAction = primary;
    SecondaryAction = secondary;

    constexpr std::string_view captions[] = {"", "panic_restart", "panic_go_to_store", "delete_user_blob"};
    const auto fill = [&](platform::Node& button, platform::Text& text, PanicAction action) {
        button.SetActive(action != PanicAction::None);
        if (button.IsActive()) text.SetText(Loc::alize(game::System, captions[int(action)]));
    };
    fill(*ButtonGO, *ButtonText, PrimaryAction);
    fill(*SecondaryButtonGO, *SecondaryButtonText, SecondaryAction);
    if (CloseButtonGO) CloseButtonGO->SetActive(GetOnlyPossibleAction() != PanicAction::None);
}

// --- Actions

PanicPopup::PanicAction PanicPopup::GetOnlyPossibleAction() const {
    if (PrimaryAction != PanicAction::None && SecondaryAction != PanicAction::None) return PanicAction::None;
    return PrimaryAction != PanicAction::None ? PrimaryAction : SecondaryAction;
}

void PanicPopup::TakeAction(PanicAction action) {
    switch (action) {
    case PanicAction::None: break;
    case PanicAction::Restart: MainGame::Instance->Restart(); break;
    case PanicAction::GoToStore: MainGame::Instance->GoToStore(); break;
    case PanicAction::DeleteUserBlob:
        ForgetLocalIdentity();
        platform::Engine::Get().Quit();
        break;
    }
}

platform::Task<void> PanicPopup::OnResetButtonClicked() {
    const bool confirmed = co_await ConfirmDialog::Display(
        ConfirmDisposition::Warning, Loc::alize(game::Embedded, "are_you_sure"),
        "This will delete ALL your saved data and start over", {}, {}, true); // show the dialog above this popup
    if (!confirmed) co_return;
    ForgetLocalIdentity();
    MainGame::Instance->Restart();
}

void PanicPopup::OnUploadLogsClicked() {
    const auto lines = LogSpooler::GrabLogs();
    logger.Error("Got {} logs", lines.size());
    Trace::ManualWrite({lines.begin(), lines.end()});
}

} // namespace client
