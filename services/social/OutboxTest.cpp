#include "services/social/Outbox.h"

#include "app/util/TempFolder.h"
#include "services/TestService.h"

#include <gtest/gtest.h>

namespace client {

class OutboxTest : public testing::Test {
protected:
    ~OutboxTest() override { platform::MainLoop::Get().CancelAllWaits(); }
    /// Loads the pending requests from the disk, as at the start of the game.
    void LoadOutbox() {
        platform::MainLoop::Get().CancelAllWaits();
        outbox = std::make_shared<Outbox>(folder.Path() / "letters", [this](const OutboxRequest& request) {
            platform::Promise<ServiceResponse> reply;
            reply.Resolve(request.Members.at("EventId") == failingEvent ? ServiceResponse() : answer);
            return reply.Wait();
        });
    }

    const ServiceRedirection redirection{"play.example.org"};
    const TempFolder folder;
    ServiceResponse answer;
    int failingEvent = 0;
    std::shared_ptr<Outbox> outbox;
};

TEST_F(OutboxTest, MergedPointsStayPendingUntilCounted) {
    LoadOutbox();
    for (const int points : {3, 4}) outbox->Add({"Event", "IncrementScore", {{"EventId", 7}}, points});
    LoadOutbox();
    const struct {
        const char* name;
        ServiceResponse answer;
        bool isCounted;
    } cases[] = {{"no response", {}, false},
                 {"session expired",
                  {.ErrorCode = ServiceError::ExpiredUserSessionToken, .Members = {{"Successful", false}}},
                  false},
                 {"counted", {.Successful = true, .Members = {{"Successful", true}}}, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ASSERT_EQ(outbox->PendingRequests().size(), 1u);
        EXPECT_EQ(outbox->PendingRequests().front().Amount, 7);
        answer = c.answer;
        EXPECT_EQ(outbox->SendPending().Result(), c.isCounted);
    }
    EXPECT_TRUE(outbox->PendingRequests().empty());
    answer = {};
    for (const int event : {7, 8}) outbox->Add({"Event", "IncrementScore", {{"EventId", event}}, 1});
    EXPECT_EQ(outbox->PendingRequests().size(), 2u) << "each event has a separate request";

    answer = {.Successful = true, .Members = {{"Successful", true}}};
    // Only the first request gets a response.
    outbox->answered.Add(*outbox, [this](const OutboxRequest&, const ServiceResponse&) { answer = {}; });
    EXPECT_FALSE(outbox->SendPending().Result());
    LoadOutbox();
    ASSERT_EQ(outbox->PendingRequests().size(), 1u);
    EXPECT_EQ(outbox->PendingRequests().front().Members.at("EventId"), 8);
    outbox->Add({"Event", "IncrementScore", {{"EventId", 8}}, 1});
    EXPECT_EQ(outbox->PendingRequests().size(), 2u) << "requests sent before a restart are not merged with new ones";

    outbox->Add({"Event", "IncrementScore", {{"EventId", 9}}, 1});
    answer = {.Successful = true, .Members = {{"Successful", true}}};
    failingEvent = 8;
    EXPECT_FALSE(outbox->SendPending().Result());
    EXPECT_EQ(outbox->PendingRequests().size(), 2u) << "a failure for one event does not stop the requests for others";
    failingEvent = 0;
    EXPECT_TRUE(outbox->SendPending().Result());
}

} // namespace client
