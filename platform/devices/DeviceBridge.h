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

/// An error of one of the device's facilities. Each facility defines its own error codes, except `absent`: the device
/// lacks the facility.
struct DeviceError {
    static constexpr int absent = -1;
    int code = 0;
    std::string message, details;
    /// The error code of a third party, such as the network that should have delivered an ad; 0 if there is none.
    int partnerCode = 0;
    std::string partnerMessage;
};
template <class T> using DeviceResult = std::expected<T, DeviceError>;

/// Simulates the services of a phone, such as the app store or the ad network.
class DeviceBridge {
public:
    struct Call {
        Seconds time{0};
        std::string operation;
        json::object arguments;
    };
    using Responder = std::function<Task<DeviceResult<json::value>>(json::object arguments)>;

    // --- Called by the facilities, such as ConsentGate.

    /// Sends a call that needs no answer.
    void Send(std::string operation, json::object arguments = {});
    /// Returns the device's value immediately, without waiting for a later frame. Returns `defaultAnswer` unless a
    /// script sets another value.
    template <class T> T Read(std::string_view operation, const T& defaultAnswer) {
        return json::value_to<T>(ReadAnswer(operation, json::value_from(defaultAnswer)));
    }
    /// Requests a value, which arrives in a later frame.
    template <class T = bool>
    Task<DeviceResult<T>> Ask(std::string operation, json::object arguments, const T& defaultAnswer) {
        return Convert<T>(Answer(std::move(operation), std::move(arguments), json::value_from(defaultAnswer)));
    }
    /// Whether the device has a facility, such as "AdNetwork", at all.
    bool Has(std::string_view facility) const;

    // --- For simulating the device: tests, the developer's panel, a script file.

    struct ScriptedAnswer {
        /// If null, the default answer applies. If an object, its fields override those of the default answer. Any
        /// other value replaces the default answer.
        json::value answer;
        std::optional<DeviceError> error;
        std::chrono::milliseconds delay{0};
        int times = 0; ///< how often this answer is used before the next one follows; 0 for no limit
    };
    void Script(std::string operation, ScriptedAnswer answer);
    /// Reads a script, such as
    /// {"record": "calls.txt", "absent": ["AdNetwork"],
    ///  "ProductStore.Buy": [{"answer": false, "times": 1}, {"error": 3, "delay": 500}]}
    /// An entry with "error" may also set "message", "details", "partnerCode" and "partnerMessage".
    void Script(const json::object& script);
    void SetAbsent(std::string facility, bool absent = true);
    /// Registers a callback that answers the calls of an operation. For example, it can show a dialog of the game in
    /// place of the app store's. Answers from a script take precedence.
    void Serve(std::string operation, Responder responder);

    /// The latest recorded calls, the newest last.
    const std::deque<Call>& Calls() const { return calls; }
    /// The arguments of the latest recorded calls of one operation, the newest last.
    std::vector<json::object> CallsOf(std::string_view operation) const;
    /// Appends every call from now on to this file, one per line.
    void RecordTo(const std::filesystem::path& file);

private:
    void Record(std::string operation, json::object arguments);
    json::value ReadAnswer(std::string_view operation, json::value defaultAnswer) const;
    Task<DeviceResult<json::value>> Answer(std::string operation, json::object arguments, json::value defaultAnswer);
    template <class T> static Task<DeviceResult<T>> Convert(Task<DeviceResult<json::value>> answer) {
        const DeviceResult<json::value> raw = co_await answer;
        if (!raw) co_return std::unexpected(raw.error());
        co_return json::value_to<T>(*raw);
    }

    std::deque<Call> calls;
    std::map<std::string, std::deque<ScriptedAnswer>, std::less<>> script;
    std::map<std::string, Responder, std::less<>> responders;
    std::set<std::string, std::less<>> absent;
    std::ofstream recordFile;
};

/// Returns "set" or "empty" in place of a secret or an id, which must not appear in the recorded calls.
constexpr std::string_view RedactSecret(std::string_view secret) { return secret.empty() ? "empty" : "set"; }

} // namespace platform
