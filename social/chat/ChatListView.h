#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/RecyclingList.h"
#include "services/social/PlayerProfile.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

/// An item in a chat: a message, or another item that a feature adds, such as a request for help.
struct ChatItem {
    virtual ~ChatItem() = default;
    std::string UniqueId;
    std::int64_t SentOn = 0; // Unix time in seconds
    bool IsMine = false;
};

/// A list cell that shows one type of ChatItem.
class ChatCell : public platform::ListCell {
public:
    virtual bool CanShow(const ChatItem& item) const = 0;
    void SetItem(std::shared_ptr<ChatItem> newItem) {
        if (std::exchange(item, newItem) != newItem) OnNewDataReceived();
    }

protected:
    virtual void OnNewDataReceived() = 0;
    template <class T> T& DataAs() const { return dynamic_cast<T&>(*item); }

private:
    std::shared_ptr<ChatItem> item;
};

struct ChatLine : ChatItem {
    std::string Text;                    // the text as it is displayed
    std::optional<PlayerProfile> SentBy; // the sender, if the profile is loaded; empty for messages from the service
    bool IsNews = false;                 // true for automatic messages about a success, such as a level-up
    std::function<bool()> IsOnline = {};

    float height = 0; // height of the text; 0 until it is measured
};

class ChatMessageCell : public ChatCell {
public:
    static void Describe(platform::Description& d);
    bool CanShow(const ChatItem& item) const override { return dynamic_cast<const ChatLine*>(&item); }

private:
    void OnNewDataReceived() override;
    void OnFrame() override;
    void ShowTime();

    /// States: "mine", "theirs" or "nobodys" (from the service).
    platform::Ref<StateSwitch> side;
    std::vector<platform::Ref<platform::Text>> TextLabel, SentOnLabel; // one label for each state of `side`
    platform::Ref<platform::Text> MyNameLabel, ScreenNameLabel;
    platform::Ref<PlayerProfilePic> MyPicture, ProfilePicture;
    platform::Ref<platform::Node> OnlineBadge;
    std::vector<platform::Ref<platform::Node>> NewsBadge;
    platform::Seconds lastTimeUpdate{0};
};

/// The messages of a chat, sorted by time and without duplicates. While the player reads older messages, new messages
/// of others do not scroll the list.
class ChatListView : public platform::Component, private platform::ListDataSource {
public:
    static void Describe(platform::Description& d);

    /// Replaces all items. They may be in any order.
    void Render(std::vector<std::shared_ptr<ChatItem>> items);
    /// Returns the shown item with this id, so that the caller can pass it to Render again; null if no such item is
    /// shown.
    template <class Item> std::shared_ptr<Item> Find(const std::string& uniqueId) const {
        const auto found = itemsById.find(uniqueId);
        return found == itemsById.end() ? nullptr : std::dynamic_pointer_cast<Item>(found->second);
    }
    /// Removes all items, before another chat is shown.
    void Clear() { Render({}); }

    platform::Ref<platform::RecyclingList> Scroller;

private:
    using Items = std::vector<std::shared_ptr<ChatItem>>;
    int GetNumberOfCells(platform::RecyclingList&) override { return int(shownItems.size()); }
    float GetCellViewSize(platform::RecyclingList&, int index) override { return HeightOf(*shownItems[size_t(index)]); }
    platform::ListCell* GetCellView(platform::RecyclingList& list, int index, int) override;
    const ChatCell* GetCellPrefab(const ChatItem& item) const;

    void OnCreated() override { InitializeList(); }
    void OnFrame() override;
    void InitializeList();
    float HeightOf(const ChatItem& item) const;
    /// Measures the height of a chat line if it is not known yet. Returns whether a height was measured.
    bool MeasureText(ChatItem& item) const;
    /// The scroll position: the top item, and how much of its height is scrolled out of view.
    struct ReadingPosition {
        std::shared_ptr<ChatItem> item; // null if the list is at its end or scrolls there
        float hiddenHeight = 0, position = 0;
    };
    ReadingPosition GetReadingPosition() const;
    /// Shows these items and restores the scroll position.
    void ShowItems(Items items, const ReadingPosition& readingPosition);

    std::vector<platform::Ref<ChatCell>> ListItemPrefabs;
    platform::Ref<platform::Text> measuringLabel;
    bool isPrepared = false;
    Items shownItems;
    std::map<std::string, std::shared_ptr<ChatItem>> itemsById;
    // Older messages have an estimated height at first. OnFrame measures a few of them in each frame.
    int unmeasuredCount = 0; // the number of items at the top of the list whose height is still estimated
    int resizedCount = 0;
    platform::Tween newestItemScroll; // scrolls to the newest message
};

} // namespace client
