// The program itself, as players start it.
#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "platform/run/ProfileLock.h"
#include "simulation/SaveFiles.h"

#include <gtest/gtest.h>

#include <thread>

namespace client {

TEST(PlayTest, KeepsThePlayerInHisFolderWhichOnlyOneProgramHas) {
    const TempFolder profile, other;
    std::ofstream(other / "script") << "wait 5\n";
    const auto play = [&] {
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quibblets";
        return std::system(fmt::format("'{}' --headless --profile '{}' --drive '{}' >/dev/null 2>&1", program.string(),
                                       profile.Path().string(), (other / "script").string())
                               .c_str());
    };
    EXPECT_EQ(play(), 0);
    const auto files = GatherFiles(profile.Path(), true);
    EXPECT_TRUE(std::ranges::any_of(files, [](const auto& file) { return file.string().ends_with(SaveFiles::game); }));

    const platform::ProfileLock held(profile.Path());
    EXPECT_TRUE(held.IsMine());
    const std::jthread window([&](const std::stop_token& isOver) {
        while (!isOver.stop_requested() && !held.TakeCall()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    });
    EXPECT_NE(play(), 0) << "each would write over what the other keeps";
}

} // namespace client
