#include "backend/ServiceClient.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

namespace backend {

namespace {
using boost::asio::ip::tcp;

tcp::endpoint EndpointOf(const std::string& address) {
    const auto colon = address.find(':');
    return {boost::asio::ip::make_address(address.substr(0, colon)),
            static_cast<unsigned short>(std::stoi(address.substr(colon + 1)))};
}
} // namespace

int FindFreePort() {
    boost::asio::io_context context;
    return tcp::acceptor(context, {boost::asio::ip::make_address("127.0.0.1"), 0}).local_endpoint().port();
}

bool AcceptsConnections(const std::string& address) {
    boost::asio::io_context context;
    boost::system::error_code error;
    tcp::socket(context).connect(EndpointOf(address), error);
    return !error;
}

struct ServiceClient::Connection {
    std::string address;
    boost::asio::io_context context;
    tcp::socket socket{context};
    boost::beast::flat_buffer buffer;
};

ServiceClient::ServiceClient(std::string address) : connection(new Connection{.address = std::move(address)}) {}
ServiceClient::~ServiceClient() = default;

void ServiceClient::Begin(std::string_view method, std::string_view target, std::string_view body) {
    tcp::socket& socket = connection->socket;
    if (!socket.is_open()) {
        socket.connect(EndpointOf(connection->address));
        socket.set_option(tcp::no_delay(true));
    }
    namespace http = boost::beast::http;
    http::request<http::string_body> request(http::string_to_verb(method), target, 11, std::string(body));
    request.set(http::field::host, connection->address);
    if (!session.empty()) request.set("Storage-Session", session);
    if (!clientAddress.empty()) request.set("Home", clientAddress);
    if (!salt.empty()) request.set("Session-Id", Md5(fmt::format("{}:{}", body, salt)));
    request.prepare_payload();
    http::write(socket, request);
}

ServiceClient::Response ServiceClient::Send(std::string_view method, std::string_view target, std::string_view body) {
    boost::beast::http::response_parser<boost::beast::http::string_body> parser;
    parser.body_limit(64 << 20);
    try {
        Begin(method, target, body);
        boost::beast::http::read(connection->socket, connection->buffer, parser);
    } catch (const std::exception&) { // the next request reconnects
        connection->socket.close();
        connection->buffer.clear();
        throw;
    }
    return {int(parser.get().result_int()), parser.get().body()};
}

struct ChatSocket::Connection {
    boost::asio::io_context context;
    boost::beast::websocket::stream<tcp::socket, false> stream{context};
};

ChatSocket::ChatSocket(const std::string& address, std::string_view token) : connection(new Connection) {
    connection->stream.next_layer().connect(EndpointOf(address));
    connection->stream.handshake(address, fmt::format("/ws?token={}", token));
}
ChatSocket::~ChatSocket() = default;

void ChatSocket::Send(std::string_view command, const json::object& payload) {
    const json::object frame{{"RequestId", NewKey()}, {"CommandType", command}, {"Payload", json::serialize(payload)}};
    connection->stream.write(boost::asio::buffer(json::serialize(frame)));
}

void ChatSocket::SendPing() { connection->stream.ping({}); }

json::object ChatSocket::Await(std::string_view type) {
    while (true) {
        boost::beast::flat_buffer buffer;
        connection->stream.read(buffer);
        const json::object frame = json::parse(boost::beast::buffers_to_string(buffer.cdata())).as_object();
        if (TextOf(frame, "MessageType") == type) return json::parse(frame.at("Payload").as_string()).as_object();
    }
}

} // namespace backend
