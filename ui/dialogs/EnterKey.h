#pragma once

namespace client {

/// The enter key presses the green button of the message or question in front. What costs something, or takes something
/// away, wants a tap.
void AnswerWithEnterKey();

} // namespace client
