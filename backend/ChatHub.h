#pragma once

#include "backend/Api.h"

#include <set>
#include <unordered_map>

namespace backend {

/// A room that players may join with a proof that the service gave them.
struct Room {
    std::string id, type;
    Id created = 0;
    std::string language, name;
};
json::object DescribeRoom(const World& world, const Room& room, Id reader);

/// For whoever joins the message's room later.
void KeepMessage(Database& data, const json::object& message);

/// One connected device.
class ChatLine {
public:
    virtual ~ChatLine() = default;
    virtual void Send(std::shared_ptr<const std::string> frame) = 0;
    virtual void Drop() = 0;

    Id player = 0;
    std::string home; ///< from which it comes; empty: the web server does not tell
    std::set<std::string> rooms;
    std::set<Id> watched; ///< whose coming and going it wants to hear of
};

/// For one player within ten seconds: more than anybody's friends and team cause.
constexpr std::size_t usualNews = 50;

/// Who is there, who talks in which room, and news from the service.
class ChatHub {
public:
    explicit ChatHub(World& world) : world(world) {}

    void Connect(ChatLine& line);
    void Disconnect(ChatLine& line);
    /// Others hear of most that he sends: who never stops would keep them from reading anything else, and is cut off.
    bool IsHeard(ChatLine& line);
    /// What cannot be read is passed over.
    void Receive(ChatLine& line, std::string_view frame);
    /// How much he has heard within ten seconds, if a game hears of it that will ask what it is.
    std::size_t Deliver(const Notice& notice);
    void DropAll();

private:
    struct Frame;
    void Handle(ChatLine& line, std::string_view frame);
    void Answer(ChatLine& line, const Frame& frame, std::string_view type, const json::object& payload);
    void JoinRoom(ChatLine& line, const Frame& frame);
    void LeaveRoom(ChatLine& line, const std::string& room);
    void RegisterForPresence(ChatLine& line, const Frame& frame);
    void Post(ChatLine& line, const Frame& frame, std::string_view type);
    void TellRoom(const std::string& room, std::string_view type, const json::object& payload, const ChatLine* except);
    void TellPresence(Id player, bool isThere);

    World& world;
    std::unordered_map<Id, std::set<ChatLine*>> lines, watchers;
    std::unordered_map<std::string, std::set<ChatLine*>> rooms;
    struct Moments {
        std::deque<Id> posts, frames, news, arrivals;
    };
    std::unordered_map<Id, Moments> recent; ///< by player, whatever lines he has
};

} // namespace backend
