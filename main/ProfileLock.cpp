#include "main/ProfileLock.h"

#include <csignal>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdlib>
#include <string>
#include <utility>

namespace {
volatile std::sig_atomic_t wasCalled = 0;
}

ProfileLock::ProfileLock(const std::filesystem::path& folder)
    : file(open((folder / "player.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    // A folder that knows no locks keeps nobody from playing.
    isMine = file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
    if (file < 0 || !isMine) return;
    std::signal(SIGUSR1, [](int) { wasCalled = 1; });
    const std::string process = std::to_string(getpid());
    if (ftruncate(file, 0) != 0 || pwrite(file, process.data(), process.size(), 0) < 0) return; // nobody can call it
}

ProfileLock::~ProfileLock() {
    if (file >= 0) close(file);
}

void ProfileLock::CallHolder() const {
    char text[16] = {};
    if (pread(file, text, sizeof text - 1, 0) <= 0) return;
    if (const int process = std::atoi(text); process > 1) kill(process, SIGUSR1);
}

bool ProfileLock::WasCalled() { return std::exchange(wasCalled, 0) != 0; }
