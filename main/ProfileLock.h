#pragma once

#include <filesystem>

/// One program at a time plays with a profile: two would overwrite each other's save. It holds the folder as long as it
/// runs, however it ends.
class ProfileLock {
public:
    explicit ProfileLock(const std::filesystem::path& folder);
    ~ProfileLock();
    ProfileLock(const ProfileLock&) = delete;

    bool IsMine() const { return isMine; }
    /// Asks the program that holds it to show its window.
    void CallHolder() const;
    /// Whether another program has asked for this one since the last time.
    static bool WasCalled();

private:
    int file = -1;
    bool isMine = false;
};
