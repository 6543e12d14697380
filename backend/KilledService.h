#pragma once

#include "app/util/TempFolder.h"
#include "backend/Server.h"
#include "backend/ServiceClient.h"

#include <atomic>
#include <csignal>
#include <random>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace backend {

/// Runs the service in a process of its own, which tests can kill. The service restarts after each kill. The
/// constructor forks, so call it before the test starts any threads.
class KilledService {
public:
    struct Options {
        std::function<void(const std::filesystem::path& folder)> beforeRestart;
        std::function<json::object(int start)> script; ///< returns the failures to simulate after each start
    };

    explicit KilledService(Settings settings) : KilledService(std::move(settings), Options()) {}
    KilledService(Settings settings, Options options) : port(FindFreePort()) {
        settings.folder = folder.Path();
        settings.isTrial = true;
        void* shared = mmap(nullptr, sizeof *servicePid, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        if (shared == MAP_FAILED) throw std::runtime_error("cannot allocate shared memory");
        servicePid = new (shared) std::atomic<pid_t>(0);
        supervisor = fork();
        if (supervisor == 0) {
            setpgid(0, 0);
            prctl(PR_SET_PDEATHSIG, SIGKILL); // ends this process if the test is killed
            for (int start = 0;; ++start) {
                const pid_t service = fork();
                if (service == 0) Serve(settings, options, start);
                waitpid(service, nullptr, 0);
            }
        }
        setpgid(supervisor, supervisor);
        while (!IsAnswering()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ~KilledService() {
        killer = {};
        kill(-supervisor, SIGKILL);
        waitpid(supervisor, nullptr, 0);
        munmap(servicePid, sizeof *servicePid);
    }
    KilledService(const KilledService&) = delete;

    std::string Address() const { return fmt::format("127.0.0.1:{}", port); }
    /// Kills the service `times` times in the background, each time after a random delay of up to `maxMilliseconds`. In
    /// three of four cases, the delay begins only when the service answers requests.
    void KillAtRandom(int seed, int times, int maxMilliseconds) {
        killer = std::jthread([this, seed, times, maxMilliseconds](const std::stop_token& stopToken) {
            std::mt19937 random(seed);
            while (kills < times && !stopToken.stop_requested()) {
                const bool waitsForStart = random() % 4 > 0;
                while (waitsForStart && !stopToken.stop_requested() && !IsAnswering())
                    std::this_thread::sleep_for(std::chrono::milliseconds(5));
                std::this_thread::sleep_for(std::chrono::microseconds(random() % (maxMilliseconds * 1000)));
                if (const pid_t service = servicePid->exchange(0)) kills += kill(service, SIGKILL) == 0;
            }
        });
    }
    int KillCount() const { return kills; }

private:
    bool IsAnswering() const { return AcceptsConnections(Address()); }
    [[noreturn]] void Serve(const Settings& settings, const Options& options, int start) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        *servicePid = getpid();
        if (start > 0 && options.beforeRestart) options.beforeRestart(settings.folder);
        Server server(settings, {.port = static_cast<unsigned short>(port)});
        if (options.script)
            std::thread([&] {
                server.Do([&](Service& service) { service.RunScript(options.script(start)); });
            }).detach();
        server.Run();
        _exit(0);
    }

    client::TempFolder folder;
    int port;
    std::atomic<pid_t>* servicePid = nullptr; ///< process id of the current service; 0 until it has started
    pid_t supervisor;
    std::atomic<int> kills = 0;
    std::jthread killer;
};

} // namespace backend
