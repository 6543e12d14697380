#include "social/chat/ChatListView.h"

#include "app/ServiceLocator.h"
#include "app/util/TimeFormat.h"
#include "platform/scene/Description.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerProfilePic.h"

namespace client {

namespace {

/// Height of a message without its text: the padding of the bubble, and the line below the bubble that shows when the
/// message was sent.
constexpr float messagePadding = 116;
constexpr float nameHeight = 56;     // height of the sender's name above the bubble
constexpr float endThreshold = .95f; // fraction of the scroll range from which the list counts as scrolled to its end
constexpr platform::Seconds scrollDuration{.2};
constexpr int maxMeasuredPerFrame = 6; // measuring a long message takes half a millisecond
constexpr int lettersPerLine = 32, lineHeight = 58;

} // namespace

// --- A message

void ChatMessageCell::Describe(platform::Description& d) {
    using Cell = ChatMessageCell;
    ListCell::Describe(d);
    d.Bind<&Cell::side, &Cell::TextLabel, &Cell::SentOnLabel, &Cell::MyNameLabel, &Cell::MyPicture,
           &Cell::ScreenNameLabel, &Cell::ProfilePicture, &Cell::OnlineBadge, &Cell::NewsBadge>();
}

void ChatMessageCell::OnNewDataReceived() {
    const auto& line = DataAs<ChatLine>();
    side->SetState(line.IsMine ? "mine" : line.SentBy ? "theirs" : "nobodys");
    for (const auto& label : TextLabel) label->SetText(line.Text);
    for (const auto& badge : NewsBadge) badge->SetActive(line.IsNews);
    if (line.IsMine && ServiceLocator::Social) {
        MyNameLabel->SetText(GetDisplayName(ServiceLocator::Social->Me()));
        WrapErrors(MyPicture->InitAsMe());
    } else if (line.SentBy) {
        ScreenNameLabel->SetText(GetDisplayName(*line.SentBy));
        WrapErrors(ProfilePicture->InitAsOther(line.SentBy));
    }
    ShowTime();
}

void ChatMessageCell::ShowTime() {
    const auto& line = DataAs<ChatLine>();
    lastTimeUpdate = platform::MainLoop::Get().RealTime();
    for (const auto& label : SentOnLabel) label->SetText(FormatAgo(line.SentOn));
    OnlineBadge->SetActive(line.IsOnline && line.IsOnline());
}

void ChatMessageCell::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - lastTimeUpdate > platform::Seconds(1)) ShowTime();
}

// --- The list

void ChatListView::Describe(platform::Description& d) {
    d.Bind<&ChatListView::Scroller, &ChatListView::ListItemPrefabs, &ChatListView::measuringLabel>();
}

void ChatListView::InitializeList() {
    if (std::exchange(isPrepared, true)) return;
    for (int number = 0; const auto& cell : ListItemPrefabs) {
        cell->cellIdentifier = std::to_string(number++);
        cell->node->SetActive(false);
    }
    Scroller->SetDataSource(static_cast<platform::ListDataSource*>(this), *this);
}

const ChatCell* ChatListView::GetCellPrefab(const ChatItem& item) const {
    for (const auto& cell : ListItemPrefabs)
        if (cell->CanShow(item)) return cell.Get();
    throw std::logic_error("no chat cell can show this item");
}

platform::ListCell* ChatListView::GetCellView(platform::RecyclingList& list, int index, int) {
    const std::shared_ptr<ChatItem> item = shownItems[size_t(index)];
    auto& cell = static_cast<ChatCell&>(list.GetCellView(*GetCellPrefab(*item)));
    cell.SetItem(item);
    return &cell;
}

bool ChatListView::MeasureText(ChatItem& item) const {
    auto* line = dynamic_cast<ChatLine*>(&item);
    if (!line || line->height > 0) return false;
    measuringLabel->SetText(line->Text);
    line->height = measuringLabel->HeightAt(measuringLabel->node->Size().x);
    return true;
}

float ChatListView::HeightOf(const ChatItem& item) const {
    const auto* line = dynamic_cast<const ChatLine*>(&item);
    if (!line) return GetCellPrefab(item)->node->Size().y;
    const float textHeight =
        line->height > 0 ? line->height : float(line->Text.size() / lettersPerLine + 1) * lineHeight;
    return textHeight + messagePadding + (line->SentBy || line->IsMine ? nameHeight : 0);
}

ChatListView::ReadingPosition ChatListView::GetReadingPosition() const {
    const auto cells = Scroller->VisibleCells();
    const float position = Scroller->ScrollPosition();
    if (cells.empty() || newestItemScroll.IsRunning() || position >= endThreshold * Scroller->ScrollSize()) return {};
    const int first = cells.front()->dataIndex;
    return {shownItems[size_t(first)], position - Scroller->GetScrollPositionForDataIndex(first), position};
}

void ChatListView::ShowItems(Items items, const ReadingPosition& readingPosition) {
    shownItems = std::move(items);
    float scrollPosition = readingPosition.position, contentHeight = Scroller->paddingBefore;
    for (const auto& item : shownItems) {
        if (item == readingPosition.item) scrollPosition = contentHeight + readingPosition.hiddenHeight;
        contentHeight += HeightOf(*item) + Scroller->spacing;
    }
    const float scrollRange = contentHeight - Scroller->spacing + Scroller->paddingAfter - Scroller->ViewportSize();
    Scroller->ReloadData(readingPosition.item && scrollRange > 0 ? std::clamp(scrollPosition / scrollRange, 0.f, 1.f)
                                                                 : 1);
}

void ChatListView::Render(Items items) {
    InitializeList();
    std::ranges::stable_sort(items, {}, &ChatItem::SentOn);
    const bool hasNewOwnMessage = !items.empty() && items.back()->IsMine && !itemsById.contains(items.back()->UniqueId);
    std::map<std::string, std::shared_ptr<ChatItem>> currentItems;
    std::erase_if(items, [&](const auto& item) { return !currentItems.emplace(item->UniqueId, item).second; });
    itemsById = std::move(currentItems);

    float heightToMeasure = 2 * std::max(Scroller->ViewportSize(), 1500.f);
    for (unmeasuredCount = int(items.size()); unmeasuredCount > 0 && heightToMeasure > 0; --unmeasuredCount) {
        ChatItem& item = *items[size_t(unmeasuredCount) - 1];
        MeasureText(item);
        heightToMeasure -= HeightOf(item);
    }
    const ReadingPosition readingPosition = hasNewOwnMessage ? ReadingPosition() : GetReadingPosition();
    const bool isNewChat = shownItems.empty();
    const float previousPosition = Scroller->ScrollPosition();
    ShowItems(std::move(items), readingPosition);
    if (isNewChat || readingPosition.item || Scroller->ScrollPosition() <= previousPosition) return;
    // Return to the previous position first, so that the list scrolls to the new message instead of jumping there.
    Scroller->SetScrollPosition(previousPosition);
    newestItemScroll = Scroller->JumpToDataIndex(
        int(shownItems.size()) - 1, {.scrollerOffset = 1, .cellOffset = 1, .timing = {.length = scrollDuration}});
}

void ChatListView::OnFrame() {
    for (int remaining = maxMeasuredPerFrame; unmeasuredCount > 0 && remaining > 0;) {
        const bool wasMeasured = MeasureText(*shownItems[size_t(--unmeasuredCount)]);
        remaining -= wasMeasured;
        resizedCount += wasMeasured;
    }
    const bool shouldRelayout = resizedCount >= 60 || (resizedCount > 0 && unmeasuredCount == 0);
    if (!shouldRelayout || Scroller->GetScrollView().IsDragged() || Scroller->Speed() > 0) return;
    resizedCount = 0;
    ShowItems(shownItems, GetReadingPosition());
}

} // namespace client
