#include "backend/ChatSession.h"

#include <boost/beast/websocket.hpp>

namespace backend {

namespace beast = boost::beast;
using namespace std::chrono_literals;

namespace {

constexpr std::size_t frameLimit = 64 << 10;
/// Maximum number of reads for one message, so that a client that sends a message byte by byte does not delay the
/// others.
constexpr int maxReads = 200;
/// Maximum number of frames and bytes that wait for a client; beyond it, the connection is closed.
constexpr std::size_t unsentFramesLimit = 1000, unsentBytesLimit = 4 << 20;
/// While more than this number of bytes wait to be sent to the client, the service reads no new messages from it.
constexpr std::size_t maxUnsentBytesToRead = 32 << 10;

class ChatSession : public ChatConnection, public std::enable_shared_from_this<ChatSession> {
public:
    ChatSession(Listener& listener, beast::tcp_stream stream, const FairQueue::ClientAddressPtr& client, Id player)
        : stream(std::move(stream)), listener(listener), client(client) {
        this->player = player;
        clientAddress = client->name;
        ++listener.connections;
    }
    ~ChatSession() override {
        if (!listener.isClosing) Close(); // during a shutdown, the other players are not notified
        client->unsentBytes -= unsentBytes;
        --listener.connections;
        listener.lastDisconnect = std::chrono::steady_clock::now();
    }

    void Accept(const beast::http::request<beast::http::string_body>& request) {
        beast::get_lowest_layer(stream).expires_never();
        auto timeout = beast::websocket::stream_base::timeout::suggested(beast::role_type::server);
        timeout.idle_timeout = std::chrono::seconds(Limits::ChatTimeoutSeconds);
        stream.set_option(timeout);
        stream.read_message_max(frameLimit);
        stream.control_callback([this](beast::websocket::frame_type, beast::string_view) {
            listener.chat.CountFrame(*this); // counts pings for the rate limit; the library answers them itself
        });
        stream.async_accept(request, [self = shared_from_this()](beast::error_code error) {
            if (error) return;
            self->isOpen = true;
            self->listener.queue.RunAndCharge(*self->client, [&] { self->listener.chat.Connect(*self); });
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
        // Reads no more requests while many answers wait for the client to read them.
        isReading = unsentBytes <= maxUnsentBytesToRead;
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
        listener.queue.RunAndCharge(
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
        // Disconnect may notify thousands of players, so its CPU time counts towards the client's rate limit.
        listener.queue.RunAndCharge(*client, [this] { listener.chat.Disconnect(*this); });
    }

    beast::websocket::stream<beast::tcp_stream, false> stream;
    Listener& listener;
    FairQueue::ClientAddressPtr client;
    beast::flat_buffer buffer;
    std::list<std::shared_ptr<const std::string>> unsent; // a std::list, since it allocates no memory while it is empty
    std::size_t unsentBytes = 0;
    int reads = 0; // reads so far for the current message; at `maxReads`, the client is disconnected
    bool isOpen = false, isReading = true;
};

} // namespace

void StartChatSession(Listener& listener, beast::tcp_stream stream, const FairQueue::ClientAddressPtr& client,
                      Id player, const beast::http::request<beast::http::string_body>& request) {
    std::make_shared<ChatSession>(listener, std::move(stream), client, player)->Accept(request);
}

} // namespace backend
