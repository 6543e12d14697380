#pragma once

#include <chrono>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace backend {

/// All clients behind one IP address, perhaps a whole school. They share a rate limit.
class ClientAddress {
public:
    using Clock = std::chrono::steady_clock;

    explicit ClientAddress(std::string name) : name(std::move(name)) {}

    /// The address that the web server reports. If it is empty, the address is unknown and has no rate limit.
    const std::string name;
    std::size_t unsentBytes = 0; ///< bytes of answers and notifications that are not sent yet

private:
    friend class FairQueue;
    /// Returns how long the rate limit delays the next transfer of a large body; 0 or less if it does not.
    Clock::duration TransferDelay(Clock::time_point now) const;
    /// Returns how long the rate limit delays the next small request; 0 or less if it does not.
    Clock::duration RequestDelay(Clock::time_point now) const;

    /// Each request of this address moves this time ahead by four times the CPU time that it has used. While this time
    /// is more than 4 seconds in the future, the address has to wait.
    Clock::time_point paidOffAt;
    /// After a slow request, further small requests of this address wait until this time, so that others come first.
    Clock::time_point othersTurnEnd;
    Clock::duration recentCpuTime{}; ///< recent CPU time; decays by a tenth each second
};

/// Shares the service's CPU time among client addresses, so that an address with many requests delays only itself.
class FairQueue {
public:
    using Clock = ClientAddress::Clock;
    using ClientAddressPtr = std::shared_ptr<ClientAddress>;
    using Work = std::function<void()>;

    /// Tests pass a clock of their own.
    explicit FairQueue(std::function<Clock::time_point()> now = Clock::now) : now(std::move(now)) {}

    ClientAddressPtr GetClientAddress(std::string_view address);
    /// Whether the address has too many open requests and WebSockets.
    static bool HasTooManyRequests(const ClientAddressPtr& client);

    /// Queues a small request or a chat message.
    void Add(const ClientAddressPtr& client, Work work);
    /// Runs the next queued work, unless the rate limit delays all of it. Returns how long to wait before the next
    /// call; none if the queue is empty.
    std::optional<Clock::duration> RunNext();

    /// Queues the transfer of a large body. The number of simultaneous transfers is limited, so call EndTransfer when
    /// it ends.
    void AddTransfer(const ClientAddressPtr& client, Work beginTransfer);
    void EndTransfer();

    /// Runs `work` at once, and charges its CPU time to the client address.
    void RunAndCharge(ClientAddress& client, const Work& work);
    /// Adds costs that the running work will cause later, such as the requests of clients that it notifies.
    void AddCost(Clock::duration cost) { laterCost += cost; }

    /// Reduces the recent CPU time of all addresses, and begins transfers whose delay is over. Must be called each
    /// second.
    void Tick();
    /// Drops all queued work, and begins no more transfers.
    void Close();

private:
    /// The queued work of one client address.
    struct Entry {
        ClientAddressPtr client;
        std::deque<Work> works;
    };
    using Entries = std::vector<Entry>;
    static void Append(Entries& entries, const ClientAddressPtr& client, Work work);
    /// Removes and returns the next work. Clients that have recently used the least CPU time come first. Returns an
    /// empty function if the queue is empty or the rate limit delays all work.
    static Work TakeNext(Entries& entries, const std::function<Clock::duration(const ClientAddress&)>& delay);
    void BeginTransfers();

    std::function<Clock::time_point()> now;
    std::map<std::string, ClientAddressPtr, std::less<>> clients; ///< by address; unused addresses are removed
    Entries requests, transfers;
    int freeTransferSlots = 4;
    Clock::duration laterCost{};
    bool isClosed = false;
};

} // namespace backend
