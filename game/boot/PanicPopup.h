#pragma once

#include "app/Panic.h"
#include "platform/core/Task.h"
#include "platform/draw/Text.h"

namespace client {

/// Tells the player why the game cannot continue, and offers buttons such as "Restart".
class PanicPopup : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Show(const PanicReport& report);
    /// Shows an error. In developer builds, adds the technical message and more buttons.
    void ShowAsError(const PanicReport& report);

private:
    enum class PanicAction { None, Restart, GoToStore, DeleteUserBlob };

    void Display(std::string header, std::string body, PanicAction primary, PanicAction secondary);
    void TakeAction(PanicAction action);
    /// Returns the action if the popup offers only one; None if it offers several.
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
