#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace platform {

/// One program at a time plays with a profile: two would overwrite each other's save. It holds the folder as long as it
/// runs, however it ends.
class ProfileLock {
public:
    explicit ProfileLock(const std::filesystem::path& folder);
    ~ProfileLock();
    ProfileLock(const ProfileLock&) = delete;

    bool IsMine() const { return isMine; }
    /// Asks the program that holds it to show its window, and to open a link if there is one. If that one is about to
    /// end, the folder is this program's after it.
    void CallHolder(const std::string& link);
    /// Whether another program has asked for this one since the last time; with which link, or an empty one.
    std::optional<std::string> TakeCall() const;

private:
    void Hold();
    std::string Read() const;
    bool Write(const std::string& text) const;

    int file = -1;
    bool isMine = false;
};

} // namespace platform
