#include "social/chat/ChatInput.h"

#include "app/util/StringUtils.h"
#include "platform/scene/Description.h"

namespace client {

namespace {
// As the service has it.
constexpr std::size_t linesAtOnce = 5;
constexpr platform::Seconds within{10};
} // namespace

void ChatInput::Describe(platform::Description& d) {
    d.Bind<&ChatInput::InputField, &ChatInput::tooFast, &ChatInput::OnSendClicked>();
}

void ChatInput::OnCreated() {
    InputField->submitted.Add(*this, [this](const std::string&) { OnSendClicked(); });
}

void ChatInput::OnFrame() {
    while (!sent.empty() && platform::MainLoop::Get().RealTime() - sent.front() > within) sent.pop_front();
    if (sent.size() < linesAtOnce) tooFast->SetActive(false);
}

void ChatInput::OnSendClicked() {
    const std::string text = ReplaceSmartQuotes(std::string(Trim(InputField->GetText())));
    if (text.empty()) return;
    tooFast->SetActive(sent.size() >= linesAtOnce);
    if (tooFast->IsActive() || !Send || !Send(text)) return;
    InputField->SetText("");
    sent.push_back(platform::MainLoop::Get().RealTime());
}

} // namespace client
