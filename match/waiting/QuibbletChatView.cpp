#include "match/waiting/QuibbletChatView.h"

#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "social/chat/ChatInput.h"
#include "social/profile/PlayerProfilePic.h"

namespace client {

void QuibbletChatView::Describe(platform::Description& d) {
    d.Bind<&QuibbletChatView::Messages, &QuibbletChatView::NameLabel, &QuibbletChatView::TheirProfileImage,
           &QuibbletChatView::TheirOnlineState, &QuibbletChatView::YourTurnButton, &QuibbletChatView::EmptyState,
           &QuibbletChatView::Input, &QuibbletChatView::OnBackClicked>();
}

void QuibbletChatView::OnCreated() {
    Input->Send = [this](const std::string& text) { return Send && Send(text); };
}

void QuibbletChatView::Open(const Match& newMatch) {
    const bool isSame = match.UniqueId == newMatch.UniqueId;
    match = newMatch;
    lastTick = {};
    const PlayerProfile* opponent = FindOpponentProfile(match);
    WrapErrors(TheirProfileImage->InitAsOther(opponent ? std::optional(*opponent) : std::nullopt));
    node->SetActive(true);
    if (!isSame) Messages->Clear();
    OnFrame();
}

void QuibbletChatView::OnFrame() {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (lastTick.count() > 0 && now - lastTick <= platform::Seconds(1)) return;
    lastTick = now;
    NameLabel->SetText(GetOpponentName(match));
    TheirOnlineState->SetActive(OnlineMatches() && OnlineMatches()->IsMatchPlayerOnline(match, match.OpponentId()));
    const Match* current = OnlineMatches() ? OnlineMatches()->Service().Find(match.UniqueId) : nullptr;
    YourTurnButton->SetActive(current && current->IsInProgress() && current->IsMyTurn());
}

void QuibbletChatView::OnBackClicked() {
    node->SetActive(false);
    closed();
}

void QuibbletChatView::Render(std::vector<std::shared_ptr<ChatItem>> lines) {
    EmptyState->SetActive(lines.empty());
    Messages->Render(std::move(lines));
}

} // namespace client
