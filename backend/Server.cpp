#include "backend/Server.h"

#include "backend/ChatHub.h"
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

namespace {

constexpr std::size_t bodyLimit = 17 << 20, frameLimit = 64 << 10, shortBody = 64 << 10;
/// Maximum reads per WebSocket message: one that arrives byte by byte would delay other clients.
constexpr int mostPieces = 200;
/// Maximum frames and bytes queued for a client that does not read. Beyond that the connection is dropped.
constexpr std::size_t waitingLimit = 1000, waitingBytesLimit = 4 << 20;
/// Queued bytes above which the client's own messages are not read.
constexpr std::size_t behindLimit = 32 << 10;
/// Unsent response bytes per client address above which its requests are delayed. The web server buffers what honest
/// clients request.
constexpr std::size_t untakenLimit = 16 << 20;
/// The socket's send buffer, in bytes: bounds the kernel's memory for many slow clients.
constexpr int systemsShare = 128 << 10;

std::string_view View(boost::core::string_view text) { return {text.data(), text.size()}; }

using Clock = std::chrono::steady_clock;

/// Estimated cost of the notifications that the current request causes, as each notified client sends a request in
/// return. Thousands of strangers may follow one player, who is charged for `mostCaused` only.
thread_local Clock::duration caused{};
constexpr auto toAnswerOne = 1ms, mostCaused = 200ms;
/// Estimated cost of a page written to a WAL that is already long.
constexpr auto toWriteOne = 1ms;

/// Returns this thread's CPU time.
Clock::duration ThreadCpuTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

/// The rate limit for all clients behind one address, perhaps a whole school: a burst of one second of CPU time, then
/// 25 %.
struct Home {
    std::string name;             ///< the address, as the web server reports it; empty: unknown, not limited
    Clock::time_point rested;     ///< when the used CPU time is paid off
    Clock::time_point othersTurn; ///< others go first until then, after a slow request such as a password check
    Clock::duration lately{};     ///< recent CPU time; decays by a tenth each second
    std::deque<std::function<void()>> saves; ///< queued transfers of saves and other large bodies
    std::deque<std::function<void()>> asked; ///< queued small requests
    std::size_t untaken = 0;                 ///< response bytes that are not sent yet

    Clock::duration Pause() const {
        if (name.empty()) return 0s;
        return std::max<Clock::duration>(rested - Clock::now() - 4s, untaken > untakenLimit ? 100ms : 0ms);
    }
    Clock::duration Wait() const { return name.empty() ? 0s : std::max(Pause(), othersTurn - Clock::now()); }
    template <class Work> auto Take(const Work& work) {
        const auto before = ThreadCpuTime();
        caused = {};
        auto done = work();
        const auto took = ThreadCpuTime() - before + std::min<Clock::duration>(caused, mostCaused);
        rested = std::max(rested, Clock::now()) + 4 * took;
        lately += took;
        if (took > 5ms) othersTurn = Clock::now() + took;
        return done;
    }
};
/// Maximum open requests and WebSockets per client address. The web server's own limit is lower.
constexpr int mostOfHome = 1000;

} // namespace

struct Server::Listener {
    Listener(Settings settings, Options options)
        : service(std::move(settings)), chat(service.GetWorld()), options(options), context(1),
          acceptor(context, {asio::ip::address_v4::loopback(), options.port}), clock(context), afterFailure(context),
          address(fmt::format("127.0.0.1:{}", acceptor.local_endpoint().port())) {
        World& world = service.GetWorld();
        world.address = world.settings.publicName.empty() ? address : world.settings.publicName;
        world.deliver = [this](const Notice& notice) {
            // Beyond the usual rate each notification costs more than the last: a slow connection would carry nothing
            // else.
            if (const std::size_t lately = chat.Deliver(notice))
                caused += toAnswerOne * (1 + 2 * (std::max(lately, usualNews) - usualNews));
        };
    }
    ~Listener() {
        isClosing = true;
        for (const auto& [name, home] : homes) {
            home->saves.clear();
            home->asked.clear();
        }
    }

    void Accept();
    void Tick();
    std::shared_ptr<Home> FindHome(std::string_view name);
    /// Starts queued transfers of large bodies, a few at a time. The web server buffers the others.
    void BeginSaves();
    /// Queues a small request. The client address with the least recent CPU time goes first, so that a busy one delays
    /// only itself.
    void Ask(const std::shared_ptr<Home>& home, std::function<void()> work);
    void AnswerNext();
    /// Answers after `steps` rounds of the event loop, in which new requests are read.
    void AnswerSoon(int steps);

    // Declared before the context, whose open connections use them until it is destroyed.
    Service service;
    ChatHub chat;
    Options options;
    int connections = 0;
    bool isClosing = false;
    std::map<std::string, std::shared_ptr<Home>> homes; ///< by client address; unused ones are dropped
    int freeTransferSlots = 4;
    std::vector<std::shared_ptr<Home>> askers; ///< client addresses with queued small requests
    bool isAnswering = false;
    std::chrono::steady_clock::time_point lastSeen = std::chrono::steady_clock::now(), lastMinuteTick = lastSeen;
    asio::io_context context;
    tcp::acceptor acceptor;
    asio::steady_timer clock, afterFailure;
    const std::string address;
    bool isFull = false; ///< accepting failed, and was logged within the last minute
    bool holdsNextSave = false;
    std::function<void(Fate)> held; ///< completes the save that HoldNextSave held back
};

namespace {

/// A player's WebSocket for chat and notifications.
template <class Listener> class WebSocketSession : public ChatConnection,
                                                   public std::enable_shared_from_this<WebSocketSession<Listener>> {
public:
    WebSocketSession(beast::tcp_stream stream, Listener& listener, std::shared_ptr<Home> from, Id player)
        : stream(std::move(stream)), listener(listener), place(std::move(from)), rest(listener.context) {
        this->player = player;
        home = place->name;
        ++listener.connections;
    }
    ~WebSocketSession() override {
        if (!listener.isClosing) Close(); // during a shutdown no player is notified
        place->untaken -= behind;
        --listener.connections;
        listener.lastSeen = std::chrono::steady_clock::now();
    }

    void Accept(const http::request<http::string_body>& request) {
        beast::get_lowest_layer(stream).expires_never();
        auto timeout = beast::websocket::stream_base::timeout::suggested(beast::role_type::server);
        timeout.idle_timeout = std::chrono::seconds(Limits::ChatTimeout);
        stream.set_option(timeout);
        stream.read_message_max(frameLimit);
        stream.control_callback([this](beast::websocket::frame_type, beast::string_view) {
            listener.chat.CountFrame(*this); // counts pings for the rate limit; the library answers them itself
        });
        stream.async_accept(request, [self = this->shared_from_this()](beast::error_code error) {
            if (error) return;
            self->isOpen = true;
            self->place->Take([&] {
                self->listener.chat.Connect(*self);
                return true;
            });
            self->Read();
        });
    }

    void Drop() override { beast::get_lowest_layer(stream).close(); }
    void Send(std::shared_ptr<const std::string> frame) override {
        if (waiting.size() >= waitingLimit || behind > waitingBytesLimit)
            return beast::get_lowest_layer(stream).cancel();
        behind += frame->size();
        place->untaken += frame->size();
        waiting.push_back(std::move(frame));
        if (waiting.size() == 1) Write();
    }

private:
    void Read() {
        isHeard = behind <= behindLimit; // otherwise each answer would lengthen the queue
        if (!isHeard) return;
        stream.async_read_some(buffer, frameLimit,
                               [self = this->shared_from_this()](beast::error_code error, std::size_t) {
                                   if (error) return self->Close();
                                   if (!self->stream.is_message_done())
                                       return ++self->pieces < mostPieces ? self->Read() : self->Drop();
                                   self->pieces = 0;
                                   self->Hear();
                               });
    }
    void Hear() {
        listener.Ask(place, [self = this->shared_from_this()] { self->Listen(); });
    }
    void Listen() {
        if (const auto pause = place->Wait(); pause > 0s) {
            rest.expires_after(pause);
            return rest.async_wait([self = this->shared_from_this()](beast::error_code error) {
                if (!error) self->Hear();
            });
        }
        const auto bytes = buffer.cdata();
        place->Take([&] {
            listener.chat.Receive(*this, {static_cast<const char*>(bytes.data()), bytes.size()});
            return true;
        });
        buffer.clear();
        Read();
    }
    void Write() {
        stream.async_write(asio::buffer(*waiting.front()),
                           [self = this->shared_from_this()](beast::error_code error, std::size_t) {
                               if (error) return;
                               self->behind -= self->waiting.front()->size();
                               self->place->untaken -= self->waiting.front()->size();
                               self->waiting.pop_front();
                               if (!self->waiting.empty()) self->Write();
                               if (!self->isHeard) self->Read();
                           });
    }
    void Close() {
        if (!std::exchange(isOpen, false)) return;
        place->Take([this] { // may notify thousands of players
            listener.chat.Disconnect(*this);
            return true;
        });
    }

    beast::websocket::stream<beast::tcp_stream, false> stream;
    Listener& listener;
    std::shared_ptr<Home> place;
    asio::steady_timer rest;
    beast::flat_buffer buffer;
    std::list<std::shared_ptr<const std::string>> waiting; // a list, as it allocates nothing while empty
    std::size_t behind = 0;                                // bytes in `waiting`
    int pieces = 0;                                        // reads so far for the current message
    bool isOpen = false, isHeard = true;
};

/// An HTTP connection. Answers its requests in order.
template <class Listener> class Connection : public std::enable_shared_from_this<Connection<Listener>> {
public:
    Connection(tcp::socket socket, Listener& listener)
        : stream(std::move(socket)), delayTimer(stream.get_executor()), listener(listener) {
        buffer.reserve(32 << 10); // a board then takes few reads
        ++listener.connections;
    }
    ~Connection() {
        GivePlaceBack();
        --listener.connections;
        listener.lastSeen = std::chrono::steady_clock::now();
    }

    void Read() {
        stream.expires_after(listener.options.clientTimeout);
        parser.emplace();
        parser->body_limit(bodyLimit);
        http::async_read_header(
            stream, buffer, *parser,
            [self = this->shared_from_this()](beast::error_code error, std::size_t) { self->OnHeader(error); });
    }

private:
    void OnHeader(beast::error_code error) {
        if (error) return OnRead(error);
        home = listener.FindHome(View(parser->get()["Home"]));
        if (!home->name.empty() && home.use_count() > mostOfHome) return Send({.status = 429}, false);
        const bool isShort = !View(parser->get().target()).starts_with("/Blob/") && !parser->chunked() &&
                             parser->content_length().value_or(0) <= shortBody;
        if (isShort) return ReadBody();
        home->saves.push_back([self = this->shared_from_this()] {
            self->hasTransferSlot = true;
            self->ReadBody();
        });
        listener.BeginSaves();
    }

    void ReadBody() {
        // A stalled upload loses its place after this time, even if idle clients may stay for hours.
        stream.expires_after(hasTransferSlot ? std::min<std::chrono::milliseconds>(listener.options.clientTimeout, 150s)
                                             : listener.options.clientTimeout);
        http::async_read(
            stream, buffer, *parser,
            [self = this->shared_from_this()](beast::error_code error, std::size_t) { self->OnRead(error); });
    }

    void GivePlaceBack() {
        if (!std::exchange(hasTransferSlot, false)) return;
        ++listener.freeTransferSlots;
        listener.BeginSaves();
    }

    void OnRead(beast::error_code error) {
        if (error == http::error::body_limit) return Send({.status = 413}, false);
        if (error) return;
        const auto& request = parser->get();
        const bool isSave = request.method() == http::verb::put && View(request.target()).contains("/GameSave/");
        if (!isSave || !std::exchange(listener.holdsNextSave, false)) return Answer();
        listener.held = [self = this->shared_from_this()](Server::Fate fate) {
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
                                               .home = home->name});
        // Charges the request for its writes during a backup: the WAL only grows then, so that any write could fill the
        // disk, not only a save.
        if (data.Pause() >= 100ms) caused += toWriteOne * std::max(0, data.WalPages() - before);
        return reply;
    }

    void Answer() {
        if (hasTransferSlot) return GoOn(home->Take([this] { return Handle(); }));
        listener.Ask(home, [self = this->shared_from_this()] { self->AnswerUnlessHomeRests(); });
    }

    void AnswerUnlessHomeRests() {
        const auto pause = home->Wait();
        if (pause <= 0s && beast::websocket::is_upgrade(parser->get())) return Upgrade(parser->get());
        if (pause <= 0s) return GoOn(home->Take([this] { return Handle(); }));
        delayTimer.expires_after(pause);
        delayTimer.async_wait([self = this->shared_from_this()](beast::error_code error) {
            if (!error) self->Answer();
        });
    }

    void GoOn(Reply reply) {
        if (reply.next) {
            const bool isWriting = parser->get().method() == http::verb::put;
            delayTimer.expires_after(isWriting ? listener.service.GetWorld().data.Pause() : 0ms);
            return delayTimer.async_wait(
                [self = this->shared_from_this(), next = std::move(reply.next)](beast::error_code error) {
                    if (!error) self->GoOn(self->home->Take(next));
                });
        }
        const bool goesOn = parser->get().keep_alive();
        if (reply.late == 0ms) return Send(std::move(reply), goesOn);
        delayTimer.expires_after(reply.late);
        delayTimer.async_wait(
            [self = this->shared_from_this(), reply = std::move(reply), goesOn](beast::error_code error) {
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
        std::make_shared<WebSocketSession<Listener>>(std::move(stream), listener, home, caller->player)
            ->Accept(request);
    }

    void Send(Reply reply, bool goesOn) {
        response = {};
        response.version(11);
        response.result(unsigned(reply.status));
        response.set(http::field::content_type, reply.type);
        response.keep_alive(goesOn);
        response.body() = std::move(reply.body);
        response.prepare_payload();
        if (home) home->untaken += response.body().size();
        GivePlaceBack(); // a slow download does not occupy it
        writing.emplace(response);
        Write(goesOn);
    }

    void Write(bool goesOn) {
        // On a slow connection the web server's buffer takes minutes to drain.
        stream.expires_after(4 * listener.options.clientTimeout);
        http::async_write_some(stream, *writing,
                               [self = this->shared_from_this(), goesOn](beast::error_code error, std::size_t) {
                                   if (!error && !self->writing->is_done()) return self->Write(goesOn);
                                   if (self->home) self->home->untaken -= self->response.body().size();
                                   self->home.reset();
                                   std::string().swap(self->response.body()); // frees the memory of a large save
                                   if (!error && goesOn) self->Read();
                               });
    }

    beast::tcp_stream stream;
    asio::steady_timer delayTimer;
    Listener& listener;
    beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    std::shared_ptr<Home> home;   ///< client address of the current request
    bool hasTransferSlot = false; ///< occupies one of `freeTransferSlots`
    http::response<http::string_body> response;
    std::optional<http::response_serializer<http::string_body>> writing;
};

} // namespace

void Server::Listener::Accept() {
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
        socket.set_option(asio::socket_base::send_buffer_size(systemsShare), ignored);
        std::make_shared<Connection<Listener>>(std::move(socket), *this)->Read();
        Accept();
    });
}

std::shared_ptr<Home> Server::Listener::FindHome(std::string_view name) {
    std::shared_ptr<Home>& home = homes[std::string(name)];
    if (!home) home = std::make_shared<Home>(std::string(name));
    return home;
}

void Server::Listener::BeginSaves() {
    while (freeTransferSlots > 0 && !isClosing) {
        std::shared_ptr<Home> next; // the client address with the least recent CPU time
        for (const auto& [name, home] : homes)
            if (!home->saves.empty() && home->Pause() <= 0s && (!next || home->lately < next->lately)) next = home;
        if (!next) return;
        const auto begin = std::move(next->saves.front());
        next->saves.pop_front();
        --freeTransferSlots;
        begin();
    }
}

void Server::Listener::Ask(const std::shared_ptr<Home>& home, std::function<void()> work) {
    if (isClosing) return;
    home->asked.push_back(std::move(work));
    if (home->asked.size() > 1) return;
    askers.push_back(home);
    if (!std::exchange(isAnswering, true)) AnswerSoon(0);
}

void Server::Listener::AnswerSoon(int steps) {
    asio::post(context, [this, steps] { steps > 0 ? AnswerSoon(steps - 1) : AnswerNext(); });
}

void Server::Listener::AnswerNext() {
    const auto next = std::ranges::min_element(askers, {}, [](const auto& home) { return home->lately; });
    const std::shared_ptr<Home> home = *next;
    const auto work = std::move(home->asked.front());
    home->asked.pop_front();
    askers.erase(next);
    if (!home->asked.empty()) askers.push_back(home); // after others with equal CPU time
    work();
    isAnswering = !askers.empty();
    if (isAnswering) AnswerSoon(3);
}

void Server::Listener::Tick() {
    clock.expires_after(options.second);
    clock.async_wait([this](beast::error_code error) {
        if (error) return;
        service.HandleDownTime();
        service.RunMaintenance();
        std::erase_if(homes, [](const auto& entry) {
            Home& home = *entry.second;
            home.lately -= home.lately / 10;
            return entry.second.use_count() == 1 && home.rested < Clock::now() && home.lately < 1ms;
        });
        BeginSaves(); // for client addresses whose pause is over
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
