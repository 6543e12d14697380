#pragma once

#include "app/util/TempFolder.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Engine.h"

namespace client {

inline void ReplaceFolder(const std::filesystem::path& from, const std::filesystem::path& to) {
    std::filesystem::remove_all(to);
    std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
}

/// Copies a folder while another thread may be writing to it. Repeats the copy until no file has appeared or
/// disappeared meanwhile.
inline void CopyConsistently(const std::filesystem::path& from, const std::filesystem::path& to) {
    const auto filesIn = [](const std::filesystem::path& folder) {
        std::set<std::string> names;
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
            names.insert(file.path().filename());
        return names;
    };
    for (;;) try {
            const auto before = filesIn(from);
            ReplaceFolder(from, to);
            if (filesIn(to) == before && filesIn(from) == before) return;
        } catch (const std::filesystem::filesystem_error&) { // a file was renamed during the copy: try again
        }
}

/// Simulates that the system kills the game. The next start finds only the files that were on the disk at this moment.
inline void KillGame(std::unique_ptr<platform::Engine>& engine, const std::filesystem::path& device) {
    const TempFolder disk;
    CopyConsistently(device, disk.Path());
    engine.reset(); // the destructor may still write files, which the next line replaces
    ReplaceFolder(disk.Path(), device);
    platform::Devices::Use({device});
}

} // namespace client
