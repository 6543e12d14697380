#pragma once

#include "backend/ServiceClient.h"

#include <csignal>
#include <fcntl.h>
#include <sched.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace backend {

using Clock = std::chrono::steady_clock;

inline double SecondsSince(Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
}

inline void SetOpenFiles(rlim_t limit) {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = std::min(limit, files.rlim_max);
    setrlimit(RLIMIT_NOFILE, &files);
}

/// Returns the folder in the source code that contains the rules of leagues, events and teams.
inline std::filesystem::path CommunityFolder() {
    const auto program = std::filesystem::read_symlink("/proc/self/exe");
    // `assets/UI` in the build folder is a link to a folder in the source code.
    const auto layouts = std::filesystem::canonical(program.parent_path() / "assets/UI");
    return layouts.parent_path().parent_path() / "data/community";
}

/// Runs the service on one CPU core, in a separate process that can be killed.
class Process {
public:
    explicit Process(std::filesystem::path folder) : folder(std::move(folder)) { Start(); }
    ~Process() { Kill(); }

    void Start() {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("cannot create a pipe");
        child = fork();
        if (child == 0) {
            cpu_set_t one;
            CPU_ZERO(&one);
            CPU_SET(0, &one);
            sched_setaffinity(0, sizeof one, &one);
            SetOpenFiles(1024); // limits the number of open files to the default of most systems
            dup2(ends[1], STDOUT_FILENO);
            close(ends[0]);
            close(ends[1]);
            const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quibblets-service";
            const std::string community = CommunityFolder();
            execl(program.c_str(), program.c_str(), "--data", folder.c_str(), "--community", community.c_str(),
                  nullptr);
            _exit(1);
        }
        close(ends[1]);
        char text[64];
        const ssize_t size = read(ends[0], text, sizeof text);
        close(ends[0]);
        if (size <= 1) throw std::runtime_error("the service does not start");
        address.assign(text, std::size_t(size - 1));
    }
    void Kill() {
        if (child > 0) {
            kill(child, SIGKILL);
            waitpid(child, nullptr, 0);
        }
        child = 0;
    }
    double CpuSeconds() const {
        std::ifstream file(fmt::format("/proc/{}/stat", child));
        std::string word;
        for (int i = 0; i < 13; ++i) file >> word;
        double user = 0, system = 0;
        file >> user >> system;
        return (user + system) / double(sysconf(_SC_CLK_TCK));
    }
    double Megabytes() const {
        std::ifstream file(fmt::format("/proc/{}/statm", child));
        double all = 0, resident = 0;
        file >> all >> resident;
        return resident * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
    }

    std::string address;
    const std::filesystem::path folder;

private:
    pid_t child = 0;
};

/// The credentials of a player. Reconnect() creates a client from them.
struct Account {
    std::string accountToken, playerToken;
    Id id = 0;
};

inline std::vector<Account> MakeAccounts(const Process& service, int count) {
    std::vector<Account> accounts;
    for (int i = 0; i < count; ++i) {
        ServiceClient player(service.address);
        player.SignIn();
        accounts.push_back({player.accountToken, player.playerToken, player.id});
    }
    return accounts;
}

inline std::deque<ServiceClient> Reconnect(const Process& service, std::span<const Account> accounts) {
    std::deque<ServiceClient> players;
    for (const Account& account : accounts) {
        ServiceClient& player = players.emplace_back(service.address);
        player.accountToken = account.accountToken;
        player.playerToken = account.playerToken;
        player.id = account.id;
    }
    return players;
}

/// Repeatedly sends the requests that a client sends at start-up, and measures the response times.
void MeasureClientStarts(const Process& service, std::deque<ServiceClient>& players, std::chrono::seconds length);

// --- Measurements that take minutes

void MeasureEvenings(Process&);
void MeasureResponsesAfterDowntime(Process& service);
void MeasureYearOfMatches(Process& service);

} // namespace backend
