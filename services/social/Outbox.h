#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/TaskLock.h"
#include "platform/scene/Signal.h"

#include <deque>
#include <filesystem>
#include <fstream>

namespace client {

/// A request that must reach the service, even if that takes days.
struct OutboxRequest {
    std::string Action, SubAction; // "Event", "IncrementScore"
    json::object Members;
    std::int64_t Amount = 0; // points that were earned
    /// Identifies points, so that the service counts them only once if they are sent repeatedly. Points without a name
    /// may be merged with later ones.
    std::string Name = {};
};

/// A persistent queue of requests. Each stays on the device until the service has answered, even if the game exits
/// meanwhile.
class Outbox : public platform::Object {
public:
    /// Handles a successful answer of the service, for example by granting a reward. Features register their handlers
    /// by action, such as "Team/ClickRequest". The request leaves the queue only after the handler has succeeded. If
    /// the game exits before that, it sends the request again.
    using ResponseHandler = std::function<platform::Task<bool>(OutboxRequest request, ServiceResponse answer)>;
    static inline std::map<std::string, ResponseHandler> ResponseHandlers;

    using Post = std::function<platform::Task<ServiceResponse>(const OutboxRequest& request)>;
    /// With an empty path, the queue is not persistent.
    Outbox(std::filesystem::path path, Post post);

    /// Stores the request before it returns, and sends it soon.
    void Add(OutboxRequest request);
    const std::deque<OutboxRequest>& PendingRequests() const { return pending; }
    /// Sends all waiting requests. Returns whether none is left; leaderboards and prizes are only up to date then.
    platform::Task<bool> SendPending();
    /// Emitted for each answer, including refusals.
    platform::Signal<const OutboxRequest&, const ServiceResponse&> answered;

private:
    void MarkAnswered(const OutboxRequest& request);
    void Write(const std::string& line);
    platform::Task<void> SendSoon();

    std::filesystem::path path;
    std::ofstream file; // one line for each request, and another when it is answered
    Post post;
    std::deque<OutboxRequest> pending;
    std::size_t unsentCount = 0; // number of requests at the end that were never sent; points may be merged into them
    platform::TaskLock::Queue turns;
    bool isDelivering = false;
};

} // namespace client
