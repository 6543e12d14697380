#include "match/waiting/QuibbletChatView.h"

#include "app/util/StringUtils.h"
#include "app/util/TimeFormat.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "social/profile/PlayerProfilePic.h"

namespace client {

namespace {
constexpr float nearEnd = .95f; // of the way
}

void ChatMessageCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&ChatMessageCell::side, &ChatMessageCell::TextLabel, &ChatMessageCell::SentOnLabel>();
}

void ChatMessageCell::OnNewDataReceived() {
    const auto& line = DataAs<ChatLine>();
    side->SetState(line.IsMine ? "mine" : "theirs");
    for (const auto& label : TextLabel) label->SetText(line.Text);
    SentOnLabel->SetText(FormatAgo(line.SentOn));
    SentOnLabel->SetAlign(line.IsMine ? platform::TextAlign::Right : platform::TextAlign::Left);
}

void QuibbletChatView::Describe(platform::Description& d) {
    d.Bind<&QuibbletChatView::Messages, &QuibbletChatView::NameLabel, &QuibbletChatView::measure,
           &QuibbletChatView::TheirProfileImage, &QuibbletChatView::TheirOnlineState, &QuibbletChatView::EmptyState,
           &QuibbletChatView::InputField, &QuibbletChatView::OnBackClicked, &QuibbletChatView::OnSendClicked>();
}

void QuibbletChatView::Open(const Match& with) {
    match = with;
    lastTick = {};
    const PlayerProfile* opponent = FindOpponentProfile(match);
    NameLabel->SetText(GetOpponentName(match));
    WrapErrors(TheirProfileImage->InitAsOther(opponent ? std::optional(*opponent) : std::nullopt));
    node->SetActive(true);
    OnFrame();
    if (std::exchange(isBound, true)) return;
    Messages->CellHeightCallback = [this](const ListCellData& item) {
        measure->SetText(dynamic_cast<const ChatLine&>(item).Text);
        return measure->HeightAt(measure->node->Size().x) + 116; // the bubble's edge, and when it was said
    };
    Messages->Init();
    InputField->submitted.Add(*this, [this](const std::string&) { OnSendClicked(); });
}

void QuibbletChatView::OnFrame() {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (lastTick.count() > 0 && now - lastTick <= platform::Seconds(1)) return;
    lastTick = now;
    TheirOnlineState->SetActive(OnlineMatches() && OnlineMatches()->IsMatchPlayerOnline(match, match.OpponentId()));
}

void QuibbletChatView::OnBackClicked() {
    node->SetActive(false);
    closed();
}

void QuibbletChatView::Populate(ListItems lines) {
    EmptyState->SetActive(lines.empty());
    const int last = int(lines.size()) - 1;
    const bool isNew = last >= Messages->Scroller->NumberOfCells(),
               isMine = last >= 0 && dynamic_cast<const ChatLine&>(*lines.back()).IsMine;
    const float position = Messages->Scroller->ScrollPosition();
    const bool wasAtEnd = position >= nearEnd * Messages->Scroller->ScrollSize();
    Messages->Populate(std::move(lines));
    if (last >= 0 && (wasAtEnd || (isNew && isMine)))
        Messages->JumpToDataIndex(last);
    else
        Messages->Scroller->SetScrollPosition(position);
}

void QuibbletChatView::OnSendClicked() {
    const std::string text = ReplaceSmartQuotes(std::string(Trim(InputField->GetText())));
    if (text.empty()) return;
    InputField->SetText("");
    written(text);
}

} // namespace client
