#include "platform/devices/DeviceBridge.h"

namespace platform {

namespace {

constexpr size_t maxRecordedCalls = 5000;

/// All operations that return an answer. Scripts for any other operation are rejected.
constexpr std::string_view answeredOperations[] = {
    "AdNetwork.BannerHeight",
    "AdNetwork.CountryCode",
    "AdNetwork.GetAdvice",
    "AdNetwork.Load",
    "AdNetwork.LoadNative",
    "AdNetwork.RequestBid",
    "AdNetwork.Show",
    "AdNetwork.Start",
    "AdNetwork.Version",
    "ConsentGate.AskForTracking",
    "ConsentGate.IsRequired",
    "ConsentGate.PartnerConsent",
    "ConsentGate.ShowForm",
    "ConsentGate.ShowFormIfRequired",
    "ConsentGate.ShowOptions",
    "ConsentGate.TrackingStatus",
    "ConsentGate.UpdateInformation",
    "DeviceHost.AdvertisingId",
    "DeviceHost.AppSetId",
    "DeviceHost.Facts",
    "DeviceHost.IsOnline",
    "DeviceHost.Preset",
    "DeviceStore.DownloadSize",
    "MessageHub.AskPermission",
    "MessageHub.GetToken",
    "MessageHub.LaunchData",
    "MessageHub.Prepare",
    "MessageHub.Subscribe",
    "MessageHub.Unsubscribe",
    "ProductStore.Buy",
    "ProductStore.LoadCatalogue",
    "SignInProviders.FirstKind",
    "SignInProviders.InviteFriends",
    "SignInProviders.SecondKind",
    "SignInProviders.SocialNetwork",
    "SignInProviders.SocialNetworkLimited",
    "SignInProviders.StartSocialNetwork",
    "SignInProviders.SupportsFirstKind",
    "SystemServices.Alert",
    "SystemServices.AskForReview",
    "SystemServices.ComposeMail",
    "SystemServices.CropPicture",
    "SystemServices.MayReadPictures",
    "SystemServices.OpenUrl",
    "SystemServices.PickPicture",
    "SystemServices.Share",
    "SystemServices.UsesBrowser",
    "Telemetry.AttributionId",
    "Telemetry.InstallSource",
};
static_assert(std::ranges::is_sorted(answeredOperations));

void CheckOperation(std::string_view name) {
    if (!std::ranges::binary_search(answeredOperations, name))
        throw std::invalid_argument(fmt::format("\"{}\" is not an operation with an answer", name));
}

/// Returns the current name of a facility or operation in a script file. Older files have the earlier name.
std::string CurrentName(std::string name) {
    constexpr std::string_view formerName = "SystemSheets";
    if (name == formerName || name.starts_with("SystemSheets.")) name.replace(0, formerName.size(), "SystemServices");
    return name;
}

std::string_view FacilityOf(std::string_view operation) { return operation.substr(0, operation.find('.')); }

/// Returns `answer`, with missing fields taken from the default answer.
json::value Merge(json::value defaultAnswer, const json::value& answer) {
    if (answer.is_null()) return defaultAnswer;
    if (!defaultAnswer.is_object() || !answer.is_object()) return answer;
    for (const auto& [name, value] : answer.get_object()) defaultAnswer.get_object()[name] = value;
    return defaultAnswer;
}

DeviceBridge::ScriptedAnswer ParseScriptedAnswer(const json::object& step) {
    DeviceBridge::ScriptedAnswer scripted;
    if (const auto* answer = step.if_contains("answer")) scripted.answer = *answer;
    if (const auto* error = step.if_contains("error")) {
        const auto text = [&](const char* name) {
            const auto* value = step.if_contains(name);
            return value ? json::value_to<std::string>(*value) : std::string();
        };
        const auto* partnerCode = step.if_contains("partnerCode");
        scripted.error = {.code = error->to_number<int>(),
                          .message = text("message"),
                          .details = text("details"),
                          .partnerCode = partnerCode ? partnerCode->to_number<int>() : 0,
                          .partnerMessage = text("partnerMessage")};
    }
    if (const auto* delay = step.if_contains("delay"))
        scripted.delay = std::chrono::milliseconds(delay->to_number<int>());
    if (const auto* times = step.if_contains("times")) scripted.times = times->to_number<int>();
    return scripted;
}

Task<DeviceResult<json::value>> Deliver(DeviceResult<json::value> answer, std::chrono::milliseconds delay) {
    co_await NextFrame();
    if (delay > delay.zero()) co_await Wait(delay);
    co_return answer;
}

Task<DeviceResult<json::value>> Deliver(DeviceBridge::Responder responder, json::object arguments,
                                        json::value defaultAnswer) {
    co_await NextFrame();
    auto answer = co_await responder(std::move(arguments));
    if (answer) answer = Merge(std::move(defaultAnswer), *answer);
    co_return answer;
}

} // namespace

void DeviceBridge::Send(std::string operation, json::object arguments) {
    if (Has(FacilityOf(operation))) Record(std::move(operation), std::move(arguments));
}

bool DeviceBridge::Has(std::string_view facility) const { return !absent.contains(facility); }

void DeviceBridge::SetAbsent(std::string facility, bool isAbsent) {
    if (isAbsent)
        absent.insert(std::move(facility));
    else
        absent.erase(facility);
}

json::value DeviceBridge::ReadAnswer(std::string_view operation, json::value defaultAnswer) const {
    CheckOperation(operation);
    const auto found = script.find(operation);
    return found == script.end() ? defaultAnswer : Merge(std::move(defaultAnswer), found->second.front().answer);
}

Task<DeviceResult<json::value>> DeviceBridge::Answer(std::string operation, json::object arguments,
                                                     json::value defaultAnswer) {
    CheckOperation(operation);
    const auto facility = FacilityOf(operation);
    if (!Has(facility))
        return Deliver(std::unexpected(DeviceError{DeviceError::absent, fmt::format("the device has no {}", facility)}),
                       {});
    Record(operation, arguments);
    const auto found = script.find(operation);
    if (found == script.end()) {
        const auto responder = responders.find(operation);
        return responder == responders.end()
                   ? Deliver(std::move(defaultAnswer), {})
                   : Deliver(responder->second, std::move(arguments), std::move(defaultAnswer));
    }

    auto& steps = found->second;
    const ScriptedAnswer step = steps.front();
    if (step.times == 1) {
        steps.pop_front();
        if (steps.empty()) script.erase(found);
    } else if (step.times > 1) {
        --steps.front().times;
    }
    if (step.error) return Deliver(std::unexpected(*step.error), step.delay);
    return Deliver(Merge(std::move(defaultAnswer), step.answer), step.delay);
}

void DeviceBridge::Script(std::string operation, ScriptedAnswer answer) {
    CheckOperation(operation);
    auto& steps = script[std::move(operation)];
    // If the last answer has no limit, it would be used forever, so the new answer replaces it.
    if (!steps.empty() && steps.back().times == 0) steps.pop_back();
    steps.push_back(std::move(answer));
}

void DeviceBridge::Script(const json::object& whole) {
    for (const auto& [name, value] : whole) {
        if (name == "absent") {
            for (const auto& facility : value.as_array()) SetAbsent(CurrentName(json::value_to<std::string>(facility)));
        } else if (name == "record") {
            RecordTo(json::value_to<std::string>(value));
        } else if (const auto* steps = value.if_array()) {
            for (const auto& step : *steps) Script(CurrentName(name), ParseScriptedAnswer(step.as_object()));
        } else {
            Script(CurrentName(name), ParseScriptedAnswer(value.as_object()));
        }
    }
}

void DeviceBridge::Serve(std::string operation, Responder responder) {
    CheckOperation(operation);
    responders[std::move(operation)] = std::move(responder);
}

std::vector<json::object> DeviceBridge::CallsOf(std::string_view operation) const {
    std::vector<json::object> found;
    for (const Call& call : calls)
        if (call.operation == operation) found.push_back(call.arguments);
    return found;
}

void DeviceBridge::RecordTo(const std::filesystem::path& file) { recordFile.open(file, std::ios::app); }

void DeviceBridge::Record(std::string operation, json::object arguments) {
    const Seconds now = MainLoop::Get().RealTime();
    if (recordFile.is_open())
        recordFile << fmt::format("{:.3f} {} {}", now.count(), operation, json::serialize(arguments)) << std::endl;
    calls.push_back({now, std::move(operation), std::move(arguments)});
    if (calls.size() > maxRecordedCalls) calls.pop_front();
}

} // namespace platform
