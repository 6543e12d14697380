#pragma once

namespace platform {
class Node;
}

namespace client {

/// Presses the green button of an open alert, question or how-to-play dialog. All other buttons need a tap, so that the
/// key never spends or deletes something.
void ConfirmDialogWithEnterKey();
/// Handles the enter key in the last field of a form: presses the form's green button.
void SubmitFormWithEnterKey(const platform::Node& field);

} // namespace client
