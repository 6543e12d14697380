#pragma once

#include "services/social/chat/ChatClient.h"

namespace client {

class ChatManager;

/// What the player says. The service drops what comes too fast, and what is said into a broken connection is lost: so
/// lines that are to stay wait here until the service sends them back.
class SpokenLines : public platform::Object {
public:
    SpokenLines(ChatManager& rooms, std::shared_ptr<ChatClient> client);

    /// From now on they lie there, wherever the game ends. Those of the last run are said now.
    void Keep(std::filesystem::path file);
    /// The service is reached, perhaps again: what was cut off is said once more.
    void BeginAnew();
    /// He may leave that room before it has arrived.
    void Say(ChatCommand line, std::optional<ChatRoomMembership> room);
    /// For what is of use only now.
    void SayOnce(ChatCommand line);
    void OnHeard(const std::string& lineId);

    bool MaySpeak() const;
    bool IsHeldUp() const;

private:
    struct Line {
        std::string id;
        ChatCommand command;
        std::optional<ChatRoomMembership> room;
        std::int64_t writtenAt = 0; ///< Unix seconds
        int timesSaid = 0;          ///< since the service was reached last
    };

    platform::Task<void> SayAll();
    bool HasJustSpoken(std::size_t lines) const;
    void Write() const;

    platform::Ref<ChatManager> rooms;
    std::shared_ptr<ChatClient> client;
    std::deque<Line> unheard;
    std::deque<platform::Seconds> lastPosts;
    std::filesystem::path file;
    int conversation = 0, speakingIn = -1; ///< another one begins whenever the service is reached again
};

} // namespace client
