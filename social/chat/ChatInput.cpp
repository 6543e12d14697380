#include "social/chat/ChatInput.h"

#include "app/GameConstants.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "platform/scene/Description.h"
#include "protocol/Limits.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/SocialManager.h"
#include "ui/Loc.h"

namespace client {

namespace {
constexpr platform::Seconds noticeDuration{3};
/// The service must accept the longest message that players can type. Letters take up to three bytes in UTF-8.
static_assert(GameConstants::MaxChatMessageLen * 3 <= game::Limits::MaxChatTextBytes);

platform::Seconds Now() { return platform::MainLoop::Get().RealTime(); }
} // namespace

void ChatInput::Describe(platform::Description& d) {
    d.Bind<&ChatInput::InputField, &ChatInput::notice, &ChatInput::NoticeText, &ChatInput::OnSendClicked>();
}

void ChatInput::OnCreated() {
    InputField->submitted.Add(*this, [this](const std::string&) { OnSendClicked(); });
}

void ChatInput::OnFrame() {
    const auto& social = ServiceLocator::Social;
    const bool isNoticeShown = Now() < noticeEnd,
               isDelayed = social && social->Chat && social->Chat->HasDelayedMessage();
    if (isDelayed && !isNoticeShown) NoticeText->SetText(Loc::alize("chat_on_its_way"));
    notice->SetActive(isNoticeShown || isDelayed);
}

void ChatInput::OnSendClicked() {
    const std::string text = ReplaceSmartQuotes(std::string(Trim(InputField->GetText())));
    if (text.empty()) return;
    const auto& social = ServiceLocator::Social;
    const bool isTooFast = social && social->Chat && !social->Chat->CanSendMessage();
    if (isTooFast || !Send || !Send(text)) {
        NoticeText->SetText(Loc::alize(isTooFast ? "chat_too_fast" : "chat_not_sent"));
        noticeEnd = Now() + noticeDuration;
        return;
    }
    InputField->SetText("");
    noticeEnd = {};
}

} // namespace client
