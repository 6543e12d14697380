#pragma once

namespace platform {
class Node;
}

namespace client {

/// Called for the enter key: presses the green button of the topmost message or question. Buttons that spend or delete
/// something need a tap.
void ConfirmDialogWithEnterKey();
/// Called for the enter key in the last field of a form: presses the form's green button.
void SubmitFormWithEnterKey(const platform::Node& field);

} // namespace client
