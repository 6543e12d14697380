#pragma once

#include "platform/net/HttpClient.h"
#include "platform/scene/Signal.h"

#include <string>

namespace platform {

/// A line to a server on which both sides speak when they like, in texts. Whatever goes wrong ends it; whoever still
/// needs one makes a new one. All of it happens on the main thread, while the owner calls Update.
class WebSocket : public Object {
public:
    enum class State { Connecting, Open, Closing, Closed };
    static constexpr int Normal = 1000, Abnormal = 1006; ///< how lines end mostly; the server may give other codes

    /// Begins at once. "ws://" or "wss://"; throws for any other address. Made with std::make_shared.
    explicit WebSocket(const std::string& url, NamedTexts headers = {});
    ~WebSocket() override;

    /// In every frame: takes what has come. The patience is for runs without a screen, whose frames take next to no
    /// time: how long this one waits for something to come.
    void Update(std::chrono::milliseconds patience = {});
    /// Texts arrive in the order in which they were sent.
    void Send(std::string text);
    void Close();
    State GetState() const;

    Signal<> opened;
    Signal<const std::string&> received;
    Signal<const std::string&> failed; ///< why, before the line ends; without its address, which may hold a token
    Signal<int> closed;                ///< with the close code; once, also for a line that never opened

private:
    struct Line;
    template <class Stream> struct LineOf;
    struct Events;
    std::unique_ptr<Events> events; // ends after the line, and lets go of all that still waits for it
    std::shared_ptr<Line> line;
};

} // namespace platform
