#pragma once

#include "backend/Server.h"

#include <filesystem>
#include <thread>

namespace backend {

/// A service for a test: on a free port, in a folder of its own that goes with it, on a thread of its own.
/// Start the game's side with Address(), which reads "127.0.0.1:1234".
class ServiceHost {
public:
    explicit ServiceHost(Settings wanted = {}) : settings(std::move(wanted)) {
        std::string pattern = (std::filesystem::temp_directory_path() / "service-XXXXXX").string();
        if (!mkdtemp(pattern.data())) throw std::runtime_error("no folder for the service");
        settings.folder = pattern;
        settings.outbox = Outbox();
        settings.isTrial = true;
        Start();
    }
    ~ServiceHost() {
        Stop();
        std::error_code ignored;
        std::filesystem::remove_all(settings.folder, ignored);
    }

    const std::string& Address() const { return address; }
    /// What went out by mail and as push notices, a JSON object in each line.
    std::filesystem::path Outbox() const { return settings.folder / "outbox.jsonl"; }

    /// As if the service had gone down for a while; it comes back with its data at the same address.
    void Stop() {
        if (!server) return;
        server->Stop();
        thread.join();
        server.reset();
    }
    void Start(unsigned short port = 0) {
        server = std::make_unique<Server>(settings, Server::Options{.port = port});
        address = server->Address();
        thread = std::thread([this] { server->Run(); });
    }
    void Restart() {
        Stop();
        Start(static_cast<unsigned short>(std::stoi(address.substr(address.find(':') + 1))));
    }

private:
    Settings settings;
    std::unique_ptr<Server> server;
    std::thread thread;
    std::string address;
};

} // namespace backend
