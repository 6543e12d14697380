#include "platform/run/ProfileLock.h"

#include <csignal>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <fmt/format.h>
#include <thread>

namespace platform {

namespace {
std::atomic<bool> wasActivated = false; // whether another process has called ActivateOwner; set by a signal handler
}

ProfileLock::ProfileLock(const std::filesystem::path& folder)
    : file(open((folder / "player.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    TryLock();
}

void ProfileLock::TryLock() {
    // If the file system does not support locks, the game starts without one.
    isMine = file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
    if (file < 0 || !isMine) return;
    std::signal(SIGUSR1, [](int) { wasActivated = true; });
    Write(std::to_string(getpid()) + "\n"); // another process reads this id in ActivateOwner
}

ProfileLock::~ProfileLock() {
    if (file >= 0) close(file);
}

// The lock file has two lines: the id of the process that holds the lock, and the link that another process asks it to
// open. The second line may be missing.

std::string ProfileLock::Read() const {
    char text[4096];
    const ssize_t size = file < 0 ? 0 : pread(file, text, sizeof text, 0);
    return {text, std::size_t(std::max(size, ssize_t(0)))};
}

bool ProfileLock::Write(const std::string& text) const {
    return ftruncate(file, 0) == 0 && pwrite(file, text.data(), text.size(), 0) == ssize_t(text.size());
}

void ProfileLock::ActivateOwner(const std::string& link) {
    using namespace std::chrono_literals;
    const std::string text = Read(), ownerId = text.substr(0, text.find('\n'));
    const std::string request = fmt::format("{}\n{}\n", ownerId, link);
    const int ownerProcess = std::atoi(ownerId.c_str());
    if (ownerProcess <= 1 || !Write(request)) return;
    kill(ownerProcess, SIGUSR1);
    // Waits until the other process has taken the request or released the lock, but at most four seconds.
    for (int i = 0; i < 40 && !isMine && Read() == request; ++i) {
        std::this_thread::sleep_for(100ms);
        TryLock();
    }
}

std::optional<std::string> ProfileLock::TakeActivation() const {
    if (!wasActivated.exchange(false)) return {};
    const std::string text = Read();
    const std::size_t end = text.find('\n') + 1;
    Write(text.substr(0, end));
    return text.substr(end, text.find('\n', end) - end);
}

} // namespace platform
