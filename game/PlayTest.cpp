// Starts the game's executable, to test that only one process at a time uses a profile folder.
#include "app/Environment.h"
#include "app/util/TempFolder.h"
#include "game/boot/OtherDevice.h"
#include "platform/devices/Devices.h"
#include "platform/run/ProfileLock.h"
#include "services/TestService.h"

#include <gtest/gtest.h>

#include <thread>

namespace client {

class PlayTest : protected TestService, public testing::Test {};

TEST_F(PlayTest, OnlyOneProcessUsesAProfileFolder) {
    const TempFolder home, scriptFolder;
    const auto profile = home / "quibblets"; // the folder that the game uses by default
    const std::string profileOption = fmt::format("--profile '{}'", profile.string());
    std::ofstream(scriptFolder / "script") << "wait 20\n";
    const auto play = [&](const std::string& options, const std::string& variables = "") {
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quibblets";
        return std::system(fmt::format("{} '{}' --headless --backend {} --drive '{}' {} >/dev/null 2>&1", variables,
                                       program.string(), host.Address(), (scriptFolder / "script").string(), options)
                               .c_str());
    };
    EXPECT_EQ(play(profileOption), 0);
    const auto games = FindSavesOn(profile);
    ASSERT_EQ(games.size(), 1u);
    platform::Devices::Use({profile});
    ASSERT_TRUE(Environment::Load());
    EXPECT_EQ(ReadCloudSave(host, games[0].id()).save_version(), games[0].save_version())
        << "the latest save has been uploaded";
    Environment::Current.reset();

    const platform::ProfileLock profileLock(profile);
    EXPECT_TRUE(profileLock.IsMine());
    std::string openedLinks;
    {
        const std::jthread window([&](const std::stop_token& stopToken) {
            for (; !stopToken.stop_requested(); std::this_thread::sleep_for(std::chrono::milliseconds(1)))
                openedLinks += profileLock.TakeActivation().value_or("");
        });
        EXPECT_NE(play(profileOption), 0) << "a profile cannot be opened twice";
        EXPECT_EQ(play("--link quibblets://tea", fmt::format("XDG_DATA_HOME='{}'", home.Path().string())), 0);
    }
    EXPECT_EQ(openedLinks, "quibblets://tea");
}

} // namespace client
