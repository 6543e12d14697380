#include "backend/Listener.h"

#include "backend/HttpConnection.h"

#include <boost/asio/post.hpp>

namespace backend {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;
using namespace std::chrono_literals;

namespace {

/// The size of a socket's send buffer, in bytes. Limits the memory that the kernel uses for slow clients.
constexpr int sendBufferSize = 128 << 10;
/// Estimated CPU time that a notification costs, since the notified client sends a request in return.
constexpr auto notificationCost = 1ms;

} // namespace

Listener::Listener(Settings settings, Server::Options options)
    : service(std::move(settings)), chat(service.GetContext()), options(options), context(1),
      acceptor(context, {asio::ip::address_v4::loopback(), options.port}), tickTimer(context), acceptTimer(context),
      queueTimer(context), address(fmt::format("127.0.0.1:{}", acceptor.local_endpoint().port())) {
    ServiceContext& serviceContext = service.GetContext();
    serviceContext.address = serviceContext.settings.publicName.empty() ? address : serviceContext.settings.publicName;
    serviceContext.deliverNotification = [this](const Notification& notification) {
        // A notification that makes another client send requests is charged as CPU time to the client that causes it.
        // Above the normal rate, each further notification costs more. Otherwise a client could send another player
        // more notifications than that player's connection can carry.
        if (const std::size_t recentNotifications = chat.Deliver(notification))
            queue.AddCost(notificationCost *
                          (1 + 2 * (std::max(recentNotifications, maxNormalNotifications) - maxNormalNotifications)));
    };
}

Listener::~Listener() {
    isClosing = true;
    queue.Close();
}

void Listener::Accept() {
    acceptor.async_accept([this](error_code error, tcp::socket socket) {
        if (error == asio::error::operation_aborted) return;
        if (error) { // usually because no file descriptors are left
            if (!std::exchange(hasFailedToAccept, true))
                spdlog::error("cannot accept connections: {}, with {} connections open", error.message(), connections);
            acceptTimer.expires_after(100ms);
            return acceptTimer.async_wait([this](error_code cancelled) {
                if (!cancelled) Accept();
            });
        }
        error_code ignored;
        socket.set_option(tcp::no_delay(true), ignored);
        socket.set_option(asio::socket_base::send_buffer_size(sendBufferSize), ignored);
        StartHttpConnection(*this, std::move(socket));
        Accept();
    });
}

void Listener::Enqueue(const FairQueue::ClientAddressPtr& client, FairQueue::Work work) {
    queue.Add(client, std::move(work));
    if (!std::exchange(isRunningQueue, true))
        RunQueue(0);
    else
        // The queue may be waiting because of another client's rate limit. Cancelling the timer runs the queue now.
        queueTimer.cancel();
}

void Listener::RunQueue(int rounds) {
    asio::post(context, [this, rounds] {
        if (rounds > 0) return RunQueue(rounds - 1);
        const auto delay = queue.RunNext();
        isRunningQueue = delay.has_value();
        if (!delay) return;
        if (*delay <= 0s) return RunQueue(3);
        queueTimer.expires_after(*delay);
        queueTimer.async_wait([this](error_code) { RunQueue(0); });
    });
}

void Listener::Tick() {
    tickTimer.expires_after(options.tick);
    tickTimer.async_wait([this](error_code error) {
        if (error) return;
        service.HandleDownTime();
        service.RunMaintenance();
        queue.Tick();
        const auto now = std::chrono::steady_clock::now();
        if (options.idleTimeout > 0s && connections == 0 && now - lastDisconnect > options.idleTimeout)
            return context.stop();
        if (now - lastMinuteTick > 60 * options.tick) {
            lastMinuteTick = now;
            hasFailedToAccept = false;
            service.RunBots();
        }
        Tick();
    });
}

} // namespace backend
