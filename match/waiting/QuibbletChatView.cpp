#include "match/waiting/QuibbletChatView.h"

#include "app/util/StringUtils.h"
#include "app/util/TimeFormat.h"

namespace client {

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
           &QuibbletChatView::EmptyState, &QuibbletChatView::InputField, &QuibbletChatView::OnBackClicked,
           &QuibbletChatView::OnSendClicked>();
}

void QuibbletChatView::Open(const std::string& opponent) {
    NameLabel->SetText(opponent);
    node->SetActive(true);
    if (std::exchange(isBound, true)) return;
    Messages->CellHeightCallback = [this](const ListCellData& item) {
        measure->SetText(dynamic_cast<const ChatLine&>(item).Text);
        return measure->HeightAt(measure->node->Size().x) + 116; // the bubble's edge, and when it was said
    };
    Messages->Init();
    InputField->submitted.Add(*this, [this](const std::string&) { OnSendClicked(); });
}

void QuibbletChatView::OnBackClicked() {
    node->SetActive(false);
    closed();
}

void QuibbletChatView::Populate(ListItems lines) {
    EmptyState->SetActive(lines.empty());
    const int last = int(lines.size()) - 1;
    Messages->Populate(std::move(lines));
    if (last >= 0) Messages->JumpToDataIndex(last);
}

void QuibbletChatView::OnSendClicked() {
    const std::string text = ReplaceSmartQuotes(std::string(Trim(InputField->GetText())));
    if (text.empty()) return;
    InputField->SetText("");
    written(text);
}

} // namespace client
