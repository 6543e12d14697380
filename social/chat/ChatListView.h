#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/RecyclingList.h"
#include "services/social/PlayerProfile.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

/// An item in a chat: a message, or something that a feature adds.
struct ChatItem {
    virtual ~ChatItem() = default;
    std::string UniqueId;
    std::int64_t SentOn = 0; // Unix seconds
    bool IsMine = false;
};

/// Shows one kind of item.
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
    std::string Text;                    // as displayed
    std::optional<PlayerProfile> SentBy; // none for messages of the service
    bool IsNews = false;                 // posted by the game for the player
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

    platform::Ref<StateSwitch> side;                                   // "mine", "theirs" or "nobodys"
    std::vector<platform::Ref<platform::Text>> TextLabel, SentOnLabel; // one label for each side
    platform::Ref<platform::Text> MyNameLabel, ScreenNameLabel;
    platform::Ref<PlayerProfilePic> MyPicture, ProfilePicture;
    platform::Ref<platform::Node> OnlineBadge;
    std::vector<platform::Ref<platform::Node>> NewsBadge;
    platform::Seconds lastTick{0};
};

/// A chat of any length, sorted by time and without duplicates. New items do not scroll the list while the player reads
/// older ones.
class ChatListView : public platform::Component, private platform::ListDataSource {
public:
    static void Describe(platform::Description& d);

    /// Replaces all items. They may be in any order.
    void Render(std::vector<std::shared_ptr<ChatItem>> items);
    /// Returns the current item with this id, to be given to Render again; null for a new one.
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
    float GetCellViewSize(platform::RecyclingList&, int index) override { return SizeOf(*shownItems[size_t(index)]); }
    platform::ListCell* GetCellView(platform::RecyclingList& list, int index, int) override;
    const ChatCell* TemplateFor(const ChatItem& item) const;

    void OnCreated() override { Prepare(); }
    void OnFrame() override;
    void Prepare();
    float SizeOf(const ChatItem& item) const;
    /// Measures the text of an item. Returns false if its height was known.
    bool Measure(ChatItem& item) const;
    /// The scroll position: the item at the top, and how much of it is hidden.
    struct ReadingPosition {
        std::shared_ptr<ChatItem> item; // null: the list is at its end
        float hiddenHeight = 0, position = 0;
    };
    ReadingPosition GetReadingPosition() const;
    /// Shows these items and keeps the scroll position.
    void ShowItems(Items items, const ReadingPosition& readingPosition);

    std::vector<platform::Ref<ChatCell>> ListItemPrefabs;
    platform::Ref<platform::Text> measuringLabel;
    bool isPrepared = false;
    Items shownItems;
    std::map<std::string, std::shared_ptr<ChatItem>> itemsById; // by id
    // Older messages have an estimated size until there is time to measure them.
    int unmeasured = 0; // number of items to measure, counted from the first
    int resized = 0;
    platform::Tween newestItemScroll; // scrolls to the newest message
};

} // namespace client
