#include "backend/FairQueue.h"

#include <algorithm>
#include <ctime>
#include <ranges>

namespace backend {

using namespace std::chrono_literals;

namespace {

/// If more than this number of bytes waits to be sent to a client address, its further requests are delayed. Normal
/// clients never reach this limit, since the web server in front of the service takes the answers at once and buffers
/// them.
constexpr std::size_t unsentLimit = 16 << 20;
/// Maximum open requests and WebSockets per client address. Normally, the web server's own limit applies first, since
/// it is lower.
constexpr int maxOpenRequests = 1000;
/// Maximum cost that a request is charged for later work, such as notifications. Without this limit, a player with
/// thousands of followers could be blocked, since each follower gets a notification.
constexpr auto maxLaterCost = 200ms;

FairQueue::Clock::duration ThreadCpuTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

} // namespace

ClientAddress::Clock::duration ClientAddress::TransferDelay(Clock::time_point now) const {
    if (name.empty()) return 0s;
    return std::max<Clock::duration>(paidOffAt - now - 4s, unsentBytes > unsentLimit ? 100ms : 0ms);
}

ClientAddress::Clock::duration ClientAddress::RequestDelay(Clock::time_point now) const {
    return name.empty() ? 0s : std::max(TransferDelay(now), othersTurnEnd - now);
}

FairQueue::ClientAddressPtr FairQueue::GetClientAddress(std::string_view address) {
    const auto found = clients.find(address);
    if (found != clients.end()) return found->second;
    return clients.emplace(address, std::make_shared<ClientAddress>(std::string(address))).first->second;
}

bool FairQueue::HasTooManyRequests(const ClientAddressPtr& client) {
    return !client->name.empty() && client.use_count() > maxOpenRequests;
}

void FairQueue::Append(Entries& entries, const ClientAddressPtr& client, Work work) {
    auto entry = std::ranges::find(entries, client, &Entry::client);
    if (entry == entries.end()) entry = entries.insert(entry, {client, {}});
    entry->works.push_back(std::move(work));
}

FairQueue::Work FairQueue::TakeNext(Entries& entries,
                                    const std::function<Clock::duration(const ClientAddress&)>& delay) {
    auto next = entries.end();
    for (auto entry = entries.begin(); entry != entries.end(); ++entry)
        if ((next == entries.end() || entry->client->recentCpuTime < next->client->recentCpuTime) &&
            delay(*entry->client) <= 0s)
            next = entry;
    if (next == entries.end()) return {};
    Work work = std::move(next->works.front());
    next->works.pop_front();
    // Moves the entry to the end, so that client addresses with equal CPU time take turns.
    std::rotate(next, next + 1, entries.end());
    if (entries.back().works.empty()) entries.pop_back();
    return work;
}

void FairQueue::Add(const ClientAddressPtr& client, Work work) { Append(requests, client, std::move(work)); }

std::optional<FairQueue::Clock::duration> FairQueue::RunNext() {
    const auto delay = [time = now()](const ClientAddress& client) { return client.RequestDelay(time); };
    const Work work = TakeNext(requests, delay);
    if (work) work();
    if (requests.empty()) return {};
    if (work) return 0s;
    return std::ranges::min(requests | std::views::transform([&](const Entry& entry) { return delay(*entry.client); }));
}

void FairQueue::AddTransfer(const ClientAddressPtr& client, Work beginTransfer) {
    Append(transfers, client, std::move(beginTransfer));
    BeginTransfers();
}

void FairQueue::EndTransfer() {
    ++freeTransferSlots;
    BeginTransfers();
}

void FairQueue::BeginTransfers() {
    while (freeTransferSlots > 0 && !isClosed) {
        const Work beginTransfer =
            TakeNext(transfers, [time = now()](const ClientAddress& client) { return client.TransferDelay(time); });
        if (!beginTransfer) return;
        --freeTransferSlots;
        beginTransfer();
    }
}

void FairQueue::RunAndCharge(ClientAddress& client, const Work& work) {
    const auto cpuTimeBefore = ThreadCpuTime();
    laterCost = {};
    work();
    const auto cost = ThreadCpuTime() - cpuTimeBefore + std::min<Clock::duration>(laterCost, maxLaterCost);
    client.paidOffAt = std::max(client.paidOffAt, now()) + 4 * cost;
    client.recentCpuTime += cost;
    if (cost > 5ms) client.othersTurnEnd = now() + cost;
}

void FairQueue::Tick() {
    std::erase_if(clients, [&](const auto& entry) {
        ClientAddress& client = *entry.second;
        client.recentCpuTime -= client.recentCpuTime / 10;
        return entry.second.use_count() == 1 && client.paidOffAt < now() && client.recentCpuTime < 1ms;
    });
    BeginTransfers(); // the delay of some client addresses may be over
}

void FairQueue::Close() {
    isClosed = true;
    requests.clear();
    transfers.clear();
}

} // namespace backend
