#include "platform/net/TestServer.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>

#include <gtest/gtest.h>

#include <thread>

namespace platform {

using namespace std::chrono_literals;
using namespace std::string_view_literals;
using Failure = TestServer::Failure;

class HttpClientTest : public testing::Test {
protected:
    ~HttpClientTest() override { MainLoop::Get().CancelAllWaits(); }

    TestServer server;
    HttpClient client{{.maxBodyBytes = 1000}};
};

TEST_F(HttpClientTest, FailsOnTimeoutsAndOversizedBodies) {
    server.Serve([](const TestServer::Request& request) -> TestServer::Reply {
        if (request.target == "/silence") return {.failure = Failure::Silence};
        return {.body = std::string(request.target == "/long" ? 1001 : 1000, 'x')};
    });
    HttpClient impatientClient({.idleTimeout = 50ms});
    EXPECT_NE(TestServer::Await(impatientClient.Send({.url = server.Url("/silence")})).error, "");
    const auto tooLong = TestServer::Await(client.Send({.url = server.Url("/long")}));
    EXPECT_EQ(tooLong.error, "the response is too long");
    EXPECT_EQ(tooLong.status, 200);
    const auto longestAllowed = TestServer::Await(client.Send({.url = server.Url()}));
    EXPECT_EQ(longestAllowed.error, "");
    EXPECT_EQ(longestAllowed.body.size(), 1000u);
    EXPECT_FALSE(client.IsBusy());
}

TEST_F(HttpClientTest, UploadsIncreaseTheProgressCount) {
    server.Answer({{.status = 200}});
    const auto progressDuring = [this](const std::string& body) {
        const int before = client.ProgressCount();
        EXPECT_EQ(TestServer::Await(client.Send({"PUT", server.Url(), {}, body})).status, 200);
        return client.ProgressCount() - before;
    };
    EXPECT_GT(progressDuring(std::string(500'000, 'x')), progressDuring("")) << "a long upload counts as progress";
}

TEST_F(HttpClientTest, SlowUploadsDoNotTimeOut) {
    boost::asio::io_context context;
    using boost::asio::ip::tcp;
    tcp::acceptor acceptor(context, {boost::asio::ip::address_v4::loopback(), 0});
    // Limits the receive buffer. A larger one would take the whole body at once, so the upload would not be slow.
    acceptor.set_option(boost::asio::socket_base::receive_buffer_size(8 << 10));
    const std::string body(400'000, 'x');
    const std::jthread slowServer([&] {
        tcp::socket socket = acceptor.accept();
        std::string part(20'000, 0);
        boost::system::error_code error;
        for (std::size_t read = 0; read < body.size() && !error;) {
            read += socket.read_some(boost::asio::buffer(part), error);
            std::this_thread::sleep_for(50ms);
        }
        boost::asio::write(socket, boost::asio::buffer("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"sv), error);
    });
    HttpClient impatientClient({.idleTimeout = 700ms});
    const std::string url = fmt::format("http://127.0.0.1:{}/", acceptor.local_endpoint().port());
    const auto reply = TestServer::Await(impatientClient.Send({"PUT", url, {}, body}));
    EXPECT_EQ(reply.status, 200) << reply.error;
}

TEST_F(HttpClientTest, FollowsRedirectsAndKeepsOnlyTheLastHeaders) {
    server.Serve([](const TestServer::Request& request) -> TestServer::Reply {
        if (request.target == "/new") return {.body = "here", .headers = {{"Kind", " picture "}}};
        return {.status = 302, .headers = {{"Location", "/new"}, {"Old", "1"}}};
    });
    const auto reply = TestServer::Await(client.Send({.url = server.Url("/old")}));
    EXPECT_EQ(reply.body, "here");
    EXPECT_EQ(reply.headers.at("Kind"), "picture");
    EXPECT_FALSE(reply.headers.contains("Old"));
    EXPECT_EQ(TestServer::Await(client.Send({"POST", server.Url("/old"), {}, "{}"})).status, 302);
}

TEST_F(HttpClientTest, WorksAfterARestartHasDroppedItsCallbacks) {
    server.Answer({{.body = "again"}});
    const auto lost = client.Send({.url = server.Url()});
    MainLoop::Get().CancelAllWaits();
    EXPECT_FALSE(client.IsBusy());
    EXPECT_EQ(TestServer::Await(client.Send({.url = server.Url()})).body, "again");
}

TEST_F(HttpClientTest, RejectsHeadersWithLineBreaks) {
    EXPECT_THROW((void)client.Send({.url = server.Url(), .headers = {{"A", "b\r\nC: d"}}}), std::invalid_argument);
}

} // namespace platform
