#pragma once

#include "platform/net/HttpClient.h"
#include "platform/scene/Signal.h"

#include <string>

namespace platform {

/// A connection to a server. It works only while its owner calls Update on the main thread.
class WebSocket : public Object {
public:
    enum class State { Connecting, Open, Closing, Closed };
    static constexpr int Normal = 1000, Abnormal = 1006; ///< common close codes; the server may send others

    /// Connects at once. Throws unless the URL begins with "ws://" or "wss://". Create with std::make_shared.
    explicit WebSocket(const std::string& url, NameValuePairs headers = {});
    ~WebSocket() override;

    /// Handles events of the connection, such as received texts. Call this in every frame. If there are no events,
    /// waits for one, but not longer than `maxWait`.
    void Update(std::chrono::milliseconds maxWait = {});
    /// Sends a text as soon as the connection is open. If it is already closing or closed, drops the text. Texts arrive
    /// in the order in which they were sent.
    void Send(std::string text);
    void Close();
    State GetState() const;

    Signal<> opened;
    Signal<const std::string&> received;
    Signal<const std::string&> failed; ///< the error, sent before `closed`; without the URL, which may contain a token
    Signal<int> closed;                ///< the close code; sent once, even if the connection never opened

private:
    struct Connection;
    template <class Stream> struct StreamConnection;
    struct EventLoop;
    // Declared first, so that it outlives `connection`, whose handlers refer to it.
    std::unique_ptr<EventLoop> eventLoop;
    std::shared_ptr<Connection> connection;
};

} // namespace platform
