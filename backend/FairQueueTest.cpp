#include "backend/FairQueue.h"

#include <gtest/gtest.h>

namespace backend {

namespace {

using namespace std::chrono_literals;

/// Runs the queue with a clock that only the test advances.
class FairQueueTest : public testing::Test {
protected:
    /// Queues work for which the client address is charged `cost`.
    void Add(const char* address, FairQueue::Clock::duration cost) {
        const auto client = queue.GetClientAddress(address);
        queue.Add(client, [=, this] {
            queue.RunAndCharge(*client, [=, this] { queue.AddCost(cost); });
            ran += address;
        });
    }
    void AddTransfer(const char* address) {
        queue.AddTransfer(queue.GetClientAddress(address), [=, this] { ran += address; });
    }
    /// Runs the queue until this time has passed. Work takes no time here, only delays do.
    void Run(FairQueue::Clock::duration length) {
        const auto end = now + length;
        while (const auto delay = queue.RunNext()) {
            if (now + *delay > end) break;
            now += *delay;
        }
        now = end;
    }

    FairQueue::Clock::time_point now = FairQueue::Clock::now();
    FairQueue queue{[this] { return now; }};
    std::string ran; ///< the addresses of all work that ran, one letter each
};

TEST_F(FairQueueTest, TheAddressWithTheLeastRecentTimeGoesFirst) {
    for (int i = 0; i < 3; ++i) Add("a", 3ms);
    Add("b", 2ms);
    Add("b", 2ms);
    Add("c", 0ms);
    Run(1s);
    EXPECT_EQ(ran, "abcbaa");
}

TEST_F(FairQueueTest, ABusyAddressGetsAQuarterOfTheTimeAfterABurst) {
    for (int i = 0; i < 100; ++i) Add("a", 100ms);
    Run(999ms);
    EXPECT_EQ(ran.size(), 10u) << "after a slow request, other clients get the same amount of time";
    Run(19s);
    EXPECT_NEAR(double(ran.size()), 10 + 50, 1);
    Add("b", 1ms);
    Run(0s);
    EXPECT_EQ(ran.back(), 'b') << "other clients are not delayed";
}

TEST_F(FairQueueTest, UnknownAddressesHaveNoLimit) {
    for (int i = 0; i < 100; ++i) Add("", 200ms);
    Run(0s);
    EXPECT_EQ(queue.RunNext(), std::nullopt);
}

TEST_F(FairQueueTest, FewTransfersRunAtOnce) {
    const auto slow = queue.GetClientAddress("s");
    slow->unsentBytes = 100 << 20;
    AddTransfer("s");
    for (int i = 0; i < 5; ++i) AddTransfer("a");
    EXPECT_EQ(ran, "aaaa") << "transfers wait for clients that do not read their responses";
    queue.RunAndCharge(*queue.GetClientAddress("a"), [&] { queue.AddCost(1ms); });
    AddTransfer("b");
    queue.EndTransfer();
    EXPECT_EQ(ran, "aaaab");
    slow->unsentBytes = 0;
    queue.EndTransfer();
    queue.EndTransfer();
    EXPECT_EQ(ran, "aaaabsa");
    queue.EndTransfer();
    AddTransfer("c");
    EXPECT_EQ(ran, "aaaabsac") << "an ended transfer frees its slot";
}

} // namespace

} // namespace backend
