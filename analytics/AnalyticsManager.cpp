#include "analytics/AnalyticsManager.h"

#include "analytics/consent/ComplianceManager.h"
#include "analytics/providers/Attribution.h"
#include "analytics/providers/PublisherAnalytics.h"
#include "analytics/providers/ThirdPartyAnalytics.h"
#include "app/logging/BugSnagManager.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"

#include <random>

namespace client {

namespace {

constexpr std::size_t maxQueuedReports = 500;

ComplianceManager::Permission Permission() {
    return ServiceLocator::Compliance ? ServiceLocator::Compliance->CurrentPermission()
                                      : ComplianceManager::Permission::Unknown;
}

} // namespace

void AnalyticsManager::AddProvider(std::shared_ptr<AnalyticsProvider> provider, Sampler sampler) {
    provider->sampler = std::move(sampler);
    destinations.push_back({std::move(provider)});
}

void AnalyticsManager::AddStandardProviders() {
    platform::Telemetry& device = platform::Devices::Get().telemetry;
    Sampler sampler = Sampler::ByUser();
    // The sampler selects players by their user id. Until that id is known, it uses this random number instead.
    std::random_device source;
    sampler.SetUserId(std::uniform_int_distribution(0, std::numeric_limits<int>::max())(source));
    AddProvider(std::make_shared<ProductAnalytics>(device.product, "Amplitude"), std::move(sampler));
    AddProvider(std::make_shared<PublisherAnalytics>());
    AddProvider(std::make_shared<MessagingAnalytics>(device.messaging, "Firebase"));
    AddProvider(std::make_shared<Attribution>());
}

// --- Consent and delivery

void AnalyticsManager::SendOrQueue(Report report) {
    if (destinations.empty()) return;
    switch (Permission()) {
    case ComplianceManager::Permission::Given:
        if (queuedReports.empty()) return SendNow(report);
        break; // earlier reports are still queued and must be sent first, so this report is queued too
    case ComplianceManager::Permission::Refused: return;
    case ComplianceManager::Permission::Unknown: break;
    }
    queuedReports.push_back(std::move(report));
    if (queuedReports.size() > maxQueuedReports) queuedReports.pop_front();
}

void AnalyticsManager::SetFact(const std::string& fact, Report report) {
    auto& [version, latestReport] = facts[fact];
    ++version;
    latestReport = std::move(report);
}

void AnalyticsManager::SendNow(const Report& report) {
    ForEach([this](Destination& destination) {
        if (!std::exchange(destination.hasStarted, true)) destination.provider->Start();
        for (const auto& [name, fact] : facts)
            if (std::exchange(destination.facts[name], fact.first) != fact.first) fact.second(destination);
    });
    SendPlayerProperties();
    ForEach(report);
}

void AnalyticsManager::ForEach(const Report& report) {
    for (Destination& destination : destinations) {
        try {
            report(destination);
        } catch (const std::exception& error) {
            logger.Error("{} failed: {}", destination.provider->Section(), error.what());
        }
    }
}

void AnalyticsManager::Update() {
    const auto permission = Permission();
    if (!queuedReports.empty() && permission != ComplianceManager::Permission::Unknown) {
        const auto reports = std::exchange(queuedReports, {});
        if (permission == ComplianceManager::Permission::Given)
            for (const Report& report : reports) SendNow(report);
    }
    if (permission == ComplianceManager::Permission::Given)
        ForEach([](Destination& destination) { destination.provider->Update(); });
}

void AnalyticsManager::OnPause() {
    if (Permission() == ComplianceManager::Permission::Given)
        ForEach([](Destination& destination) { destination.provider->OnPause(); });
}

void AnalyticsManager::LoadInstrumentationConfiguration(const json::object& analytics) {
    ForEach([&](Destination& destination) {
        const json::object* section = SafeGetDict(analytics, destination.provider->Section());
        destination.provider->Configure(section ? *section : json::object());
        if (section) destination.provider->sampler.Configure(*section);
    });
}

// --- Properties of the player

void AnalyticsManager::SetProperty(Destination& destination, std::string_view name, const json::value& value) {
    const auto sentProperty = destination.sentProperties.find(name);
    if (sentProperty != destination.sentProperties.end() && sentProperty->second == value) return;
    destination.sentProperties.insert_or_assign(std::string(name), value);
    destination.provider->SetPlayerProperty(name, value);
}

void AnalyticsManager::SendPlayerProperties() {
    const long frame = platform::MainLoop::Get().FrameCount();
    if (std::exchange(refreshedFrame, frame) == frame) return;
    ForEach([](Destination& destination) {
        const Sampler& sampler = destination.provider->sampler;
        SetProperty(destination, NameOf(StatsUserProp::global_sample), sampler.GetGlobalSampleRate());
        SetProperty(destination, NameOf(StatsUserProp::is_globally_sampled), sampler.IsGloballySampled());
    });
    if (!describePlayer) return;
    describePlayer([this](StatsUserProp property, const json::value& value) {
        ForEach([&](Destination& destination) { SetProperty(destination, NameOf(property), value); });
    });
}

void AnalyticsManager::SetPlayerProperty(const std::string& property, json::value value) {
    SetFact(property, [=](Destination& destination) { SetProperty(destination, property, value); });
}

void AnalyticsManager::SetUserId(std::int64_t id) {
    ForEach([id](Destination& destination) { destination.provider->sampler.SetUserId(id); });
    SetFact("user id", [id](Destination& destination) { destination.provider->SetUserId(id); });
}

void AnalyticsManager::SetAttribution(const platform::InstallSource& source) {
    SetFact("attribution", [source](Destination& destination) { destination.provider->SetAttribution(source); });
}

void AnalyticsManager::SetSplitTest(const std::string& name) {
    if (!name.empty())
        SetFact("split test",
                [name](Destination& destination) { SetProperty(destination, "split_test_name", json::value(name)); });
}

void AnalyticsManager::SetTokens(const std::string& userToken, const std::string& gameToken) {
    ForEach([&](Destination& destination) { destination.provider->SetTokens(userToken, gameToken); });
}

void AnalyticsManager::LogTarnwickExperiments(std::map<std::string, int> assigned) {
    experiments = std::move(assigned);
    SetExperimentsFact();
}

void AnalyticsManager::LogRewardedExperiments(std::map<std::string, int> assigned) {
    if (assigned == rewardedExperiments) return; // the service sends the same experiments with every response
    rewardedExperiments = std::move(assigned);
    SetExperimentsFact();
}

void AnalyticsManager::SetExperimentsFact() {
    SetFact("experiments", [gameExperiments = experiments, rewarded = rewardedExperiments](Destination& destination) {
        destination.provider->LogExperiments(gameExperiments, rewarded);
    });
}

// --- Events

void AnalyticsManager::Count(StatsAction action, StatsProps properties) {
    for (const Listener& listener : listeners) listener(action, properties);
    const auto additionalSource = properties.find(StatsProp::additional_source),
               source = properties.find(StatsProp::source);
    if (const auto first = additionalSource == properties.end() ? source : additionalSource; first != properties.end())
        properties[StatsProp::primary_source] = StatsValue(first->second);
    SendOrQueue([action, properties = std::move(properties)](Destination& destination) {
        const float rate = destination.provider->sampler.RateFor(NameOf(action));
        if (rate <= 0) return;
        StatsProps counted = properties;
        counted[StatsProp::sample] = rate;
        destination.provider->Count(NameOf(action), counted);
    });
}

void AnalyticsManager::LogInstall() {
    SendOrQueue([](Destination& destination) { destination.provider->LogInstall(); });
}

void AnalyticsManager::LogDAU() {
    SendOrQueue([](Destination& destination) { destination.provider->LogDAU(); });
}

void AnalyticsManager::LogRevenue(const Purchase& purchase) {
    SendOrQueue([purchase](Destination& destination) { destination.provider->LogRevenue(purchase); });
}

void AnalyticsManager::LogMilestone(const std::string& name) {
    SendOrQueue([name](Destination& destination) { destination.provider->LogMilestone(name); });
}

void AnalyticsManager::LogSubscriptionBegin(const std::string& productId, int pennies, int durationDays, int freeDays) {
    SendOrQueue([=](Destination& destination) {
        destination.provider->LogSubscriptionBegin(productId, pennies, durationDays, freeDays);
    });
}

void AnalyticsManager::LogAdStart(const std::string& type, const std::string& source) {
    if (type == "interstitial" && ServiceLocator::BugSnag)
        ServiceLocator::BugSnag->LogBreadCrumb("Interstitial Video Began - " + source);
    SendOrQueue([=](Destination& destination) { destination.provider->LogAdStart(type, source); });
}

void AnalyticsManager::LogAdImpression(const PaidAdView& view) {
    SendOrQueue([view](Destination& destination) { destination.provider->LogAdImpression(view); });
}

} // namespace client
