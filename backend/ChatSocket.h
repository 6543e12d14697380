#pragma once

#include "backend/Api.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>

namespace backend {

/// A player's side of the chat, for tests and measurements.
class ChatSocket {
public:
    ChatSocket(const std::string& address, std::string_view token) {
        const auto colon = address.find(':');
        stream.next_layer().connect({boost::asio::ip::make_address(address.substr(0, colon)),
                                     static_cast<unsigned short>(std::stoi(address.substr(colon + 1)))});
        stream.handshake(address, fmt::format("/ws?token={}", token));
    }

    void Send(std::string_view command, const json::object& payload) {
        const json::object frame{
            {"RequestId", NewKey()}, {"CommandType", command}, {"Payload", json::serialize(payload)}};
        stream.write(boost::asio::buffer(json::serialize(frame)));
    }
    /// The payload of the next frame of that type; earlier ones of other types are passed over.
    json::object Await(std::string_view type) {
        while (true) {
            boost::beast::flat_buffer buffer;
            stream.read(buffer);
            const json::object frame = json::parse(boost::beast::buffers_to_string(buffer.cdata())).as_object();
            if (TextOf(frame, "MessageType") == type) return json::parse(frame.at("Payload").as_string()).as_object();
        }
    }

private:
    boost::asio::io_context context;
    boost::beast::websocket::stream<boost::asio::ip::tcp::socket, false> stream{context};
};

} // namespace backend
