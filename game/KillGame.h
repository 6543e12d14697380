#pragma once

#include "app/util/TempFolder.h"
#include "platform/devices/Devices.h"
#include "platform/scene/Engine.h"

namespace client {

inline void ReplaceFolder(const std::filesystem::path& from, const std::filesystem::path& to) {
    std::filesystem::remove_all(to);
    std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
}

/// Copies a consistent state of the folder, although another thread writes to it.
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
        } catch (const std::filesystem::filesystem_error&) { // a file was just renamed: try again
        }
}

/// Simulates a kill: the next program finds on this device what was on the disk at this moment.
inline void KillGame(std::unique_ptr<platform::Engine>& engine, const std::filesystem::path& device) {
    const TempFolder disk;
    CopyConsistently(device, disk.Path());
    engine.reset(); // may still write files, which are then replaced
    ReplaceFolder(disk.Path(), device);
    platform::Devices::Use({device});
}

} // namespace client
