#include "platform/net/WebSocket.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

namespace platform {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using namespace std::chrono_literals;

namespace {

struct Address {
    bool isEncrypted = false;
    std::string host, port, target;
    NameValuePairs headers;
};

Address ParseAddress(std::string_view url) {
    Address address{.isEncrypted = url.starts_with("wss://")};
    if (!address.isEncrypted && !url.starts_with("ws://")) throw std::invalid_argument("not a ws:// or wss:// URL");
    url.remove_prefix(address.isEncrypted ? 6 : 5);
    const size_t slash = std::min(url.find_first_of("/?"), url.size());
    const std::string_view hostAndPort = url.substr(0, slash);
    const size_t colon = std::min(hostAndPort.find(':'), hostAndPort.size());
    address.host = hostAndPort.substr(0, colon);
    address.port = colon < hostAndPort.size() ? std::string(hostAndPort.substr(colon + 1))
                   : address.isEncrypted      ? "443"
                                              : "80";
    address.target = url.substr(slash);
    if (!address.target.starts_with('/')) address.target.insert(0, "/");
    return address;
}

} // namespace

struct WebSocket::EventLoop {
    asio::io_context context{1};
};

struct WebSocket::Connection : std::enable_shared_from_this<Connection> {
    Connection(asio::io_context& context, Address address) : context(context), address(std::move(address)) {}
    virtual ~Connection() = default;
    virtual void Connect() = 0;
    virtual void Write() = 0;
    virtual void Close() = 0;

    void HandleOpened() {
        state = State::Open;
        if (!unsentTexts.empty()) Write();
        if (socket) socket->opened();
    }
    void HandleEnded(beast::error_code error, int code) {
        if (std::exchange(state, State::Closed) == State::Closed || !socket) return;
        const bool isExpected = error == beast::websocket::error::closed || error == asio::error::operation_aborted;
        if (!isExpected) socket->failed(error.message());
        if (socket) socket->closed(code);
    }

    asio::io_context& context;
    Address address;
    Ref<WebSocket> socket;
    State state = State::Connecting;
    bool isResolved = false;             // the DNS lookup has ended
    std::deque<std::string> unsentTexts; // in order; while the connection is open, the first one is being sent
    beast::flat_buffer buffer;
};

/// The connection, with or without TLS.
template <class Stream> struct WebSocket::StreamConnection final : Connection {
    static constexpr bool isEncrypted = !std::is_same_v<Stream, beast::tcp_stream>;
    using Connection::Connection;

    std::shared_ptr<StreamConnection> Self() {
        return std::static_pointer_cast<StreamConnection>(this->shared_from_this());
    }
    auto& TcpLayer() { return beast::get_lowest_layer(stream); }
    void Fail(beast::error_code error) {
        HandleEnded(error, stream.reason().code ? int(stream.reason().code) : Abnormal);
    }

    void Connect() override {
        stream.read_message_max(1 << 20);
        resolver.async_resolve(address.host, address.port,
                               [self = Self()](beast::error_code error, const tcp::resolver::results_type& endpoints) {
                                   self->isResolved = true;
                                   if (error) return self->Fail(error);
                                   self->TcpLayer().expires_after(30s);
                                   self->TcpLayer().async_connect(
                                       endpoints, [self](beast::error_code failure, const tcp::endpoint&) {
                                           failure ? self->Fail(failure) : self->Encrypt();
                                       });
                               });
    }
    void Encrypt() {
        beast::error_code ignored;
        TcpLayer().socket().set_option(tcp::no_delay(true), ignored);
        if constexpr (isEncrypted) {
            auto& tls = stream.next_layer();
            SSL_set_tlsext_host_name(tls.native_handle(), address.host.c_str());
            tls.set_verify_callback(asio::ssl::host_name_verification(address.host));
            tls.async_handshake(asio::ssl::stream_base::client, [self = Self()](beast::error_code error) {
                error ? self->Fail(error) : self->Handshake();
            });
        } else {
            Handshake();
        }
    }
    void Handshake() {
        TcpLayer().expires_never();
        auto timeout = beast::websocket::stream_base::timeout::suggested(beast::role_type::client);
        timeout.idle_timeout = 40s; // a ping is sent after half of this time
        timeout.keep_alive_pings = true;
        stream.set_option(timeout);
        stream.set_option(beast::websocket::stream_base::decorator([this](beast::websocket::request_type& request) {
            for (const auto& [name, value] : address.headers) request.set(name, value);
        }));
        stream.async_handshake(fmt::format("{}:{}", address.host, address.port), address.target,
                               [self = Self()](beast::error_code error) {
                                   if (error) return self->Fail(error);
                                   self->HandleOpened();
                                   self->Read();
                               });
    }
    void Read() {
        stream.async_read(buffer, [self = Self()](beast::error_code error, std::size_t) {
            if (error) return self->Fail(error);
            const std::string text = beast::buffers_to_string(self->buffer.cdata());
            self->buffer.clear();
            if (self->socket) self->socket->received(text);
            self->Read();
        });
    }
    void Write() override {
        stream.async_write(asio::buffer(unsentTexts.front()), [self = Self()](beast::error_code error, std::size_t) {
            if (error) return self->Fail(error);
            self->unsentTexts.pop_front();
            if (!self->unsentTexts.empty() && self->state == State::Open) self->Write();
        });
    }
    void Close() override {
        if (std::exchange(state, State::Closing) == State::Connecting) {
            resolver.cancel();
            return TcpLayer().close();
        }
        stream.async_close(beast::websocket::close_code::normal, [self = Self()](beast::error_code error) {
            self->HandleEnded(error ? error : beast::websocket::error::closed, Normal);
        });
    }

    static Stream MakeStream(asio::io_context& context, asio::ssl::context& tls) {
        if constexpr (isEncrypted)
            return Stream(context, tls);
        else
            return Stream(context);
    }
    static asio::ssl::context MakeTls() {
        asio::ssl::context tls(asio::ssl::context::tls_client);
        if constexpr (isEncrypted) {
            tls.set_default_verify_paths();
            tls.set_verify_mode(asio::ssl::verify_peer);
        }
        return tls;
    }

    asio::ssl::context tls = MakeTls();
    tcp::resolver resolver{this->context};
    beast::websocket::stream<Stream> stream{MakeStream(this->context, tls)};
};

WebSocket::WebSocket(const std::string& url, NameValuePairs headers) : eventLoop(std::make_unique<EventLoop>()) {
    Address address = ParseAddress(url);
    address.headers = std::move(headers);
    if (address.isEncrypted)
        connection = std::make_shared<StreamConnection<beast::ssl_stream<beast::tcp_stream>>>(eventLoop->context,
                                                                                              std::move(address));
    else
        connection = std::make_shared<StreamConnection<beast::tcp_stream>>(eventLoop->context, std::move(address));
    connection->Connect();
}

WebSocket::~WebSocket() {
    connection->socket = nullptr;
    if (!connection->isResolved) eventLoop->context.run_one_for(10ms);
    // A pending DNS lookup cannot be cancelled. Leaks the context, so that neither a frame nor the program's exit waits
    // for it.
    if (!connection->isResolved) (void)eventLoop.release();
}

void WebSocket::Update(std::chrono::milliseconds maxWait) {
    const auto self = shared_from_this(); // keeps this object alive if a handler releases it
    if (!connection->socket) connection->socket = this;
    eventLoop->context.restart();
    if (eventLoop->context.poll() == 0 && maxWait > 0ms) eventLoop->context.run_one_for(maxWait);
}

void WebSocket::Send(std::string text) {
    if (connection->state == State::Closing || connection->state == State::Closed) return;
    connection->unsentTexts.push_back(std::move(text));
    if (connection->unsentTexts.size() == 1 && connection->state == State::Open) connection->Write();
}

void WebSocket::Close() {
    if (connection->state == State::Connecting || connection->state == State::Open) connection->Close();
}

WebSocket::State WebSocket::GetState() const { return connection->state; }

} // namespace platform
