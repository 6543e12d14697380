#include "platform/net/TestServer.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

namespace platform {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;
using namespace std::chrono_literals;

/// One thread accepts connections, and each connection has its own thread, since tests open only a few.
struct TestServer::Listener {
    Listener() {
        acceptThread = std::thread([this] { Accept(); });
    }
    ~Listener() {
        isClosing = true;
        boost::system::error_code ignored;
        tcp::socket(context).connect(acceptor.local_endpoint(), ignored); // wakes the accepting thread
        acceptThread.join();
        for (auto& socket : sockets) socket->shutdown(tcp::socket::shutdown_both, ignored);
        for (auto& thread : threads) thread.join();
    }

    void Accept() {
        while (true) {
            auto socket = std::make_shared<tcp::socket>(context);
            boost::system::error_code error;
            acceptor.accept(*socket, error);
            if (error || isClosing) return;
            sockets.push_back(socket);
            threads.emplace_back([this, socket] { ServeConnection(*socket); });
        }
    }

    void ServeConnection(tcp::socket& socket) {
        boost::beast::flat_buffer buffer;
        boost::system::error_code error;
        while (true) {
            http::request_parser<http::string_body> parser;
            parser.body_limit(256 << 20);
            http::read(socket, buffer, parser, error);
            if (error) break;
            const auto& message = parser.get();
            Request request{message.method_string(), message.target(), message.body(), {}};
            for (const auto& field : message) {
                std::string name(field.name_string());
                std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
                std::string& value = request.headers[name];
                // Joins headers of the same name, so that tests notice repeated ones.
                value += (value.empty() ? "" : ", ") + std::string(field.value());
            }
            if (!Send(socket, NextReply(request), error)) break;
        }
        socket.shutdown(tcp::socket::shutdown_both, error);
    }

    Reply NextReply(const Request& request) {
        const std::lock_guard lock(mutex);
        requests.push_back(request);
        if (handler) return handler(request);
        if (replies.empty()) return {.status = 404};
        Reply reply = replies.front();
        if (replies.size() > 1) replies.pop_front();
        return reply;
    }

    /// Sends the reply, or simulates the failure that the reply specifies. Returns false if the connection must be
    /// closed.
    bool Send(tcp::socket& socket, const Reply& reply, boost::system::error_code& error) {
        if (reply.failure == Failure::Close) return false;
        if (reply.failure == Failure::Silence) {
            char byte;
            socket.read_some(asio::buffer(&byte, 1), error); // waits until the client disconnects
            return false;
        }
        http::response<http::string_body> message(http::int_to_status(reply.status), 11, reply.body);
        message.result(reply.status);
        for (const auto& [name, value] : reply.headers) message.insert(name, value);
        if (reply.status != 204 && reply.status != 304) message.content_length(reply.body.size());
        if (reply.failure == Failure::CutOff) {
            message.content_length(reply.body.size() * 2 + 1);
            http::serializer<false, http::string_body> serializer(message);
            serializer.split(false);
            http::write(socket, serializer, error);
            return false;
        }
        http::write(socket, message, error);
        return !error;
    }

    asio::io_context context;
    tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
    std::atomic<bool> isClosing = false;
    std::thread acceptThread;
    std::vector<std::shared_ptr<tcp::socket>> sockets; // only acceptThread uses this while that thread runs
    std::vector<std::thread> threads;

    std::mutex mutex; // guards the members below
    std::deque<Reply> replies;
    std::function<Reply(const Request&)> handler;
    std::vector<Request> requests;
};

TestServer::TestServer() : listener(std::make_unique<Listener>()) {}
TestServer::~TestServer() = default;

std::string TestServer::Url(std::string_view path) const {
    return fmt::format("http://127.0.0.1:{}{}", listener->acceptor.local_endpoint().port(), path);
}

void TestServer::Answer(std::vector<Reply> replies) {
    const std::lock_guard lock(listener->mutex);
    listener->replies.assign(replies.begin(), replies.end());
}

void TestServer::Serve(std::function<Reply(const Request&)> handler) {
    const std::lock_guard lock(listener->mutex);
    listener->handler = std::move(handler);
}

std::vector<TestServer::Request> TestServer::Requests() const {
    const std::lock_guard lock(listener->mutex);
    return listener->requests;
}

void TestServer::AwaitReady(const std::function<bool()>& isReady) {
    MainLoop& loop = MainLoop::Get();
    for (const auto end = std::chrono::steady_clock::now() + 20s; !isReady();) {
        if (std::chrono::steady_clock::now() > end) throw std::runtime_error("timeout while waiting for a response");
        std::this_thread::sleep_for(1ms);
        loop.Advance(50ms);
        loop.RunTimers();
        loop.RunEndOfFrame();
    }
}

} // namespace platform
