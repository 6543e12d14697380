#pragma once

namespace platform {
class Node;
}

namespace client {

/// The enter key presses the green button of the message or question in front. What costs something, or takes something
/// away, wants a tap.
void AnswerWithEnterKey();
/// In the last field of a form it presses the green button of that form.
void SendFormWithEnterKey(const platform::Node& field);

} // namespace client
