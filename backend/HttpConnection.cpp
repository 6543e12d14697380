#include "backend/HttpConnection.h"

#include "backend/ChatSession.h"
#include "backend/Tokens.h"

#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

namespace backend {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using namespace std::chrono_literals;

namespace {

constexpr std::size_t bodyLimit = 17 << 20, smallBodyLimit = 64 << 10;
/// Processing time that a client is charged for each page that it adds to the write-ahead log (WAL). Applies only while
/// the log is too long.
constexpr auto pageCost = 1ms;

std::string_view ToStringView(boost::core::string_view text) { return {text.data(), text.size()}; }

class HttpConnection : public std::enable_shared_from_this<HttpConnection> {
public:
    HttpConnection(Listener& listener, asio::ip::tcp::socket socket)
        : stream(std::move(socket)), delayTimer(stream.get_executor()), listener(listener) {
        buffer.reserve(32 << 10); // large enough to receive a board in few reads
        ++listener.connections;
    }
    ~HttpConnection() {
        EndTransfer();
        --listener.connections;
        listener.lastDisconnect = std::chrono::steady_clock::now();
    }

    void Read() {
        stream.expires_after(listener.options.clientTimeout);
        parser.emplace();
        parser->body_limit(bodyLimit);
        http::async_read_header(
            stream, buffer, *parser,
            [self = shared_from_this()](beast::error_code error, std::size_t) { self->OnHeader(error); });
    }

private:
    void OnHeader(beast::error_code error) {
        if (error) return OnRead(error);
        client = listener.queue.GetClientAddress(ToStringView(parser->get()["Home"]));
        if (FairQueue::HasTooManyRequests(client)) return Send({.status = 429}, false);
        const bool isSmallRequest = !ToStringView(parser->get().target()).starts_with("/Blob/") && !parser->chunked() &&
                                    parser->content_length().value_or(0) <= smallBodyLimit;
        if (isSmallRequest) return ReadBody();
        listener.queue.AddTransfer(client, [self = shared_from_this()] {
            self->hasTransferSlot = true;
            self->ReadBody();
        });
    }

    void ReadBody() {
        // Ends a large upload after 150 seconds at the latest, since only a few can run at the same time.
        stream.expires_after(hasTransferSlot ? std::min<std::chrono::milliseconds>(listener.options.clientTimeout, 150s)
                                             : listener.options.clientTimeout);
        http::async_read(stream, buffer, *parser,
                         [self = shared_from_this()](beast::error_code error, std::size_t) { self->OnRead(error); });
    }

    void EndTransfer() {
        if (std::exchange(hasTransferSlot, false)) listener.queue.EndTransfer();
    }

    void OnRead(beast::error_code error) {
        if (error == http::error::body_limit) return Send({.status = 413}, false);
        if (error) return;
        const auto& request = parser->get();
        const bool isSave =
            request.method() == http::verb::put && ToStringView(request.target()).contains("/GameSave/");
        if (!isSave || !std::exchange(listener.holdsNextSave, false)) return Answer();
        listener.completeHeldSave = [self = shared_from_this()](Server::Fate fate) {
            if (fate == Server::Fate::ArrivesUnanswered) Service::RunToEnd(self->Handle());
            fate == Server::Fate::Arrives ? self->Answer() : self->stream.close();
        };
    }

    Reply Handle() {
        const auto& request = parser->get();
        const std::string method(request.method_string());
        const Database& data = listener.service.GetContext().data;
        const int walPagesBefore = data.WalPages();
        Reply reply = listener.service.Handle({.method = method,
                                               .target = ToStringView(request.target()),
                                               .body = request.body(),
                                               .signature = ToStringView(request["Session-Id"]),
                                               .session = ToStringView(request["Storage-Session"]),
                                               .clientAddress = client->name});
        // While the WAL is too long, each page that a request adds to it delays the client's next requests. Otherwise
        // one client could fill the disk.
        if (data.WriteDelay() >= 100ms)
            listener.queue.AddCost(pageCost * std::max(0, data.WalPages() - walPagesBefore));
        return reply;
    }

    void Answer() {
        if (hasTransferSlot) return RunStep([this] { return Handle(); });
        listener.Enqueue(client, [self = shared_from_this()] {
            if (beast::websocket::is_upgrade(self->parser->get())) return self->Upgrade(self->parser->get());
            self->RunStep([&] { return self->Handle(); });
        });
    }

    void RunStep(const std::function<Reply()>& step) {
        Reply reply;
        listener.queue.RunAndCharge(*client, [&] { reply = step(); });
        if (reply.next) {
            const bool isWriting = parser->get().method() == http::verb::put;
            delayTimer.expires_after(isWriting ? listener.service.GetContext().data.WriteDelay() : 0ms);
            return delayTimer.async_wait(
                [self = shared_from_this(), next = std::move(reply.next)](beast::error_code error) {
                    if (!error) self->RunStep(next);
                });
        }
        const bool keepAlive = parser->get().keep_alive();
        if (reply.delay == 0ms) return Send(std::move(reply), keepAlive);
        delayTimer.expires_after(reply.delay);
        delayTimer.async_wait(
            [self = shared_from_this(), reply = std::move(reply), keepAlive](beast::error_code error) {
                if (!error) self->Send(reply, keepAlive);
            });
    }

    void Upgrade(const http::request<http::string_body>& request) {
        constexpr std::string_view chatPath = "/ws?token=";
        const std::string_view target = ToStringView(request.target());
        const auto caller = target.starts_with(chatPath)
                                ? IdentifyPlayer(listener.service.GetContext(), target.substr(chatPath.size()))
                                : std::unexpected(Refusal::BadToken);
        if (!caller) return Send({.status = 403}, false);
        StartChatSession(listener, std::move(stream), client, caller->player, request);
    }

    void Send(Reply reply, bool keepAlive) {
        response = {};
        response.version(11);
        response.result(unsigned(reply.status));
        response.set(http::field::content_type, reply.type);
        response.keep_alive(keepAlive);
        response.body() = std::move(reply.body);
        response.prepare_payload();
        if (client) client->unsentBytes += response.body().size();
        // Frees the transfer slot of the upload now, because sending the response can take long.
        EndTransfer();
        serializer.emplace(response);
        Write(keepAlive);
    }

    void Write(bool keepAlive) {
        // Sets a long timeout: if the client is slow, the web server in front of this service can take minutes to
        // accept the next part.
        stream.expires_after(4 * listener.options.clientTimeout);
        http::async_write_some(stream, *serializer,
                               [self = shared_from_this(), keepAlive](beast::error_code error, std::size_t) {
                                   if (!error && !self->serializer->is_done()) return self->Write(keepAlive);
                                   if (self->client) self->client->unsentBytes -= self->response.body().size();
                                   self->client.reset();
                                   std::string().swap(self->response.body()); // frees the memory of a large save
                                   if (!error && keepAlive) self->Read();
                               });
    }

    beast::tcp_stream stream;
    asio::steady_timer delayTimer;
    Listener& listener;
    beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    /// The client address of the current request; null before its header has arrived.
    FairQueue::ClientAddressPtr client;
    bool hasTransferSlot = false;
    http::response<http::string_body> response;
    std::optional<http::response_serializer<http::string_body>> serializer;
};

} // namespace

void StartHttpConnection(Listener& listener, asio::ip::tcp::socket socket) {
    std::make_shared<HttpConnection>(listener, std::move(socket))->Read();
}

} // namespace backend
