#pragma once

#include "ui/BaseDialog.h"

namespace client {

class ProfileEditor;

/// Lets the player change the name and the picture.
class EditPlayerProfileDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog and completes when it is closed. The result has no meaning.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnSubmitClicked() { WrapErrors(Submit()); }
    platform::DetachedTask<void> Submit();

    platform::Ref<ProfileEditor> Editor;
};

} // namespace client
