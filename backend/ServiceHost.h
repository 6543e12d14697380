#pragma once

#include "backend/Server.h"

#include <filesystem>
#include <thread>

namespace backend {

/// A service for a test: on a free port, in a folder of its own that goes with it, on a thread of its own.
/// Start the game's side with Address(), which reads "127.0.0.1:1234".
class ServiceHost {
public:
    explicit ServiceHost(Settings wanted = {}, Server::Options options = {})
        : settings(std::move(wanted)), options(options) {
        std::string pattern = (std::filesystem::temp_directory_path() / "service-XXXXXX").string();
        if (!mkdtemp(pattern.data())) throw std::runtime_error("no folder for the service");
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

    // --- What may go wrong, or pass, for whoever plays there.
    void SetClockOffset(Id seconds) { Run({{"ClockOffset", seconds}}); }
    /// "Identity/Login", "Social/Init", "Social/Match/PassTurn"; with status 200 the body is a wrong answer.
    void Fail(std::string_view action, int times, int status = 503, std::string_view body = "") {
        Run({{"Fail", action}, {"Times", times}, {"Status", status}, {"Body", body}});
    }
    /// After so many requests all others have this answer.
    void BreakDown(int after, int status, std::string_view body = "") {
        Run({{"Breakdown", after}, {"Status", status}, {"Body", body}});
    }
    /// From the request after so many on, each takes so long.
    void SlowDown(int after, std::chrono::milliseconds late) { Run({{"Breakdown", after}, {"Late", late.count()}}); }
    void Recover() { Run({{"Recovered", true}}); }
    /// What is asked is done, but nobody hears of it.
    void LoseAnswers(std::string_view action, int times) {
        Run({{"Fail", action}, {"Times", times}, {"Status", 503}, {"IsDone", true}});
    }
    /// So many requests in a hundred meet trouble on their way, the same for the same seed.
    void Suffer(int seed, int percent) { Run({{"Seed", seed}, {"Trouble", percent}}); }
    /// Changes members of what the game is told first, such as {"appDetails", {{"appConfiguration", {{"appDown",
    /// true}}}}}.
    void ChangeDiscovery(json::object members) { Run({{"Discovery", std::move(members)}}); }
    void DropConversations() { server->DropConversations(); }
    Server& GetServer() { return *server; }
    /// The service's data and settings, while it waits.
    void Do(const std::function<void(Service&)>& work) { server->Do(work); }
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
        options.port = port;
        server = std::make_unique<Server>(settings, options);
        address = server->Address();
        thread = std::thread([this] { server->Run(); });
    }
    /// Its owner puts other files there and starts it anew, which takes no time.
    void ChangeFiles(const std::function<void(Settings& files)>& change) {
        change(settings);
        Do([&](Service& service) {
            change(service.GetWorld().settings);
            service.GetWorld().FollowFiles();
        });
    }
    /// Its data, once it was stopped: to set them back to a copy, or to begin without any.
    const std::filesystem::path& Folder() const { return settings.folder; }
    void Restart(const std::function<void(Settings& files)>& change = {}) {
        Stop();
        if (change) change(settings);
        Start(static_cast<unsigned short>(std::stoi(address.substr(address.find(':') + 1))));
    }
    /// Its data as they lie on the disk at this moment, between two requests.
    void CopyTo(const std::filesystem::path& copy) {
        Do([&](Service&) { Replace(settings.folder, copy); });
    }
    /// It goes on with such a copy: one of a moment ago is what a killed service finds.
    void GoOnWith(const std::filesystem::path& copy) {
        Stop();
        Replace(copy, settings.folder);
        Restart();
    }

private:
    static void Replace(const std::filesystem::path& from, const std::filesystem::path& to) {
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
