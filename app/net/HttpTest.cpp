#include "app/Environment.h"
#include "app/net/CallbackWrapper.h"
#include "app/net/HTTP2Helper.h"
#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceClient.h"
#include "platform/core/Log.h"
#include "platform/core/TestDate.h"
#include "platform/net/TestServer.h"
#include "services/social/chat/ChatClient.h"

#include <gtest/gtest.h>

namespace client {

using platform::TestServer;
using Failure = TestServer::Failure;

class HttpTest : public testing::Test {
protected:
    ~HttpTest() override { platform::MainLoop::Get().CancelAllWaits(); }

    std::vector<std::string> Targets() const {
        std::vector<std::string> targets;
        for (const auto& request : server.Requests()) targets.push_back(request.target);
        return targets;
    }

    TestServer server;
    const std::shared_ptr<HttpRequestManager> requests = std::make_shared<HttpRequestManager>();
    const platform::LogRecorder log;
};

TEST_F(HttpTest, BuildsUrlsWithTheirQuery) {
    server.Answer({{.body = "fine"}});
    const struct {
        const char* name;
        const char* path;
        HttpOptions options;
        const char* target;
    } cases[] = {
        {"no parameters", "/a", {}, "/a"},
        {"parameters are escaped",
         "/a",
         {.queryParams = {{"Z&", "1 + ü"}, {"A", "=?"}}},
         "/a?Z%26=1%20%2B%20%C3%BC&A=%3D%3F"},
        {"URL with its own query",
         "/a?sig=1",
         {.queryParams = {{"A", "2"}}, .hasBakedQueryString = true},
         "/a?sig=1&A=2"},
        {"cache busting", "/a", {.cacheBust = true}, "/a?__cb="},
        {"parameters and cache busting", "/a", {.queryParams = {{"A", "2"}}, .cacheBust = true}, "/a?A=2&__cb="},
        {"own query and cache busting", "/a?s", {.cacheBust = true, .hasBakedQueryString = true}, "/a?s&__cb="},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto response = TestServer::Await(requests->Get(server.Url(c.path), c.options));
        EXPECT_TRUE(response.Success);
        EXPECT_EQ(response.Bytes, "fine");
        const std::string target = server.Requests().back().target;
        EXPECT_EQ(response.Url, server.Url(target));
        if (c.options.cacheBust)
            EXPECT_TRUE(target.starts_with(c.target) && target.size() == strlen(c.target) + 18) << target;
        else
            EXPECT_EQ(target, c.target);
    }
}

TEST_F(HttpTest, CacheBustingParametersAreUnique) {
    server.Answer({{}});
    for (int i = 0; i < 2; ++i) {
        platform::SetTestDate(platform::TestNoon);
        TestServer::Await(requests->Get(server.Url("/a"), {.cacheBust = true}));
    }
    EXPECT_NE(Targets().front(), Targets().back());
}

TEST_F(HttpTest, SendsBodiesWithTheirMethodAndType) {
    server.Answer({{}});
    const HttpOptions plain, ownType{.headers = {{"content-type", "text/odd"}, {"Session-Id", "7"}}};
    TestServer::Await(requests->Post(server.Url(), R"({"a":1})", plain));
    TestServer::Await(requests->Post(server.Url(), "", plain));
    TestServer::Await(requests->PostBytes(server.Url(), std::string("a\0b", 3), plain));
    TestServer::Await(requests->Put(server.Url(), std::string(3 << 20, 'x'), ownType));

    const auto received = server.Requests();
    ASSERT_EQ(received.size(), 4u);
    EXPECT_EQ(received[0].method + received[0].body, R"(POST{"a":1})");
    EXPECT_EQ(received[0].headers.at("content-type"), "application/json");
    EXPECT_EQ(received[1].method, "GET");
    EXPECT_EQ(received[2].method + received[2].body, std::string("POSTa\0b", 7));
    EXPECT_EQ(received[2].headers.at("content-type"), "application/binary");
    EXPECT_EQ(received[3].method, "PUT");
    EXPECT_EQ(received[3].body.size(), size_t(3 << 20));
    EXPECT_FALSE(received[3].headers.contains("expect"));
    EXPECT_EQ(received[3].headers.at("content-type"), "text/odd");
    EXPECT_EQ(received[3].headers.at("session-id"), "7");
}

TEST_F(HttpTest, RetriesWhateverWentWrong) {
    server.Answer({{.status = 503, .body = "busy"},
                   {.body = "half an answ", .failure = Failure::CutOff},
                   {.failure = Failure::Close},
                   {.body = "at last"}});
    const HttpOptions options{.cacheBust = true, .retry = true};
    const auto response = TestServer::Await(requests->Post(server.Url(), "{}", options));
    EXPECT_TRUE(response.Success);
    EXPECT_EQ(response.Bytes, "at last");
    const auto targets = Targets();
    ASSERT_EQ(targets.size(), 4u);
    EXPECT_EQ(std::ranges::count(targets, targets[0]), 4)
        << "retries repeat the same URL, so that the server can detect duplicates";
    EXPECT_EQ(server.Requests()[3].body, "{}");
    EXPECT_EQ(log.Count("Retrying " + response.Url + " - 0 503 4 bytes"), 1);
}

TEST_F(HttpTest, GivesUpAfterThreeRetries) {
    server.Answer({{.status = 204}});
    const auto response = TestServer::Await(requests->Get(server.Url("/a?signature=secret"), {.retry = true}));
    EXPECT_FALSE(response.Success);
    EXPECT_EQ(response.StatusCode, 204);
    EXPECT_EQ(Targets().size(), 4u);
    EXPECT_EQ(log.Count("Retrying "), 3);
    EXPECT_EQ(log.Count("after 3 attempts: 204"), 1);
    EXPECT_EQ(log.Count("secret"), 0);

    EXPECT_FALSE(TestServer::Await(requests->Get(server.Url(), {})).Success);
    EXPECT_EQ(Targets().size(), 5u);
}

TEST_F(HttpTest, Status403CanCountAsSuccess) {
    server.Answer({{.status = 403, .body = "none yet"}});
    const auto response = TestServer::Await(requests->Get(server.Url(), {.retry = true, .fourOhThreeIsFine = true}));
    EXPECT_TRUE(response.Success);
    EXPECT_EQ(response.StatusCode, 403);
    EXPECT_EQ(Targets().size(), 1u);
}

TEST_F(HttpTest, UnreachableServersGiveAFailedResponse) {
    const std::string url = std::make_unique<TestServer>()->Url();
    const auto response = TestServer::Await(requests->Get(url, {}));
    EXPECT_FALSE(response.Success);
    EXPECT_EQ(response.StatusCode, 0);
    EXPECT_NE(response.Error, "");
    EXPECT_THROW(TestServer::Await(requests->Get("file:///etc/passwd", {})), std::invalid_argument);
}

TEST_F(HttpTest, UsesSignedUrlsUnchanged) {
    server.Answer({{.body = "state"}});
    StorageUrl url{.FullUrl = server.Url("/blob?sig=%2B"), .MetaData = {{"x-kind", "save"}}};
    EXPECT_EQ(TestServer::Await(requests->Execute(url)).Bytes, "state");
    url.Action = SignedUrlAction::Post;
    EXPECT_TRUE(TestServer::Await(requests->Execute(url, "bytes")).Success);

    const auto received = server.Requests();
    EXPECT_EQ(received[0].method + received[0].target, "GET/blob?sig=%2B");
    EXPECT_EQ(received[1].method + received[1].target, "PUT/blob?sig=%2B");
    EXPECT_EQ(received[1].body, "bytes");
    EXPECT_EQ(received[0].headers.at("x-kind") + received[1].headers.at("x-kind"), "savesave");
}

TEST_F(HttpTest, ReadsStoredFilesInOneAttempt) {
    const StorageUrl url{.FullUrl = server.Url("/blob")};
    server.Answer({{.status = 304}, {.status = 404, .body = "gone"}, {.failure = Failure::Close}});
    EXPECT_TRUE(TestServer::Await(HTTP2Helper::Execute(url))->Success);
    const auto missing = TestServer::Await(HTTP2Helper::Execute(url));
    EXPECT_FALSE(missing->Success);
    EXPECT_EQ(missing->Bytes, "gone");
    EXPECT_THROW(TestServer::Await(HTTP2Helper::Execute(url)), std::runtime_error);

    const StorageUrl forWriting{.Action = SignedUrlAction::Post, .FullUrl = server.Url("/blob")};
    EXPECT_FALSE(TestServer::Await(HTTP2Helper::Execute(forWriting)));
    EXPECT_EQ(log.Count("Unsupported HTTP2 Action Post"), 1);
}

TEST_F(HttpTest, AllowsUnencryptedHttpOnlyForLocalhost) {
    for (const char* url : {"https://play.example/a", "http://localhost:80/a", "http://127.0.0.1/a"})
        EXPECT_TRUE(IsSafeAddress(url)) << url;
    for (const char* url : {"http://play.example/a", "http://127.0.0.1.evil.test/a", "file:///a"})
        EXPECT_FALSE(IsSafeAddress(url)) << url;
}

TEST_F(HttpTest, SendsTheAuthorizationHeaderOnlyToTheService) {
    Environment::Current = std::make_shared<Environment>();
    SetApiHost(platform::HostOf(server.Url()));
    TestServer other;
    other.Answer({{.body = "elsewhere"}});
    server.Serve([&](const TestServer::Request& request) -> TestServer::Reply {
        if (request.target != "/away") return {};
        return {.status = 302, .headers = {{"Location", other.Url()}}};
    });
    TestServer::Await(requests->Post(server.Url("/Storage"), "{}", {}));
    TestServer::Await(requests->Execute({.Action = SignedUrlAction::Post, .FullUrl = server.Url("/Blob/1")}, "save"));
    EXPECT_EQ(TestServer::Await(requests->Get(server.Url("/away"), {})).Bytes, "elsewhere");
    TestServer::Await(requests->Get(other.Url("/picture"), {}));
    const auto chat = std::make_shared<ChatClient>("ws" + server.Url("/ws").substr(4));
    chat->Start();
    for (int i = 0; i < 5000 && server.Requests().size() < 4; ++i) {
        chat->Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    EXPECT_EQ(server.Requests().size(), 4u);
    for (const auto& request : server.Requests())
        EXPECT_EQ(request.headers.at("authorization"), HashBody("")) << request.target;
    EXPECT_EQ(other.Requests().size(), 2u);
    for (const auto& request : other.Requests())
        EXPECT_FALSE(request.headers.contains("authorization")) << request.target;

    SetApiHost("Play.example:443"); // with a capital letter and the default port
    for (const char* url : {"https://play.example/a", "https://play.example:443/a"})
        EXPECT_FALSE(AuthHeaders(url).empty());
    for (const char* url : {"http://play.example/a", "https://play.example:4430/a", "https://play.example.evil.test/a",
                            "https://play.example@evil.test/a", "file:///a"})
        EXPECT_TRUE(AuthHeaders(url).empty()) << url;
    SetApiHost("");
    EXPECT_TRUE(AuthHeaders("https://play.example/a").empty());
    Environment::Current.reset();
}

TEST(LatestResponseTest, RejectsOutdatedResponses) {
    LatestResponse latest;
    constexpr std::int64_t run = std::int64_t(1) << 32;
    const std::pair<std::int64_t, bool> answers[] = {{run + 2, true}, {run + 1, false}, {run + 2, true}, {1, true}};
    for (const auto& [number, isAccepted] : answers)
        EXPECT_EQ(latest.AcceptIfLatest({{"AnswerNumber", number}}), isAccepted) << number;
}

TEST_F(HttpTest, CallbacksBecomeTasks) {
    std::function<void(int, std::string)> callback;
    const auto pair = CallbackWrapper<int, std::string>::Await([&](auto done) { callback = done; });
    EXPECT_FALSE(pair.IsReady());
    callback(1, "first");
    callback(2, "second");
    EXPECT_EQ(pair.Result(), std::tuple(1, std::string("first")));
    EXPECT_EQ(CallbackWrapper<int>::Await([](auto done) { done(3); }).Result(), 3);
}

} // namespace client
