#pragma once

namespace platform {
class Node;
}

namespace client {

/// Presses the green button of the topmost dialog, if that is an alert, a question or a how-to-play dialog. Does
/// nothing in other dialogs.
void ConfirmDialogWithEnterKey();
/// Handles the enter key in the last field of a form: presses the form's green button.
void SubmitFormWithEnterKey(const platform::Node& field);

} // namespace client
