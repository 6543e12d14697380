#pragma once

#include "backend/Service.h"

#include <chrono>
#include <memory>

namespace backend {

/// Brings the service to a port of this machine.
class Server {
public:
    struct Options {
        unsigned short port = 0;           ///< 0: any free one
        std::chrono::milliseconds idle{0}; ///< ends by itself so long after the last client has gone; 0: never
        std::chrono::milliseconds patience{150'000}; ///< with a client who neither asks nor takes his answer
        std::chrono::milliseconds second{1'000};     ///< shorter in tests: what is due each second and minute
    };

    Server(Settings settings, Options options);
    ~Server();

    /// "127.0.0.1:1234"
    const std::string& Address() const;
    /// Answers until it is stopped, all on the calling thread.
    void Run();
    /// From any thread.
    void Stop();
    /// Does it on the service's thread and waits for it; for tests.
    void Do(const std::function<void(Service&)>& work);
    /// As when the network is gone for a moment: every player has to connect again.
    void DropConversations();

    /// The next save that somebody sends is on its way until it is let go; for tests.
    void HoldNextSave();
    bool IsHolding();
    enum class Fate { Arrives, ArrivesUnanswered, IsLost };
    void LetGo(Fate fate);

private:
    struct Listener;
    std::shared_ptr<Listener> listener;
};

} // namespace backend
