#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"

namespace client {

/// The text field of a chat. If a message cannot be sent, its text stays in the field.
class ChatInput : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// The owner of the text field sets this function. It sends a message, and returns false if that is not possible
    /// now.
    std::function<bool(const std::string&)> Send;

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnSendClicked();

    platform::Ref<platform::TextField> InputField;
    platform::Ref<platform::Node> notice; // tells the player why a message was not sent or is delayed
    platform::Ref<platform::Text> NoticeText;
    platform::Seconds noticeEnd{0};
};

} // namespace client
