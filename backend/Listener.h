#pragma once

#include "backend/ChatHub.h"
#include "backend/FairQueue.h"
#include "backend/Server.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>

namespace backend {

/// Accepts connections, and holds the objects that all connections share.
struct Listener {
    Listener(Settings settings, Server::Options options);
    ~Listener();

    void Accept();
    void Tick();
    /// Adds work for a client address to the queue. The addresses that have used the least CPU time are served first.
    void Enqueue(const FairQueue::ClientAddressPtr& client, FairQueue::Work work);
    /// Runs the queued work, one piece after another. Waits for `rounds` rounds of the event loop before the first
    /// piece, so that new requests are accepted meanwhile.
    void RunQueue(int rounds);

    // These members must be declared before `context`, whose destructor still uses them.
    Service service;
    ChatHub chat;
    FairQueue queue;
    Server::Options options;
    int connections = 0;
    bool isClosing = false;
    std::chrono::steady_clock::time_point lastDisconnect = std::chrono::steady_clock::now(),
                                          lastMinuteTick = lastDisconnect;
    boost::asio::io_context context;
    boost::asio::ip::tcp::acceptor acceptor;
    boost::asio::steady_timer tickTimer, acceptTimer, queueTimer;
    const std::string address;
    bool isRunningQueue = false;
    bool hasFailedToAccept = false; ///< whether a failure to accept a connection was logged within the last minute
    bool holdsNextSave = false;
    std::function<void(Server::Fate)> completeHeldSave; ///< completes the save that HoldNextSave held back
};

} // namespace backend
