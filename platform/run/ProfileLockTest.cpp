#include "platform/run/ProfileLock.h"
#include "app/util/TempFolder.h"

#include <gtest/gtest.h>

#include <thread>

namespace platform {

TEST(ProfileLockTest, SecondProcessActivatesTheOwnerOrTakesItsLock) {
    const client::TempFolder folder;
    std::optional<ProfileLock> first(folder.Path());
    ProfileLock second(folder.Path());
    EXPECT_TRUE(first->IsMine());
    EXPECT_FALSE(second.IsMine());
    std::string received;
    {
        const std::jthread running([&] {
            std::optional<std::string> link;
            while (!(link = first->TakeActivation())) std::this_thread::yield();
            received = *link;
        });
        second.ActivateOwner("https://a.link");
    }
    EXPECT_EQ(received, "https://a.link");
    EXPECT_FALSE(second.IsMine());

    const std::jthread closing([&] { first.reset(); });
    second.ActivateOwner("");
    EXPECT_TRUE(second.IsMine()) << "the lock is taken over after the first instance has ended";
}

} // namespace platform
