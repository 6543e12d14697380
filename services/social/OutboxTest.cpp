#include "services/social/Outbox.h"

#include "app/util/TempFolder.h"
#include "services/TestService.h"

#include <gtest/gtest.h>

namespace client {

class OutboxTest : public testing::Test {
protected:
    ~OutboxTest() override { platform::MainLoop::Get().CancelAllWaits(); }
    /// Loads the pending requests from the disk, as at the start of the game.
    void Open() {
        platform::MainLoop::Get().CancelAllWaits();
        box = std::make_shared<Outbox>(folder.Path() / "letters", [this](const OutboxRequest& request) {
            platform::Promise<ServiceResponse> reply;
            reply.Resolve(request.Members.at("EventId") == failingEvent ? ServiceResponse() : answer);
            return reply.Wait();
        });
    }

    const AskedService asked{"play.example.org"};
    const TempFolder folder;
    ServiceResponse answer;
    int failingEvent = 0;
    std::shared_ptr<Outbox> box;
};

TEST_F(OutboxTest, PointsThatTravelTogetherWaitUntilTheServiceHasCountedThem) {
    Open();
    for (const int points : {3, 4}) box->Add({"Event", "IncrementScore", {{"EventId", 7}}, points});
    Open();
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
        ASSERT_EQ(box->PendingRequests().size(), 1u);
        EXPECT_EQ(box->PendingRequests().front().Amount, 7);
        answer = c.answer;
        EXPECT_EQ(box->SendPending().Result(), c.isCounted);
    }
    EXPECT_TRUE(box->PendingRequests().empty());
    answer = {};
    for (const int event : {7, 8}) box->Add({"Event", "IncrementScore", {{"EventId", event}}, 1});
    EXPECT_EQ(box->PendingRequests().size(), 2u) << "each event has a separate request";

    answer = {.Successful = true, .Members = {{"Successful", true}}};
    // Only the first request gets a response.
    box->answered.Add(*box, [this](const OutboxRequest&, const ServiceResponse&) { answer = {}; });
    EXPECT_FALSE(box->SendPending().Result());
    Open();
    ASSERT_EQ(box->PendingRequests().size(), 1u);
    EXPECT_EQ(box->PendingRequests().front().Members.at("EventId"), 8);
    box->Add({"Event", "IncrementScore", {{"EventId", 8}}, 1});
    EXPECT_EQ(box->PendingRequests().size(), 2u) << "requests sent before a restart are not merged with new ones";

    box->Add({"Event", "IncrementScore", {{"EventId", 9}}, 1});
    answer = {.Successful = true, .Members = {{"Successful", true}}};
    failingEvent = 8;
    EXPECT_FALSE(box->SendPending().Result());
    EXPECT_EQ(box->PendingRequests().size(), 2u) << "a failure for one event does not stop the requests for others";
    failingEvent = 0;
    EXPECT_TRUE(box->SendPending().Result());
}

} // namespace client
