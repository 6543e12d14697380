#pragma once

#include "backend/Service.h"

#include <chrono>
#include <memory>

namespace backend {

struct Listener;

/// Serves HTTP and WebSockets on a local port.
class Server {
public:
    struct Options {
        unsigned short port = 0;                          ///< 0: any free one
        std::chrono::milliseconds idleTimeout{0};         ///< exits after this time without clients; 0: never
        std::chrono::milliseconds clientTimeout{150'000}; ///< timeout for clients that neither send nor read
        std::chrono::milliseconds tick{1'000};            ///< how often periodic work runs; shorter in tests
    };

    Server(Settings settings, Options options);
    ~Server();

    /// The local address, such as "127.0.0.1:1234".
    const std::string& Address() const;
    /// Serves on the calling thread until Stop.
    void Run();
    /// Ends Run(). May be called from any thread.
    void Stop();
    /// Runs `work` on the server's thread and waits for it; for tests.
    void Do(const std::function<void(Service&)>& work);
    /// Closes all WebSockets, as a brief network failure would.
    void CloseWebSockets();

    /// Holds back the next uploaded save until ReleaseHeldSave; for tests.
    void HoldNextSave();
    bool IsHoldingSave();
    enum class Fate { Arrives, ArrivesUnanswered, IsLost };
    void ReleaseHeldSave(Fate fate);

private:
    std::shared_ptr<Listener> listener;
};

} // namespace backend
