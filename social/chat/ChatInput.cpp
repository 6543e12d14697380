#include "social/chat/ChatInput.h"

#include "app/util/StringUtils.h"
#include "platform/scene/Description.h"
#include "ui/Loc.h"

namespace client {

namespace {
// As the service has it.
constexpr std::size_t linesAtOnce = 5;
constexpr platform::Seconds within{10}, noticeTime{3};

platform::Seconds Now() { return platform::MainLoop::Get().RealTime(); }
} // namespace

void ChatInput::Describe(platform::Description& d) {
    d.Bind<&ChatInput::InputField, &ChatInput::notice, &ChatInput::NoticeText, &ChatInput::OnSendClicked>();
}

void ChatInput::OnCreated() {
    InputField->submitted.Add(*this, [this](const std::string&) { OnSendClicked(); });
}

void ChatInput::OnFrame() {
    while (!sent.empty() && Now() - sent.front() > within) sent.pop_front();
    notice->SetActive(Now() < noticeEnd);
}

void ChatInput::OnSendClicked() {
    const std::string text = ReplaceSmartQuotes(std::string(Trim(InputField->GetText())));
    if (text.empty()) return;
    const bool isTooFast = sent.size() >= linesAtOnce;
    if (isTooFast || !Send || !Send(text)) {
        NoticeText->SetText(Loc::alize(isTooFast ? "chat_too_fast" : "chat_not_sent"));
        noticeEnd = Now() + noticeTime;
        return;
    }
    InputField->SetText("");
    sent.push_back(Now());
    noticeEnd = {};
}

} // namespace client
