#pragma once

#include "platform/core/Task.h"

#include <boost/json.hpp>

#include <deque>
#include <expected>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

namespace json = boost::json;

/// What a facility reports when it fails. The codes are its own; `absent` is every facility's.
struct DeviceError {
    static constexpr int absent = -1;
    int code = 0;
    std::string message, details;
    /// What a partner behind the facility said, such as the one whose ad it was to be.
    int partnerCode = 0;
    std::string partnerMessage;
};
template <class T> using DeviceAnswer = std::expected<T, DeviceError>;

/// Where the calls of all the device's facilities arrive, under names such as "ConsentGate.ShowForm".
/// No phone's system stands behind it: each call is written down, and answered by a script, by a screen that took it
/// over, or with the usual answer. Answers arrive in a later frame, as a phone's do.
class DeviceDesk {
public:
    struct Call {
        Seconds time{0};
        std::string operation;
        json::object arguments;
    };
    using Server = std::function<Task<DeviceAnswer<json::value>>(json::object arguments)>;

    // --- For the facilities.

    /// A call without an answer.
    void Tell(std::string operation, json::object arguments = {});
    /// Something that is known at once.
    template <class T> T Read(std::string_view operation, const T& usual) {
        return json::value_to<T>(Current(operation, json::value_from(usual)));
    }
    /// Something that takes time.
    template <class T = bool> Task<DeviceAnswer<T>> Ask(std::string operation, json::object arguments, const T& usual) {
        return Convert<T>(Answer(std::move(operation), std::move(arguments), json::value_from(usual)));
    }
    /// Whether the device has a facility, such as "AdNetwork", at all.
    bool Has(std::string_view facility) const;

    // --- For who plays the device: tests, the developer's panel, a script file.

    struct Scripted {
        /// Of an object, the named fields replace the usual ones.
        json::value answer;
        std::optional<DeviceError> error;
        std::chrono::milliseconds delay{0};
        int times = 0; ///< then the next one's turn comes; 0 is for ever
    };
    void Script(std::string operation, Scripted answer);
    /// {"record": "calls.txt", "absent": ["AdNetwork"],
    ///  "ProductStore.Buy": [{"answer": false, "times": 1}, {"error": 3, "delay": 500}]}
    /// Beside "error" may stand "message", "details", "partnerCode" and "partnerMessage".
    void Script(const json::object& script);
    void SetAbsent(std::string facility, bool absent = true);
    /// Lets somebody else answer an operation, such as a dialog that plays the store's.
    void Serve(std::string operation, Server server);

    /// The latest calls, the newest last.
    const std::deque<Call>& Calls() const { return calls; }
    /// The latest calls of one operation, the newest last.
    std::vector<json::object> CallsOf(std::string_view operation) const;
    /// Writes every call from now on to a file as well, a line each.
    void RecordTo(const std::filesystem::path& file);

private:
    void Record(std::string operation, json::object arguments);
    json::value Current(std::string_view operation, json::value usual) const;
    Task<DeviceAnswer<json::value>> Answer(std::string operation, json::object arguments, json::value usual);
    template <class T> static Task<DeviceAnswer<T>> Convert(Task<DeviceAnswer<json::value>> answer) {
        const DeviceAnswer<json::value> raw = co_await answer;
        if (!raw) co_return std::unexpected(raw.error());
        co_return json::value_to<T>(*raw);
    }

    std::deque<Call> calls;
    std::map<std::string, std::deque<Scripted>, std::less<>> script;
    std::map<std::string, Server, std::less<>> servers;
    std::set<std::string, std::less<>> absent;
    std::ofstream record;
};

/// How a secret or an id is written down.
constexpr std::string_view SetOrEmpty(std::string_view secret) { return secret.empty() ? "empty" : "set"; }

} // namespace platform
