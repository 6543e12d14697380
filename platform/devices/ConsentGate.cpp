#include "platform/devices/ConsentGate.h"

namespace platform {

namespace {

constexpr const char* purposeKey = "IABTCF_PurposeConsents";
constexpr const char* consentKeys[] = {purposeKey,
                                       "IABTCF_VendorConsents",
                                       "IABTCF_VendorLegitimateInterests",
                                       "IABTCF_PurposeLegitimateInterests",
                                       "IABTCF_PublisherConsent",
                                       "IABTCF_PublisherLegitimateInterests",
                                       "IABTCF_PublisherCustomPurposesConsents",
                                       "IABTCF_PublisherCustomPurposesLegitimateInterests",
                                       "IABTCF_SpecialFeaturesOptIns"};
constexpr std::pair<const char*, int> integerKeys[] = {
    {"IABTCF_gdprApplies", 1},   {"IABTCF_CmpSdkID", 300},          {"IABTCF_CmpSdkVersion", 1},
    {"IABTCF_PolicyVersion", 4}, {"IABTCF_PurposeOneTreatment", 0}, {"IABTCF_UseNonStandardTexts", 0}};
constexpr std::string_view allPurposes = "1111111111", noPurposes = "0000000000";

Task<DeviceResult<bool>> SaveConsent(Task<DeviceResult<bool>> form, DeviceStore* store) {
    const auto granted = co_await form;
    if (!granted) co_return granted;
    Preferences& shared = store->sharedPreferences;
    for (const auto& [key, value] : integerKeys) shared.SetInt(key, value);
    shared.SetString("IABTCF_PublisherCC", "DE");
    for (const char* key : consentKeys) shared.SetString(key, *granted ? allPurposes : noPurposes);
    shared.SetString("IABTCF_AddtlConsent", *granted ? "2~1.35.41~dv.9.21" : "2~~dv.1.9.21.35.41");
    shared.Save();
    co_return true;
}

Task<DeviceResult<bool>> MarkWhenUpdated(Task<DeviceResult<bool>> update, std::shared_ptr<bool> isUpdated) {
    const auto answer = co_await update;
    if (answer) *isUpdated = true;
    co_return answer;
}

} // namespace

Task<DeviceResult<bool>> ConsentGate::UpdateInformation(const std::vector<std::string>& testDevices,
                                                        bool pretendsEurope) {
    return MarkWhenUpdated(bridge.Ask("ConsentGate.UpdateInformation",
                                      {{"testDevices", testDevices.size()}, {"pretendsEurope", pretendsEurope}}, true),
                           isUpdated);
}

Task<DeviceResult<bool>> ConsentGate::ShowFormIfRequired() {
    if (Status() != ConsentStatus::Required) return bridge.Ask("ConsentGate.ShowFormIfRequired", {}, true);
    return ShowForm("ConsentGate.ShowForm");
}

Task<DeviceResult<bool>> ConsentGate::ShowOptions() {
    // The last argument is the result if the device does not show a form.
    return ShowForm("ConsentGate.ShowOptions", Status() != ConsentStatus::Obtained || CanRequestAds());
}

Task<DeviceResult<bool>> ConsentGate::ShowForm(std::string operation, bool defaultAnswer) {
    return SaveConsent(bridge.Ask(std::move(operation), {}, defaultAnswer), &store);
}

ConsentStatus ConsentGate::Status() {
    if (store.sharedPreferences.HasKey(purposeKey)) return ConsentStatus::Obtained;
    if (!*isUpdated) return ConsentStatus::Unknown;
    return IsRequired() ? ConsentStatus::Required : ConsentStatus::NotRequired;
}

bool ConsentGate::CanRequestAds() {
    const auto status = Status();
    return status == ConsentStatus::NotRequired ||
           (status == ConsentStatus::Obtained && store.sharedPreferences.GetString(purposeKey) == allPurposes);
}

void ConsentGate::Reset() {
    bridge.Send("ConsentGate.Reset");
    for (const std::string& key : store.sharedPreferences.Keys())
        if (key.starts_with("IABTCF_")) store.sharedPreferences.DeleteKey(key);
    store.sharedPreferences.Save();
}

std::optional<bool> ConsentGate::PartnerConsent(int partnerId) {
    const auto consents = bridge.Read<std::map<std::string, bool>>("ConsentGate.PartnerConsent", {});
    const auto found = consents.find(std::to_string(partnerId));
    return found == consents.end() ? std::nullopt : std::optional(found->second);
}

} // namespace platform
