#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace platform {

/// Locks the profile folder for this process: two processes would overwrite each other's save. The system releases the
/// lock when the process ends, even after a crash.
class ProfileLock {
public:
    explicit ProfileLock(const std::filesystem::path& folder);
    ~ProfileLock();
    ProfileLock(const ProfileLock&) = delete;

    bool IsMine() const { return isMine; }
    /// Asks the process that holds the lock to show its window, and to open the link if there is one. If that process
    /// is about to end, waits for it and takes the lock.
    void ActivateOwner(const std::string& link);
    /// Returns the link that another process has passed to ActivateOwner since the last call; it may be empty. Returns
    /// none if no process has called it.
    std::optional<std::string> TakeActivation() const;

private:
    void TryLock();
    std::string Read() const;
    bool Write(const std::string& text) const;

    int file = -1;
    bool isMine = false;
};

} // namespace platform
