#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/RecyclingList.h"
#include "services/social/PlayerProfile.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

/// Something that stands in a chat: a line, or what a feature puts among the lines.
struct ChatItem {
    virtual ~ChatItem() = default;
    std::string UniqueId;
    std::int64_t SentOn = 0; // Unix seconds
    bool IsMine = false;
};

/// What shows one kind of them.
class ChatCell : public platform::ListCell {
public:
    virtual bool IsFor(const ChatItem& item) const = 0;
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
    std::string Text;                    // as it goes to a label
    std::optional<PlayerProfile> SentBy; // nobody: the service
    bool IsNews = false;                 // the game has written it
    std::function<bool()> IsOnline = {};

    float height = 0; // of the text, once it was measured
};

class ChatMessageCell : public ChatCell {
public:
    static void Describe(platform::Description& d);
    bool IsFor(const ChatItem& item) const override { return dynamic_cast<const ChatLine*>(&item); }

private:
    void OnNewDataReceived() override;
    void OnFrame() override;
    void ShowTime();

    platform::Ref<StateSwitch> side;                                   // mine, theirs, nobodys
    std::vector<platform::Ref<platform::Text>> TextLabel, SentOnLabel; // one for each side
    platform::Ref<platform::Text> MyNameLabel, ScreenNameLabel;
    platform::Ref<PlayerProfilePic> MyPicture, ProfilePicture;
    platform::Ref<platform::Node> OnlineBadge;
    std::vector<platform::Ref<platform::Node>> NewsMark;
    platform::Seconds lastTick{0};
};

/// A chat of any length: each thing once, in the order of time. Whoever reads further up stays there.
class ChatListView : public platform::Component, private platform::ListDataSource {
public:
    static void Describe(platform::Description& d);

    /// Everything that there is now; what is known already may come again. Ordered here.
    void Render(std::vector<std::shared_ptr<ChatItem>> items);
    /// The one with this id, to be given to Render again; null for a new one.
    template <class Item> std::shared_ptr<Item> Find(const std::string& uniqueId) const {
        const auto found = known.find(uniqueId);
        return found == known.end() ? nullptr : std::dynamic_pointer_cast<Item>(found->second);
    }
    /// For another chat in the same place.
    void Clear() { Render({}); }

    platform::Ref<platform::RecyclingList> Scroller;

private:
    using Items = std::vector<std::shared_ptr<ChatItem>>;
    int GetNumberOfCells(platform::RecyclingList&) override { return int(shown.size()); }
    float GetCellViewSize(platform::RecyclingList&, int index) override { return SizeOf(*shown[size_t(index)]); }
    platform::ListCell* GetCellView(platform::RecyclingList& list, int index, int) override;
    const ChatCell* TemplateFor(const ChatItem& item) const;

    void OnCreated() override { Prepare(); }
    void OnFrame() override;
    void Prepare();
    float SizeOf(const ChatItem& item) const;
    /// Whether it had to.
    bool Measure(ChatItem& item) const;
    /// The cell at the top of what the reader sees, and how much of it is out of sight.
    struct Place {
        std::shared_ptr<ChatItem> item; // none: he is at the end
        float within = 0, position = 0;
    };
    Place PlaceOfReader() const;
    /// Keeps him there, whatever has changed above him.
    void ShowAt(Items items, const Place& place);

    std::vector<platform::Ref<ChatCell>> ListItemPrefabs;
    platform::Ref<platform::Text> measure;
    bool isPrepared = false;
    Items shown;
    std::map<std::string, std::shared_ptr<ChatItem>> known; // by id
    // Lines far up have a size that was guessed, until there was time to measure them.
    int unmeasured = 0; // so many from the first on
    int resized = 0;
    platform::Tween following; // to the newest line
};

} // namespace client
