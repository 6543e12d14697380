#pragma once

#include "backend/Api.h"

namespace backend {

/// A player's side of the chat, for tests and measurements.
class ChatSocket {
public:
    ChatSocket(const std::string& address, std::string_view token);
    ~ChatSocket();

    void Send(std::string_view command, const json::object& payload);
    /// Sends a WebSocket ping.
    void SendPing();
    /// Waits for the next frame of that type, and returns its payload. Skips other types.
    json::object Await(std::string_view type);

private:
    struct Line;
    std::unique_ptr<Line> line;
};

} // namespace backend
