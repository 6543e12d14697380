#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/TaskLock.h"
#include "platform/scene/Signal.h"

#include <deque>
#include <filesystem>
#include <fstream>

namespace client {

/// A request that must reach the service, even if that takes days because the device is offline.
struct OutboxRequest {
    std::string Action, SubAction; // for example "Event" and "IncrementScore"
    json::object Members;
    std::int64_t Amount = 0; // number of points that the player has earned; 0 for requests without points
    /// Identifies the request. If the request is sent twice, the service counts its points only once.
    std::string Name = {};
};

/// A persistent queue of requests to the service. Each request stays on the device until the service has answered, even
/// if the game exits meanwhile.
class Outbox : public platform::Object {
public:
    /// Handles the service's response to a successful request. If it returns false, the request stays in the queue.
    using ResponseHandler = std::function<platform::Task<bool>(OutboxRequest request, ServiceResponse response)>;
    static inline std::map<std::string, ResponseHandler> ResponseHandlers;

    using Post = std::function<platform::Task<ServiceResponse>(const OutboxRequest& request)>;
    /// `path` is the file that stores the queue. If it is empty, the queue is not persistent.
    Outbox(std::filesystem::path path, Post post);

    /// Stores the request on the device, and sends it in the background.
    void Add(OutboxRequest request);
    const std::deque<OutboxRequest>& PendingRequests() const { return pending; }
    /// Sends all pending requests. Returns true if none is left. Only then are the leaderboards and prizes from the
    /// service up to date.
    platform::Task<bool> SendPending();
    /// Emitted when a request leaves the queue, because the service has accepted or refused it.
    platform::Signal<const OutboxRequest&, const ServiceResponse&> answered;

private:
    void MarkAnswered(const OutboxRequest& request);
    void Write(const std::string& line);
    platform::Task<void> SendSoon();

    std::filesystem::path path;
    std::ofstream file; // contains one line for each request, and another line when it has been answered
    Post post;
    std::deque<OutboxRequest> pending;
    /// Number of requests at the end of the queue to which Add() may still add points. None of them was ever sent.
    std::size_t mergeableCount = 0;
    platform::TaskLock::Queue sendLockQueue;
    bool isDelivering = false;
};

} // namespace client
