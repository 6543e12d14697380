#include "backend/Server.h"

#include "backend/Listener.h"

#include <boost/asio/post.hpp>

#include <future>

namespace backend {

Server::Server(Settings settings, Options options) {
    try {
        listener = std::make_shared<Listener>(settings, options);
    } catch (const DamagedData&) { // opening the damaged database again repairs it
        listener = std::make_shared<Listener>(std::move(settings), options);
    }
}

Server::~Server() = default;

const std::string& Server::Address() const { return listener->address; }

void Server::Run() {
    listener->Accept();
    listener->Tick();
    listener->context.run();
}

void Server::Do(const std::function<void(Service&)>& work) {
    std::packaged_task<void()> task([&] { work(listener->service); });
    boost::asio::post(listener->context, [&] { task(); });
    task.get_future().get();
}

void Server::CloseWebSockets() {
    Do([&](Service&) { listener->chat.DropAll(); });
}

void Server::HoldNextSave() {
    Do([&](Service&) { listener->holdsNextSave = true; });
}

bool Server::IsHoldingSave() {
    bool isHolding = false;
    Do([&](Service&) { isHolding = bool(listener->completeHeldSave); });
    return isHolding;
}

void Server::ReleaseHeldSave(Fate fate) {
    Do([&](Service&) {
        listener->holdsNextSave = false;
        if (const auto completeHeldSave = std::exchange(listener->completeHeldSave, {})) completeHeldSave(fate);
    });
}

void Server::Stop() { listener->context.stop(); }

} // namespace backend
