#include "backend/Server.h"

#include "backend/ChatHub.h"
#include "backend/FairQueue.h"
#include "backend/Tokens.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include <future>

namespace backend {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;
using namespace std::chrono_literals;

/// Accepts connections, and holds what they share.
struct Listener {
    Listener(Settings settings, Server::Options options);
    ~Listener();

    void Accept();
    void Tick();
    /// Calls `work` when it is the client address's turn.
    void Enqueue(const FairQueue::Client& client, FairQueue::Work work);
    /// Runs the queued work, one after the other, after `rounds` rounds of the event loop. In each round it reads new
    /// requests.
    void RunQueue(int rounds);

    // Declared before the context, whose open connections use them until it is destroyed.
    Service service;
    ChatHub chat;
    FairQueue queue;
    Server::Options options;
    int connections = 0;
    bool isClosing = false;
    std::chrono::steady_clock::time_point lastSeen = std::chrono::steady_clock::now(), lastMinuteTick = lastSeen;
    asio::io_context context;
    tcp::acceptor acceptor;
    asio::steady_timer clock, afterFailure, afterDelay;
    const std::string address;
    bool isRunningQueue = false;
    bool isFull = false; ///< accepting failed, and was logged within the last minute
    bool holdsNextSave = false;
    std::function<void(Server::Fate)> held; ///< completes the save that HoldNextSave held back
};

namespace {

constexpr std::size_t bodyLimit = 17 << 20, frameLimit = 64 << 10, shortBody = 64 << 10;
/// Maximum reads per message: one that arrives byte by byte would delay other clients.
constexpr int maxReads = 200;
/// Maximum frames and bytes queued for a client that does not read. Beyond that the connection is dropped.
constexpr std::size_t unsentFramesLimit = 1000, unsentBytesLimit = 4 << 20;
/// Queued bytes above which the client's own messages are not read.
constexpr std::size_t behindLimit = 32 << 10;
/// The socket's send buffer, in bytes: bounds the kernel's memory for many slow clients.
constexpr int sendBufferSize = 128 << 10;
/// Estimated cost of a notification, as the notified client sends a request in return.
constexpr auto notificationCost = 1ms;
/// Estimated cost of a page written to a WAL that is already long.
constexpr auto pageCost = 1ms;

std::string_view View(boost::core::string_view text) { return {text.data(), text.size()}; }

/// A player's WebSocket for chat and notifications.
class ChatSession : public ChatConnection, public std::enable_shared_from_this<ChatSession> {
public:
    ChatSession(Listener& listener, beast::tcp_stream stream, const FairQueue::Client& client, Id player)
        : stream(std::move(stream)), listener(listener), client(client) {
        this->player = player;
        home = client->name;
        ++listener.connections;
    }
    ~ChatSession() override {
        if (!listener.isClosing) Close(); // during a shutdown no player is notified
        client->unsentBytes -= unsentBytes;
        --listener.connections;
        listener.lastSeen = std::chrono::steady_clock::now();
    }

    void Accept(const beast::http::request<beast::http::string_body>& request) {
        beast::get_lowest_layer(stream).expires_never();
        auto timeout = beast::websocket::stream_base::timeout::suggested(beast::role_type::server);
        timeout.idle_timeout = 150s; // clients ping every 90 seconds
        stream.set_option(timeout);
        stream.read_message_max(frameLimit);
        stream.control_callback([this](beast::websocket::frame_type, beast::string_view) {
            listener.chat.CountFrame(*this); // counts pings for the rate limit; the library answers them itself
        });
        stream.async_accept(request, [self = shared_from_this()](beast::error_code error) {
            if (error) return;
            self->isOpen = true;
            self->listener.queue.Charge(*self->client, [&] { self->listener.chat.Connect(*self); });
            self->Read();
        });
    }

    void Drop() override { beast::get_lowest_layer(stream).close(); }
    void Send(std::shared_ptr<const std::string> frame) override {
        if (unsent.size() >= unsentFramesLimit || unsentBytes > unsentBytesLimit)
            return beast::get_lowest_layer(stream).cancel();
        unsentBytes += frame->size();
        client->unsentBytes += frame->size();
        unsent.push_back(std::move(frame));
        if (unsent.size() == 1) Write();
    }

private:
    void Read() {
        isReading = unsentBytes <= behindLimit; // otherwise each answer would lengthen the queue
        if (!isReading) return;
        stream.async_read_some(buffer, frameLimit, [self = shared_from_this()](beast::error_code error, std::size_t) {
            if (error) return self->Close();
            if (!self->stream.is_message_done()) return ++self->reads < maxReads ? self->Read() : self->Drop();
            self->reads = 0;
            self->listener.Enqueue(self->client, [self] { self->Receive(); });
        });
    }
    void Receive() {
        const auto bytes = buffer.cdata();
        listener.queue.Charge(
            *client, [&] { listener.chat.Receive(*this, {static_cast<const char*>(bytes.data()), bytes.size()}); });
        buffer.clear();
        Read();
    }
    void Write() {
        stream.async_write(boost::asio::buffer(*unsent.front()),
                           [self = shared_from_this()](beast::error_code error, std::size_t) {
                               if (error) return;
                               self->unsentBytes -= self->unsent.front()->size();
                               self->client->unsentBytes -= self->unsent.front()->size();
                               self->unsent.pop_front();
                               if (!self->unsent.empty()) self->Write();
                               if (!self->isReading) self->Read();
                           });
    }
    void Close() {
        if (!std::exchange(isOpen, false)) return;
        // May notify thousands of players.
        listener.queue.Charge(*client, [this] { listener.chat.Disconnect(*this); });
    }

    beast::websocket::stream<beast::tcp_stream, false> stream;
    Listener& listener;
    FairQueue::Client client;
    beast::flat_buffer buffer;
    std::list<std::shared_ptr<const std::string>> unsent; // a list, as it allocates nothing while empty
    std::size_t unsentBytes = 0;
    int reads = 0; // for the current message
    bool isOpen = false, isReading = true;
};

/// An HTTP connection. Answers its requests in order.
class HttpConnection : public std::enable_shared_from_this<HttpConnection> {
public:
    HttpConnection(Listener& listener, asio::ip::tcp::socket socket)
        : stream(std::move(socket)), delayTimer(stream.get_executor()), listener(listener) {
        buffer.reserve(32 << 10); // a board then takes few reads
        ++listener.connections;
    }
    ~HttpConnection() {
        EndTransfer();
        --listener.connections;
        listener.lastSeen = std::chrono::steady_clock::now();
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
        client = listener.queue.Find(View(parser->get()["Home"]));
        if (FairQueue::IsOverfull(client)) return Send({.status = 429}, false);
        const bool isShort = !View(parser->get().target()).starts_with("/Blob/") && !parser->chunked() &&
                             parser->content_length().value_or(0) <= shortBody;
        if (isShort) return ReadBody();
        listener.queue.AddTransfer(client, [self = shared_from_this()] {
            self->hasTransferSlot = true;
            self->ReadBody();
        });
    }

    void ReadBody() {
        // A stalled upload loses its place after this time, even if idle clients may stay for hours.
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
        const bool isSave = request.method() == http::verb::put && View(request.target()).contains("/GameSave/");
        if (!isSave || !std::exchange(listener.holdsNextSave, false)) return Answer();
        listener.held = [self = shared_from_this()](Server::Fate fate) {
            if (fate == Server::Fate::ArrivesUnanswered) Service::RunToEnd(self->Handle());
            fate == Server::Fate::Arrives ? self->Answer() : self->stream.close();
        };
    }

    Reply Handle() {
        const auto& request = parser->get();
        const std::string method(request.method_string());
        const Database& data = listener.service.GetWorld().data;
        const int before = data.WalPages();
        Reply reply = listener.service.Handle({.method = method,
                                               .target = View(request.target()),
                                               .body = request.body(),
                                               .signature = View(request["Session-Id"]),
                                               .session = View(request["Storage-Session"]),
                                               .home = client->name});
        // Charges the request for its writes during a backup: the WAL only grows then, so that any write could fill the
        // disk, not only a save.
        if (data.Pause() >= 100ms) listener.queue.AddCost(pageCost * std::max(0, data.WalPages() - before));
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
        listener.queue.Charge(*client, [&] { reply = step(); });
        if (reply.next) {
            const bool isWriting = parser->get().method() == http::verb::put;
            delayTimer.expires_after(isWriting ? listener.service.GetWorld().data.Pause() : 0ms);
            return delayTimer.async_wait(
                [self = shared_from_this(), next = std::move(reply.next)](beast::error_code error) {
                    if (!error) self->RunStep(next);
                });
        }
        const bool goesOn = parser->get().keep_alive();
        if (reply.late == 0ms) return Send(std::move(reply), goesOn);
        delayTimer.expires_after(reply.late);
        delayTimer.async_wait([self = shared_from_this(), reply = std::move(reply), goesOn](beast::error_code error) {
            if (!error) self->Send(reply, goesOn);
        });
    }

    void Upgrade(const http::request<http::string_body>& request) {
        constexpr std::string_view address = "/ws?token=";
        const std::string_view target = View(request.target());
        const auto caller = target.starts_with(address)
                                ? IdentifyPlayer(listener.service.GetWorld(), target.substr(address.size()))
                                : std::unexpected(Refusal::BadToken);
        if (!caller) return Send({.status = 403}, false);
        std::make_shared<ChatSession>(listener, std::move(stream), client, caller->player)->Accept(request);
    }

    void Send(Reply reply, bool goesOn) {
        response = {};
        response.version(11);
        response.result(unsigned(reply.status));
        response.set(http::field::content_type, reply.type);
        response.keep_alive(goesOn);
        response.body() = std::move(reply.body);
        response.prepare_payload();
        if (client) client->unsentBytes += response.body().size();
        EndTransfer(); // a slow download does not occupy it
        writing.emplace(response);
        Write(goesOn);
    }

    void Write(bool goesOn) {
        // On a slow connection the web server's buffer takes minutes to drain.
        stream.expires_after(4 * listener.options.clientTimeout);
        http::async_write_some(stream, *writing,
                               [self = shared_from_this(), goesOn](beast::error_code error, std::size_t) {
                                   if (!error && !self->writing->is_done()) return self->Write(goesOn);
                                   if (self->client) self->client->unsentBytes -= self->response.body().size();
                                   self->client.reset();
                                   std::string().swap(self->response.body()); // frees the memory of a large save
                                   if (!error && goesOn) self->Read();
                               });
    }

    beast::tcp_stream stream;
    asio::steady_timer delayTimer;
    Listener& listener;
    beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    FairQueue::Client client; ///< of the current request
    bool hasTransferSlot = false;
    http::response<http::string_body> response;
    std::optional<http::response_serializer<http::string_body>> writing;
};

} // namespace

Listener::Listener(Settings settings, Server::Options options)
    : service(std::move(settings)), chat(service.GetWorld()), options(options), context(1),
      acceptor(context, {asio::ip::address_v4::loopback(), options.port}), clock(context), afterFailure(context),
      afterDelay(context), address(fmt::format("127.0.0.1:{}", acceptor.local_endpoint().port())) {
    World& world = service.GetWorld();
    world.address = world.settings.publicName.empty() ? address : world.settings.publicName;
    world.deliver = [this](const Notice& notice) {
        // Beyond the usual rate each notification costs more than the last: a slow connection would carry nothing else.
        if (const std::size_t lately = chat.Deliver(notice))
            queue.AddCost(notificationCost * (1 + 2 * (std::max(lately, usualNews) - usualNews)));
    };
}

Listener::~Listener() {
    isClosing = true;
    queue.Close();
}

void Listener::Accept() {
    acceptor.async_accept([this](beast::error_code error, tcp::socket socket) {
        if (error == asio::error::operation_aborted) return;
        if (error) { // out of file descriptors
            if (!std::exchange(isFull, true))
                spdlog::error("nobody else gets in: {}, with {} connections", error.message(), connections);
            afterFailure.expires_after(100ms);
            return afterFailure.async_wait([this](beast::error_code ended) {
                if (!ended) Accept();
            });
        }
        beast::error_code ignored;
        socket.set_option(tcp::no_delay(true), ignored);
        socket.set_option(asio::socket_base::send_buffer_size(sendBufferSize), ignored);
        std::make_shared<HttpConnection>(*this, std::move(socket))->Read();
        Accept();
    });
}

void Listener::Enqueue(const FairQueue::Client& client, FairQueue::Work work) {
    queue.Add(client, std::move(work));
    if (!std::exchange(isRunningQueue, true))
        RunQueue(0);
    else
        afterDelay.cancel(); // runs the queue now if it waits for a delayed client address
}

void Listener::RunQueue(int rounds) {
    asio::post(context, [this, rounds] {
        if (rounds > 0) return RunQueue(rounds - 1);
        const auto delay = queue.RunNext();
        isRunningQueue = delay.has_value();
        if (!delay) return;
        if (*delay <= 0s) return RunQueue(3);
        afterDelay.expires_after(*delay);
        afterDelay.async_wait([this](beast::error_code) { RunQueue(0); });
    });
}

void Listener::Tick() {
    clock.expires_after(options.second);
    clock.async_wait([this](beast::error_code error) {
        if (error) return;
        service.HandleDownTime();
        service.RunMaintenance();
        queue.Tick();
        const auto now = std::chrono::steady_clock::now();
        if (options.idle > 0s && connections == 0 && now - lastSeen > options.idle) return context.stop();
        if (now - lastMinuteTick > 60 * options.second) {
            lastMinuteTick = now;
            isFull = false;
            service.RunComputerPlayers();
        }
        Tick();
    });
}

Server::Server(Settings settings, Options options) {
    try {
        listener = std::make_shared<Listener>(settings, options);
    } catch (const DamagedData&) { // opening it again repairs it
        listener = std::make_shared<Listener>(std::move(settings), options);
    }
}

Server::~Server() = default;

const std::string& Server::Address() const { return listener->address; }

void Server::Run() {
    listener->Accept();
    listener->Tick();
    listener->context.run();
}

void Server::Do(const std::function<void(Service&)>& work) {
    std::packaged_task<void()> task([&] { work(listener->service); });
    asio::post(listener->context, [&] { task(); });
    task.get_future().get();
}

void Server::CloseWebSockets() {
    Do([&](Service&) { listener->chat.DropAll(); });
}

void Server::HoldNextSave() {
    Do([&](Service&) { listener->holdsNextSave = true; });
}

bool Server::IsHolding() {
    bool isHolding = false;
    Do([&](Service&) { isHolding = bool(listener->held); });
    return isHolding;
}

void Server::LetGo(Fate fate) {
    Do([&](Service&) {
        listener->holdsNextSave = false;
        if (const auto held = std::exchange(listener->held, {})) held(fate);
    });
}

void Server::Stop() { listener->context.stop(); }

} // namespace backend
