#pragma once

#include "backend/Api.h"

namespace backend {

/// A player's side of the chat, for tests and measurements.
class ChatSocket {
public:
    ChatSocket(const std::string& address, std::string_view token);
    ~ChatSocket();

    void Send(std::string_view command, const json::object& payload);
    /// Asks whether the other side is still there, below all that is said.
    void KnockOnce();
    /// The payload of the next frame of that type; earlier ones of other types are passed over.
    json::object Await(std::string_view type);

private:
    struct Line;
    std::unique_ptr<Line> line;
};

} // namespace backend
