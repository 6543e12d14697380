#pragma once

namespace platform {
class Node;
}

namespace client {

/// Does not press buttons that spend or delete something; those need a tap.
void ConfirmDialogWithEnterKey();
/// Handles the enter key in the last field of a form: presses the form's green button.
void SubmitFormWithEnterKey(const platform::Node& field);

} // namespace client
