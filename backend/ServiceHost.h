#pragma once

#include "backend/Server.h"

#include <filesystem>
#include <thread>

namespace backend {

/// Runs a service for a test, with a free port, a temporary folder and a thread of its own. Clients connect to
/// Address(), such as "127.0.0.1:1234".
class ServiceHost {
public:
    explicit ServiceHost(Settings initialSettings = {}, Server::Options options = {})
        : settings(std::move(initialSettings)), options(options) {
        std::string pattern = (std::filesystem::temp_directory_path() / "service-XXXXXX").string();
        if (!mkdtemp(pattern.data())) throw std::runtime_error("cannot create a folder for the service");
        settings.folder = pattern;
        settings.outbox = Outbox();
        settings.isTrial = settings.publicName.empty();
        Start();
    }
    ~ServiceHost() {
        Stop();
        std::error_code ignored;
        std::filesystem::remove_all(settings.folder, ignored);
    }

    const std::string& Address() const { return address; }

    // --- Faults and passing time
    void SetClockOffset(Int seconds) { Run({{"ClockOffset", seconds}}); }
    /// Answers the next `times` requests for an action with this status and body, without performing the action.
    void Fail(std::string_view action, int times, int status = 503, std::string_view body = "") {
        Run({{"Fail", action}, {"Times", times}, {"Status", status}, {"Body", body}});
    }
    /// Answers the next `requestsBefore` requests normally, and all later ones with this status and body, until Recover
    /// is called.
    void FailAfter(int requestsBefore, int status, std::string_view body = "") {
        Run({{"Breakdown", requestsBefore}, {"Status", status}, {"Body", body}});
    }
    /// Answers the next `requestsBefore` requests normally, and delays the answers to all later ones, until Recover is
    /// called.
    void SlowDown(int requestsBefore, std::chrono::milliseconds delay) {
        Run({{"Breakdown", requestsBefore}, {"Late", delay.count()}});
    }
    void Recover() { Run({{"Recovered", true}}); }
    /// Performs the next `times` requests for an action, but answers them with an error, as if the real answers were
    /// lost.
    void LoseAnswers(std::string_view action, int times) {
        Run({{"Fail", action}, {"Times", times}, {"Status", 503}, {"IsDone", true}});
    }
    void InjectFaults(int seed, int percent) { Run({{"Seed", seed}, {"Trouble", percent}}); }
    /// Changes the configuration that clients load first, such as {"appDetails", {{"appConfiguration", {{"appDown",
    /// true}}}}}.
    void ChangeDiscovery(json::object members) { Run({{"Discovery", std::move(members)}}); }
    void CloseWebSockets() { server->CloseWebSockets(); }
    Server& GetServer() { return *server; }
    /// Runs `work` on the service's thread, while no request is running.
    void Do(const std::function<void(Service&)>& work) { server->Do(work); }
    /// Mails and push notifications that were sent, one JSON object per line.
    std::filesystem::path Outbox() const { return settings.folder / "outbox.jsonl"; }

    /// Stops the service, as in an outage. Restart() starts it again with the same data and address.
    void Stop() {
        if (!server) return;
        server->Stop();
        thread.join();
        server.reset();
    }
    void Start(unsigned short port = 0) {
        options.port = port;
        server = std::make_unique<Server>(settings, options);
        address = server->Address();
        thread = std::thread([this] { server->Run(); });
    }
    void ChangeSettings(const std::function<void(Settings& settings)>& change) {
        change(settings);
        Do([&](Service& service) {
            change(service.GetContext().settings);
            service.GetContext().AdoptRules();
        });
    }
    /// The data folder. Stop the service before changing it.
    const std::filesystem::path& Folder() const { return settings.folder; }
    void Restart(const std::function<void(Settings& settings)>& change = {}) {
        Stop();
        if (change) change(settings);
        Start(static_cast<unsigned short>(std::stoi(address.substr(address.find(':') + 1))));
    }
    /// Copies the data folder while no request is running.
    void CopyTo(const std::filesystem::path& copy) {
        Do([&](Service&) { ReplaceFolder(settings.folder, copy); });
    }
    /// Restarts the service with data that CopyTo has copied, as if the service had been killed at the time of the
    /// copy.
    void RestoreFrom(const std::filesystem::path& copy) {
        Stop();
        ReplaceFolder(copy, settings.folder);
        Restart();
    }

private:
    static void ReplaceFolder(const std::filesystem::path& from, const std::filesystem::path& to) {
        std::filesystem::remove_all(to);
        std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
    }
    void Run(const json::object& script) {
        server->Do([&](Service& service) { service.RunScript(script); });
    }

    Settings settings;
    Server::Options options;
    std::unique_ptr<Server> server;
    std::thread thread;
    std::string address;
};

} // namespace backend
