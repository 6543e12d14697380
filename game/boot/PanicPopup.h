#pragma once

#include "app/Panic.h"
#include "platform/core/Task.h"
#include "platform/draw/Text.h"

namespace client {

/// Says why the game cannot go on, and what can be done about it.
class PanicPopup : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Show(const PanicReport& report);
    /// Adds the technical message, and more buttons for developers.
    void ShowAsError(const PanicReport& report);

private:
    enum class PanicAction { None, Restart, GoToStore, DeleteUserBlob };

    void Display(std::string header, std::string body, PanicAction primary, PanicAction secondary);
    void TakeAction(PanicAction action);
    /// The one thing that can be done; none when there are more.
    PanicAction GetOnlyPossibleAction() const;

    void OnActionClicked() { TakeAction(PrimaryAction); }
    void OnSecondaryActionClicked() { TakeAction(SecondaryAction); }
    void OnCloseClicked() { TakeAction(GetOnlyPossibleAction()); }
    platform::Task<void> OnResetButtonClicked();
    void OnUploadLogsClicked();

    platform::Ref<platform::Text> HeaderText, BodyText, ButtonText, SecondaryButtonText;
    platform::Ref<platform::Node> ButtonGO, SecondaryButtonGO, CloseButtonGO, ResetButton, UploadButton;
    PanicAction PrimaryAction = PanicAction::None, SecondaryAction = PanicAction::None;
};

} // namespace client
