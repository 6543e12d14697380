#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/TextField.h"

namespace client {

/// Where the player types what he says in a chat. A line that cannot be sent stays there.
class ChatInput : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Whether it is on its way.
    std::function<bool(const std::string&)> Send;

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnSendClicked();

    platform::Ref<platform::TextField> InputField;
    platform::Ref<platform::Node> notice; // why a line stays, or is not there yet
    platform::Ref<platform::Text> NoticeText;
    platform::Seconds noticeEnd{0};
};

} // namespace client
