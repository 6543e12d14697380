#include "backend/Server.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

namespace backend {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;
using namespace std::chrono_literals;

namespace {

constexpr std::size_t bodyLimit = 16 << 20;

std::string_view View(boost::core::string_view text) { return {text.data(), text.size()}; }

} // namespace

struct Server::Listener {
    Listener(Settings settings, Options options)
        : options(options), context(1), acceptor(context, {asio::ip::address_v4::loopback(), options.port}),
          clock(context), service(std::move(settings)) {
        service.GetWorld().address = fmt::format("127.0.0.1:{}", acceptor.local_endpoint().port());
    }

    void Accept();
    void Tick();

    Options options;
    asio::io_context context;
    tcp::acceptor acceptor;
    asio::steady_timer clock;
    Service service;
    int connections = 0;
    std::chrono::steady_clock::time_point lastSeen = std::chrono::steady_clock::now(), cleaned = lastSeen;
};

namespace {

/// One client's line, which serves its requests in their order.
template <class Listener> class Connection : public std::enable_shared_from_this<Connection<Listener>> {
public:
    Connection(tcp::socket socket, Listener& listener) : stream(std::move(socket)), listener(listener) {
        ++listener.connections;
    }
    ~Connection() {
        --listener.connections;
        listener.lastSeen = std::chrono::steady_clock::now();
    }

    void Read() {
        parser.emplace();
        parser->body_limit(bodyLimit);
        http::async_read(
            stream, buffer, *parser,
            [self = this->shared_from_this()](beast::error_code error, std::size_t) { self->OnRead(error); });
    }

private:
    void OnRead(beast::error_code error) {
        if (error == http::error::body_limit) return Send({.status = 413}, false);
        if (error) return;
        const auto& request = parser->get();
        const bool goesOn = request.keep_alive();
        const std::string method(request.method_string());
        Send(listener.service.Handle({.method = method,
                                      .target = View(request.target()),
                                      .body = request.body(),
                                      .signature = View(request["Session-Id"])}),
             goesOn);
    }

    void Send(Reply reply, bool goesOn) {
        response = {};
        response.version(11);
        response.result(unsigned(reply.status));
        response.set(http::field::content_type, reply.type);
        response.keep_alive(goesOn);
        response.body() = std::move(reply.body);
        response.prepare_payload();
        http::async_write(stream, response,
                          [self = this->shared_from_this(), goesOn](beast::error_code error, std::size_t) {
                              if (!error && goesOn) self->Read();
                          });
    }

    beast::tcp_stream stream;
    Listener& listener;
    beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    http::response<http::string_body> response;
};

} // namespace

void Server::Listener::Accept() {
    acceptor.async_accept([this](beast::error_code error, tcp::socket socket) {
        if (error == asio::error::operation_aborted) return;
        if (!error) {
            beast::error_code ignored;
            socket.set_option(tcp::no_delay(true), ignored);
            std::make_shared<Connection<Listener>>(std::move(socket), *this)->Read();
        }
        Accept();
    });
}

void Server::Listener::Tick() {
    clock.expires_after(1s);
    clock.async_wait([this](beast::error_code error) {
        if (error) return;
        const auto now = std::chrono::steady_clock::now();
        if (options.idle > 0s && connections == 0 && now - lastSeen > options.idle) return context.stop();
        if (now - cleaned > 1h) {
            cleaned = now;
            service.Clean();
        }
        Tick();
    });
}

Server::Server(Settings settings, Options options)
    : listener(std::make_shared<Listener>(std::move(settings), options)) {}

Server::~Server() = default;

const std::string& Server::Address() const { return listener->service.GetWorld().address; }

void Server::Run() {
    listener->Accept();
    listener->Tick();
    listener->context.run();
}

void Server::Stop() { listener->context.stop(); }

} // namespace backend
