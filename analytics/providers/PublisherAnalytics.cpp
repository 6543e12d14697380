#include "analytics/providers/PublisherAnalytics.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/net/ServiceClient.h"
#include "app/util/ApplicationVersion.h"

namespace client {

using platform::Task;

namespace {

constexpr std::size_t maxQueuedEvents = 200;
constexpr platform::Seconds retryDelay(60);

/// Whether a request reports this event at most once, as an empty object. All other events are sent in lists.
bool IsOncePerRequest(std::string_view member) { return member == "DAU" || member == "Install"; }

Task<bool> PostEvents(std::string action, json::object body) {
    co_return (co_await PostAction("/Analytics", {{"Action", std::move(action)}}, std::move(body), false)).Successful;
}

} // namespace

json::object PublisherAnalytics::CommonMembers() const {
    const Environment& environment = *Environment::Current;
    return {{"GameSessionToken", gameToken},
            {"UserSessionToken", userToken},
            {"AppId", GameConstants::AppId},
            {"DeviceId", Environment::DeviceId()},
            {"Platform", environment.Platform},
            {"AppVersion", game::ToVersionString(environment.AppVersion.value_or(game::ApplicationVersion()))}};
}

void PublisherAnalytics::Configure(const json::object& section) {
    isEnabled = SafeGetBool(section, "Enabled");
    disabledMembers.clear();
    constexpr std::pair<const char*, const char*> switches[] = {
        {"ShouldLogAdImpressions", "AdImpressions"}, {"ShouldLogInstalls", "Install"}, {"ShouldLogDAU", "DAU"}};
    for (const auto& [name, member] : switches)
        if (!SafeGetBool(section, name, true)) disabledMembers.insert(member);
}

void PublisherAnalytics::QueueEvent(std::string_view member, json::object details) {
    if (IsOncePerRequest(member) && std::ranges::find(queuedEvents, member, &QueuedEvent::member) != queuedEvents.end())
        return;
    queuedEvents.push_back({member, std::move(details)});
    if (queuedEvents.size() > maxQueuedEvents) queuedEvents.pop_front();
}

void PublisherAnalytics::LogInstall() { QueueEvent("Install"); }
void PublisherAnalytics::LogDAU() { QueueEvent("DAU"); }

void PublisherAnalytics::LogRevenue(const Purchase& purchase) {
    if (isEnabled)
        QueueEvent("IAPLogs", {{"Package", purchase.ProductId}, {"MSRPPennies", std::llround(purchase.Dollars * 100)}});
}

void PublisherAnalytics::LogSubscriptionBegin(const std::string& productId, int pennies, int days, int freeDays) {
    if (isEnabled)
        QueueEvent("SubscriptionLogs",
                   {{"Package", productId}, {"MSRPPennies", pennies}, {"FreeDays", freeDays}, {"DurationDays", days}});
}

void PublisherAnalytics::LogAdStart(std::string_view type, const std::string& source) {
    QueueEvent("AdImpressions", {{"AdType", type}, {"Source", source}});
}

void PublisherAnalytics::Update() {
    const auto now = platform::MainLoop::Get().RealTime();
    if (!failedAt || now - *failedAt > retryDelay) Send();
}

void PublisherAnalytics::Send() {
    const bool hasEventsToSend = std::ranges::any_of(
        queuedEvents, [&](const QueuedEvent& event) { return !disabledMembers.contains(event.member); });
    if (hasEventsToSend && isEnabled && !isSending && !gameToken.empty()) WrapErrors(Post());
}

Task<void> PublisherAnalytics::Post() {
    isSending = true;
    json::object body = CommonMembers();
    const auto toSend = std::ranges::stable_partition(
        queuedEvents, [&](const QueuedEvent& event) { return disabledMembers.contains(event.member); });
    const std::vector<QueuedEvent> batch(toSend.begin(), toSend.end());
    queuedEvents.erase(toSend.begin(), toSend.end());
    for (const QueuedEvent& event : batch)
        if (IsOncePerRequest(event.member)) {
            body[event.member] = json::object();
        } else {
            json::value& list = body[event.member];
            (list.is_array() ? list.get_array() : list.emplace_array()).push_back(event.details);
        }
    const bool succeeded = co_await PostEvents("StatsBatch", std::move(body));
    isSending = false;
    failedAt.reset();
    if (succeeded) co_return;
    failedAt = platform::MainLoop::Get().RealTime();
    for (const QueuedEvent& event : batch) QueueEvent(event.member, event.details);
}

void PublisherAnalytics::LogAdImpression(const PaidAdView& view) {
    json::object body = CommonMembers();
    for (auto& [name, value] : json::object{{"AdUnit", view.AdUnitId},
                                            {"AdNetwork", view.AdNetworkName},
                                            {"Country", view.Country},
                                            {"Placement", view.Placement},
                                            {"Revenue", view.Revenue},
                                            {"Segment", view.SegmentName},
                                            {"Source", view.Source},
                                            {"AdNetworkPlacement", view.AdNetworkPlacement},
                                            {"CreativeIdentifier", view.CreativeIdentifier}})
        body[name] = value;
    if (!ApiHost().empty()) WrapErrors(PostEvents("AdImpressionMax", std::move(body)));
}

} // namespace client
