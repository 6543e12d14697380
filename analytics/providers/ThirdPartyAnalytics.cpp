#include "analytics/providers/ThirdPartyAnalytics.h"

#include "app/Environment.h"
#include "platform/devices/Devices.h"

#include <random>

namespace client {

namespace {
/// Returns the player's variants as text: "a_1,b_2" means variant 1 of experiment a and variant 2 of experiment b.
std::string ToText(std::initializer_list<const std::map<std::string, int>*> experiments) {
    std::string text;
    for (const auto* assigned : experiments)
        for (const auto& [name, variant] : *assigned)
            text += fmt::format("{}{}_{}", text.empty() ? "" : ",", name, variant);
    return text;
}
} // namespace

void ThirdPartyAnalytics::SetAttribution(const platform::InstallSource& source) {
    SetText(NameOf(StatsUserProp::ad_campaign), source.campaign);
    SetText(NameOf(StatsUserProp::ad_creative), source.creative);
    SetText(NameOf(StatsUserProp::ad_network), source.network);
}

void ThirdPartyAnalytics::LogExperiments(const std::map<std::string, int>& gameExperiments,
                                         const std::map<std::string, int>&) {
    SetText("fx_experiments", ToText({&gameExperiments}));
}

// --- Product analytics

void ProductAnalytics::Start() { service.Start(Environment::Current->Setting("AmplitudeApiKey")); }

void ProductAnalytics::SetUserId(std::int64_t id) {
    service.SetUserId(std::to_string(id));
    SetText(NameOf(StatsUserProp::customUserId), std::to_string(id));
}

void ProductAnalytics::LogExperiments(const std::map<std::string, int>& gameExperiments,
                                      const std::map<std::string, int>& rewarded) {
    SetText("fx_experiments", ToText({&gameExperiments, &rewarded}));
}

void ProductAnalytics::Count(std::string_view action, const StatsProps& properties) {
    json::object members;
    for (const auto& [property, value] : properties)
        members[NameOf(property)] = std::visit([](const auto& typedValue) { return json::value(typedValue); }, value);
    service.Event(action, std::move(members));
}

// --- Messaging platform

void MessagingAnalytics::Start() {
    auto& preferences = platform::Devices::Get().store.preferences;
    // Name of the preference that records that this device has already sent the properties below.
    constexpr const char* initializedKey = "firebase_split_init_props";
    if (preferences.HasKey(initializedKey)) return;
    preferences.SetInt(initializedKey, 1);
    preferences.Save();
    const auto now =
        std::chrono::duration_cast<std::chrono::milliseconds>(platform::UtcClock::now() - platform::UnixEpoch);
    for (const char* name : {"custom_first_open_a", "custom_first_open_b"}) SetText(name, std::to_string(now.count()));
    std::random_device source;
    SetText("split_test_cohort", std::to_string(std::uniform_int_distribution(1, 100)(source)));
    service.SetUserProperty("split_test_name", nullptr);
}

void MessagingAnalytics::SetUserId(std::int64_t id) {
    SetText(NameOf(StatsUserProp::customUserId), std::to_string(id));
}

void MessagingAnalytics::Count(std::string_view action, const StatsProps& properties) {
    json::object members;
    for (const auto& [property, value] : properties)
        if (const bool* flag = std::get_if<bool>(&value))
            members[NameOf(property)] = *flag ? "True" : "False";
        else
            members[NameOf(property)] =
                std::visit([](const auto& typedValue) { return json::value(typedValue); }, value);
    service.Event(FormatEventName(action), std::move(members));
}

void MessagingAnalytics::LogAdImpression(const PaidAdView& view) {
    const json::object members{{"ad_platform", view.AdPlatform}, {"ad_source", view.AdNetworkName},
                               {"ad_unit_name", view.AdUnitId},  {"ad_format", view.Source},
                               {"currency", view.Currency},      {"value", view.Revenue}};
    for (const char* event : {"ad_impression", "custom_ad_impression"}) service.Event(event, members);
}

std::string MessagingAnalytics::FormatEventName(std::string_view name) {
    std::string formatted;
    for (const char c : name) {
        const char letter = c == '-' ? '_' : c;
        const bool isAllowed = (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
                               (letter >= 'a' && letter <= 'z') || letter == '_';
        if (isAllowed) formatted += letter;
    }
    return formatted;
}

} // namespace client
