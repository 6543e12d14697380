#pragma once

#include "platform/net/HttpClient.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace platform {

/// A web server on a free local port, for tests. It gives prepared answers, and simulates failures on request.
class TestServer {
public:
    struct Request {
        std::string method, target, body;
        std::map<std::string, std::string> headers; ///< names in lower case
    };
    enum class Failure {
        None,
        Close,  ///< closes the connection without an answer
        CutOff, ///< closes the connection in the middle of the body
        Silence ///< never answers
    };
    struct Reply {
        int status = 200;
        std::string body;
        NameValuePairs headers;
        Failure failure = Failure::None;
    };

    TestServer();
    ~TestServer();

    /// Returns "http://127.0.0.1:1234" and the path.
    std::string Url(std::string_view path = "/") const;

    /// Sets the replies to the next requests, in this order. All further requests get the last reply again.
    void Answer(std::vector<Reply> replies);
    /// Calls the handler for each request, on another thread, instead of giving prepared replies.
    void Serve(std::function<Reply(const Request&)> handler);

    std::vector<Request> Requests() const;

    /// Runs frames until the task has ended. Fails the test if this takes more than 20 seconds.
    template <class T> static const ValueOf<T>& Await(const Task<T>& task) {
        AwaitReady([&] { return task.IsReady(); });
        return task.Result();
    }

private:
    static void AwaitReady(const std::function<bool()>& isReady);

    struct Listener;
    std::unique_ptr<Listener> listener;
};

} // namespace platform
