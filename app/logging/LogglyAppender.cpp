#include "app/logging/LogglyAppender.h"

#include "app/GameConstants.h"
#include "app/logging/LoggingConfigurationManager.h"
#include "app/logging/LogSources.h"
#include "app/logging/LogSpooler.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/StringUtils.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"

namespace client {

using platform::MainLoop;

namespace {

constexpr platform::Seconds flushInterval(5);
constexpr int maxTextLength = 5000;

} // namespace

void LogglyAppender::HandleLog(std::string message, std::string stackTrace, std::string_view kind) {
    if (message.size() < 2 || (kind != "Error" && kind != "Exception")) return;
    // Lines of the game's own loggers begin with "-[".
    const bool isFromGameLogger = message[0] == '-' || message[1] == '[';
    if (Environment::Current && Environment::Current->UnsampleLogs) {
        LogSpooler::LogConsoleError(message, stackTrace, kind);
    } else if (const auto player = LogSources::Get().LoadedPlayerId(); player && !isFromGameLogger) {
        LogSpooler::LogConsoleError(message, stackTrace, kind);
        if (!LoggingConfigurationManager::IsSampled(LoggingConfigurationManager::UnstructuredSampleRate, player))
            return;
    }
    if (!isFromGameLogger)
        // Lines of the game's own loggers are left out here, because HandleLogLine() adds them to the trace itself.
        LogSources::Trace(fmt::format("{} {}\n{}", kind, message, stackTrace));
    if (!url.empty()) queue.push_back({std::move(message), std::move(stackTrace), std::string(kind)});
}

void LogglyAppender::Update() {
    const auto now = MainLoop::Get().RealTime();
    if (queue.empty() || !flushing.expired() || now - lastFlushTime <= flushInterval) return;
    lastFlushTime = now;
    platform::WrapErrors(FlushNow());
}

platform::Task<> LogglyAppender::FlushNow() {
    const auto token = std::make_shared<char>();
    flushing = token;
    const auto batch = std::exchange(queue, {});
    // The responses are ignored: lost errors are not sent again.
    for (const Record& record : batch) co_await platform::HttpClient::Get().Send(ToRequest(url, record));
}

platform::HttpRequest LogglyAppender::ToRequest(const std::string& url, const Record& record) {
    std::string body;
    const auto add = [&](std::string_view name, std::string_view value) {
        body += fmt::format("{}{}={}", body.empty() ? "" : "&", name, platform::EscapeUrl(value));
    };
    const auto addIfNotEmpty = [&](std::string_view name, const std::string& value) {
        if (!value.empty()) add(name, value);
    };
    const auto& sources = LogSources::Get();
    auto& device = platform::Devices::Get().host;

    add("LEVEL", record.kind);
    add("Message", TruncateString(record.message, maxTextLength, "..."));
    add("Stack_Trace", TruncateStringMiddle(record.stackTrace, maxTextLength, "...TRUNCATED..."));
    add("Device_Model", device.Facts().model);
    if (const auto& environment = Environment::Current) {
        add("AppId", fmt::to_string(GameConstants::AppId));
        add("Application_Environment", GameConstants::EnvName);
        add("Device_Platform", environment->Platform);
        if (environment->AppVersion) add("Application_Version", ToVersionString(*environment->AppVersion));
        if (sources.manifestVersion) addIfNotEmpty("Manifest_Version", sources.manifestVersion());
        if (sources.contentVersion) addIfNotEmpty("Content_Version", sources.contentVersion());
        const std::int64_t account = sources.gameAccountId ? sources.gameAccountId() : 0;
        if (const auto player = sources.LoadedPlayerId().value_or(account)) add("Player_Id", fmt::to_string(player));
        if (ServiceLocator::Preferences) add("Locale", ServiceLocator::Preferences->Locale());
    }
    if (sources.geoIp) {
        const game::GeoIpInformation location = sources.geoIp();
        if (sources.MayIdentify()) addIfNotEmpty("IP", location.ip());
        addIfNotEmpty("Country", location.country());
        if (sources.MayIdentify()) addIfNotEmpty("City", location.city());
    }
    if (sources.MayIdentify()) add("Device_IDFA", device.DeviceId());
    return {"POST", url, {{"Content-Type", "application/x-www-form-urlencoded"}}, std::move(body)};
}

} // namespace client
