#include "platform/net/WebSocket.h"
#include "app/util/TempFolder.h"
#include "platform/net/HttpClient.h"
#include "platform/net/TestServer.h"

#include <gtest/gtest.h>

#include <boost/asio.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <dlfcn.h>
#include <netdb.h>
#include <openssl/pem.h>

/// Replaces the system's function: the lookup of "silence.test" takes two seconds and fails.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!name || name != std::string_view("silence.test")) return real(name, service, hints, found);
    std::this_thread::sleep_for(std::chrono::seconds(2));
    return EAI_AGAIN;
}

namespace platform {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;

namespace {

/// A TLS server that joins two messages and sends the result twice.
class TlsEchoServer {
public:
    TlsEchoServer() {
        const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), &EVP_PKEY_free);
        const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), &X509_free);
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -86400);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 86400);
        X509_set_pubkey(certificate.get(), key.get());
        X509_NAME* name = X509_get_subject_name(certificate.get());
        const auto* host = reinterpret_cast<const unsigned char*>("localhost");
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, host, -1, -1, 0);
        X509_set_issuer_name(certificate.get(), name);
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        SSL_CTX_use_certificate(tls.native_handle(), certificate.get());
        SSL_CTX_use_PrivateKey(tls.native_handle(), key.get());
        const std::unique_ptr<FILE, int (*)(FILE*)> file(fopen((folder / "proof").c_str(), "w"), &fclose);
        PEM_write_X509(file.get(), certificate.get());
        asio::co_spawn(context, Listen(), asio::detached);
    }
    ~TlsEchoServer() { unsetenv("SSL_CERT_FILE"); }

    /// Connects to this host name, with this file of trusted certificates. Returns what the server has sent.
    std::string ReceiveFrom(const std::string& host, const char* certificateFile) {
        setenv("SSL_CERT_FILE", (folder / certificateFile).c_str(), 1);
        const auto socket =
            std::make_shared<WebSocket>(fmt::format("wss://{}:{}", host, acceptor.local_endpoint().port()));
        std::string received;
        socket->received.Add(*socket, [&](const std::string& text) {
            received += text + ".";
            if (received.size() > 4) socket->Close();
        });
        socket->Send("te");
        socket->opened.Add(*socket, [&] { socket->Send("a"); }); // sent while "te" is still on its way
        for (int i = 0; i < 5000 && socket->GetState() != WebSocket::State::Closed; ++i) {
            context.poll();
            socket->Update(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(socket->GetState(), WebSocket::State::Closed);
        return received;
    }

    /// Requests a page. Returns its status, or 0 without an answer.
    int RequestPage() {
        const std::jthread serving([this](const std::stop_token& end) {
            while (!end.stop_requested()) context.run_for(std::chrono::milliseconds(1));
        });
        HttpClient client;
        const auto reply = client.Send({.url = fmt::format("https://localhost:{}", acceptor.local_endpoint().port())});
        return TestServer::Await(reply).status;
    }

private:
    asio::awaitable<void> Listen() {
        while (true) {
            beast::websocket::stream<asio::ssl::stream<tcp::socket>> socket(
                co_await acceptor.async_accept(asio::use_awaitable), tls);
            try {
                co_await socket.next_layer().async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
                co_await socket.async_accept(asio::use_awaitable);
                beast::flat_buffer text;
                for (int part = 0; part < 2; ++part) co_await socket.async_read(text, asio::use_awaitable);
                for (int answer = 0; answer < 2; ++answer)
                    co_await socket.async_write(text.data(), asio::use_awaitable);
                co_await socket.async_read(text, asio::use_awaitable); // until the client disconnects
            } catch (const boost::system::system_error&) {
            }
        }
    }

    const client::TempFolder folder;
    asio::ssl::context tls{asio::ssl::context::tls_server};
    asio::io_context context;
    tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
};

} // namespace

TEST(WebSocketTest, ConnectsOnlyToServersWithAValidCertificate) {
    TlsEchoServer server;
    EXPECT_EQ(server.ReceiveFrom("localhost", "proof"), "tea.tea.");
    EXPECT_EQ(server.ReceiveFrom("127.0.0.1", "proof"), "") << "the certificate does not match the host name";
    EXPECT_EQ(server.ReceiveFrom("localhost", "nothing"), "") << "a self-signed certificate is not trusted";
    EXPECT_EQ(server.RequestPage(), 0) << "HTTPS requests also reject an untrusted certificate";
}

TEST(WebSocketTest, SlowDnsLookupsDoNotBlock) {
    const auto begin = std::chrono::steady_clock::now();
    std::make_shared<WebSocket>("ws://silence.test")->Update();
    HttpClient client({.idleTimeout = std::chrono::milliseconds(50)});
    EXPECT_NE(TestServer::Await(client.Send({.url = "http://silence.test"})).error, "");
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(1500));
}

} // namespace platform
