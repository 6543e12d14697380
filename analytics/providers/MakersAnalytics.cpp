#include "analytics/providers/MakersAnalytics.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/net/ServiceClient.h"
#include "app/util/ApplicationVersion.h"

namespace client {

using platform::Task;

namespace {

constexpr std::size_t maxFacts = 200;
constexpr platform::Seconds pauseAfterFailure(60);

/// Whether a request holds this member at most once; all others are lists.
bool IsOncePerRequest(std::string_view member) { return member == "DAU" || member == "Install"; }

Task<bool> PostFacts(std::string action, json::object body) {
    co_return (co_await PostAction("/Analytics", {{"Action", std::move(action)}}, std::move(body), false)).Successful;
}

} // namespace

json::object MakersAnalytics::CommonMembers() const {
    const Environment& environment = *Environment::Current;
    return {{"GameSessionToken", gameToken},
            {"UserSessionToken", userToken},
            {"AppId", GameConstants::AppId},
            {"DeviceId", Environment::DeviceId()},
            {"Platform", environment.Platform},
            {"AppVersion", game::ToVersionString(environment.AppVersion.value_or(game::ApplicationVersion()))}};
}

void MakersAnalytics::Configure(const json::object& section) {
    isEnabled = SafeGetBool(section, "Enabled");
    disabledMembers.clear();
    constexpr std::pair<const char*, const char*> switches[] = {
        {"ShouldLogAdImpressions", "AdImpressions"}, {"ShouldLogInstalls", "Install"}, {"ShouldLogDAU", "DAU"}};
    for (const auto& [name, member] : switches)
        if (!SafeGetBool(section, name, true)) disabledMembers.insert(member);
}

void MakersAnalytics::AddFact(std::string_view member, json::object about) {
    if (IsOncePerRequest(member) && std::ranges::find(facts, member, &Fact::member) != facts.end()) return;
    facts.push_back({member, std::move(about)});
    if (facts.size() > maxFacts) facts.pop_front();
}

void MakersAnalytics::LogInstall() { AddFact("Install"); }
void MakersAnalytics::LogDAU() { AddFact("DAU"); }

void MakersAnalytics::LogRevenue(const Purchase& purchase) {
    if (isEnabled)
        AddFact("IAPLogs", {{"Package", purchase.ProductId}, {"MSRPPennies", std::llround(purchase.Dollars * 100)}});
}

void MakersAnalytics::LogSubscriptionBegin(const std::string& productId, int pennies, int days, int freeDays) {
    if (isEnabled)
        AddFact("SubscriptionLogs",
                {{"Package", productId}, {"MSRPPennies", pennies}, {"FreeDays", freeDays}, {"DurationDays", days}});
}

void MakersAnalytics::LogAdStart(std::string_view type, const std::string& source) {
    AddFact("AdImpressions", {{"AdType", type}, {"Source", source}});
}

void MakersAnalytics::Update() {
    const auto now = platform::MainLoop::Get().RealTime();
    if (!failedAt || now - *failedAt > pauseAfterFailure) Send();
}

void MakersAnalytics::Send() {
    const bool hasFactsToSend =
        std::ranges::any_of(facts, [&](const Fact& fact) { return !disabledMembers.contains(fact.member); });
    if (hasFactsToSend && isEnabled && !isSending && !gameToken.empty()) WrapErrors(Post());
}

Task<void> MakersAnalytics::Post() {
    isSending = true;
    json::object body = CommonMembers();
    const auto sent =
        std::ranges::stable_partition(facts, [&](const Fact& fact) { return disabledMembers.contains(fact.member); });
    const std::vector<Fact> batch(sent.begin(), sent.end());
    facts.erase(sent.begin(), sent.end());
    for (const Fact& fact : batch)
        if (IsOncePerRequest(fact.member)) {
            body[fact.member] = json::object();
        } else {
            json::value& list = body[fact.member];
            (list.is_array() ? list.get_array() : list.emplace_array()).push_back(fact.about);
        }
    const bool succeeded = co_await PostFacts("StatsBatch", std::move(body));
    isSending = false;
    failedAt.reset();
    if (succeeded) co_return;
    failedAt = platform::MainLoop::Get().RealTime();
    for (const Fact& fact : batch) AddFact(fact.member, fact.about);
}

void MakersAnalytics::LogAdImpression(const PaidAdView& view) {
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
    if (!ApiHost().empty()) WrapErrors(PostFacts("AdImpressionMax", std::move(body)));
}

} // namespace client
