#include "analytics/consent/ComplianceManager.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ConsentData.h"
#include "app/Environment.h"
#include "app/net/HttpRequestManager.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/Devices.h"

namespace client {

using platform::ConsentStatus, platform::Devices;
using platform::Task;

namespace {

constexpr platform::Seconds consentTimeout(10);

platform::ConsentGate& Gate() { return Devices::Get().consent; }

/// Returns the ids of test devices. On these, the consent form is shown in every country.
std::vector<std::string> TestDevices() {
    const Environment& environment = *Environment::Current;
    const std::string ids = environment.Setting("ConsentTestDevices");
    std::vector<std::string> devices;
    if (environment.ComplianceDebugGeographyTestDevicesEnabled() && !ids.empty())
        for (const auto id : std::views::split(ids, ',')) devices.emplace_back(id.begin(), id.end());
    return devices;
}

/// Returns whether to report the result to analytics. The result "not required" is the same at every start, so it is
/// reported only once per device.
bool MarkResultCounted() {
    constexpr const char* countedKey = "ConsentNotRequired";
    platform::Preferences& preferences = Devices::Get().store.preferences;
    if (Gate().Status() != ConsentStatus::NotRequired) return true;
    if (preferences.HasKey(countedKey)) return false;
    preferences.SetInt(countedKey, 1);
    preferences.Save();
    return true;
}

} // namespace

ComplianceManager::Permission ComplianceManager::CurrentPermission() const {
    using enum Permission;
    const ConsentStatus status = Gate().Status();
    if (!hasForm || status == ConsentStatus::NotRequired) return Given;
    if (status != ConsentStatus::Obtained) return Unknown;
    return Gate().CanRequestAds() ? Given : Refused;
}

Task<void> ComplianceManager::Init(bool formExists) {
    hasForm = formExists;
    ResolveIfGiven();
    if (hasForm) {
        const bool wasAnsweredBefore = Gate().Status() == ConsentStatus::Obtained;
        const auto request = RequestConsent();
        if (!wasAnsweredBefore) {
            const Outcome outcome = co_await request;
            logger.Info("Got result from GetCMPConsent {}", outcome.canShowAds);
            if (MarkResultCounted()) Stats::Count(StatsAction::cmp_consent_result, GetStatProps(outcome));
        }
    }
    initialized.Resolve(true);
    ResolveIfGiven();
}

Task<ComplianceManager::Outcome> ComplianceManager::RequestConsent() {
    const std::vector<std::string> devices = TestDevices();
    timeoutAt = platform::MainLoop::Get().RealTime() + consentTimeout;
    // Makes the start-up timeout include the wait for the consent service. Without this hold, the timeout counts only
    // the time in which a request is pending.
    auto startupHold = ServiceLocator::Requests ? ServiceLocator::Requests->Await() : nullptr;
    WrapErrors([](auto answer, auto consentInformation) -> Task<void> {
        consentInformation.Resolve(co_await answer);
    }(Gate().UpdateInformation(devices, !devices.empty()), consentInformation));
    const auto response = co_await consentInformation;
    startupHold.reset();
    if (!response) {
        logger.Error("Failed to fetch consent info with {}", response.error().code);
        co_return Outcome{false, fmt::format("consent error: {}: {}", response.error().code, response.error().message)};
    }
    const auto form = co_await Gate().ShowFormIfRequired();
    if (form) co_return CurrentOutcome();
    logger.Error("Failed to show the consent form: {}", form.error().code);
    co_return Outcome{false, fmt::format("form error: {}: {}", form.error().code, form.error().message)};
}

void ComplianceManager::Update() {
    const bool hasStartupEnded = ServiceLocator::Requests && !ServiceLocator::Requests->AcceptsRequests();
    if (!timeoutAt || (!hasStartupEnded && platform::MainLoop::Get().RealTime() < *timeoutAt)) return;
    timeoutAt.reset();
    consentInformation.Resolve(std::unexpected(platform::DeviceError{.message = "no answer"}));
}

ComplianceManager::Outcome ComplianceManager::CurrentOutcome() {
    const bool canRequest = Gate().CanRequestAds();
    return {canRequest, canRequest ? "CanRequestAds" : "CannotRequestAds"};
}

Task<bool> ComplianceManager::CanRequestAds() {
    if (CurrentPermission() == Permission::Unknown) co_await initialized;
    co_return CurrentPermission() == Permission::Given;
}

std::string ComplianceManager::CanRequestAdsImmediateString() const {
    if (CurrentPermission() == Permission::Given) return "True";
    return initialized.IsResolved() ? "False" : "Uninitialized";
}

bool ComplianceManager::ShouldShowPrivacySettingsButton() const { return hasForm && Gate().RequiresOptions(); }

Task<bool> ComplianceManager::OnPrivacySettingsClicked() {
    const auto form = co_await Gate().ShowOptions();
    const Outcome outcome =
        form ? CurrentOutcome()
             : Outcome{false, fmt::format("form error: {}: {}", form.error().code, form.error().message)};
    ResolveIfGiven();
    Stats::Count(StatsAction::cmp_privacy_settings_result, GetStatProps(outcome));
    co_return outcome.canShowAds;
}

StatsProps ComplianceManager::GetStatProps(const Outcome& outcome) {
    StatsProps properties{{StatsProp::can_show_ads, outcome.canShowAds}, {StatsProp::details, outcome.details}};
    constexpr std::tuple<const char*, StatsProp, StatsProp> groups[] = {
        {"Vendor", StatsProp::vendor_consent_count, StatsProp::vendor_legitimate_interest_count},
        {"Purpose", StatsProp::purpose_consent_count, StatsProp::purpose_legitimate_interest_count},
        {"Publisher", StatsProp::publisher_consent_count, StatsProp::publisher_legitimate_interest_count},
        {"PublisherCustomPurposes", StatsProp::publisher_custom_purposes_consent_count,
         StatsProp::publisher_custom_purposes_legitimate_interest_count}};
    int consents = 0, interests = 0;
    for (const auto& [group, consentCount, interestCount] : groups) {
        const auto counts = ConsentData::CountConsents(group);
        properties[consentCount] = counts.consents;
        properties[interestCount] = counts.legitimateInterests;
        consents += counts.consents;
        interests += counts.legitimateInterests;
    }
    if (const auto additionalConsent = ConsentData::GetAdditionalConsent()) {
        properties[StatsProp::user_consented_ids_count] = int(additionalConsent->consented.size());
        properties[StatsProp::disclosed_ids_count] = int(additionalConsent->disclosed.size());
        consents += int(additionalConsent->consented.size());
    }
    properties[StatsProp::total_consent_count] = consents;
    properties[StatsProp::total_legitimate_interest_count] = interests;
    if (const auto& analytics = ServiceLocator::Analytics) {
        analytics->SetPlayerProperty(StatsUserProp::cmp_total_consent_count, consents);
        analytics->SetPlayerProperty(StatsUserProp::cmp_total_legitimate_interest_count, interests);
    }
    return properties;
}

} // namespace client
