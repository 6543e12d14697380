#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace platform {

/// Locks the profile folder for this process, since two processes would overwrite each other's save.
class ProfileLock {
public:
    explicit ProfileLock(const std::filesystem::path& folder);
    ~ProfileLock();
    ProfileLock(const ProfileLock&) = delete;

    bool IsMine() const { return isMine; }
    /// Asks the process that holds the lock to show its window and to open `link`, which may be empty. If that process
    /// is about to end, takes the lock instead.
    void ActivateOwner(const std::string& link);
    /// Returns the link that another process has passed to ActivateOwner, and clears it. Returns none if no process has
    /// called ActivateOwner since the last call.
    std::optional<std::string> TakeActivation() const;

private:
    void TryLock();
    std::string Read() const;
    bool Write(const std::string& text) const;

    int file = -1;
    bool isMine = false;
};

} // namespace platform
