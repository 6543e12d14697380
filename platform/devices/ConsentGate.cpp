#include "platform/devices/ConsentGate.h"

namespace platform {

namespace {

constexpr const char* purposes = "IABTCF_PurposeConsents";
constexpr std::string_view all = "1111111111", none = "0000000000";

Task<DeviceAnswer<bool>> Keep(Task<DeviceAnswer<bool>> form, DeviceStore* store) {
    const auto granted = co_await form;
    if (!granted) co_return granted;
    Preferences& shared = store->sharedPreferences;
    shared.SetInt("IABTCF_gdprApplies", 1);
    for (const char* key : {purposes, "IABTCF_VendorConsents"}) shared.SetString(key, *granted ? all : none);
    shared.Save();
    co_return true;
}

} // namespace

Task<DeviceAnswer<bool>> ConsentGate::UpdateInformation(const std::vector<std::string>& testDevices,
                                                        bool pretendsEurope) {
    isUpdated = true;
    return desk.Ask("ConsentGate.UpdateInformation",
                    {{"testDevices", testDevices.size()}, {"pretendsEurope", pretendsEurope}}, true);
}

Task<DeviceAnswer<bool>> ConsentGate::ShowFormIfRequired() {
    if (Status() != ConsentStatus::Required) return desk.Ask("ConsentGate.ShowFormIfRequired", {}, true);
    return ShowForm("ConsentGate.ShowForm");
}

Task<DeviceAnswer<bool>> ConsentGate::ShowOptions() {
    // Who only looks at the options and closes them changes nothing.
    return ShowForm("ConsentGate.ShowOptions", Status() != ConsentStatus::Obtained || CanRequestAds());
}

Task<DeviceAnswer<bool>> ConsentGate::ShowForm(std::string operation, bool usual) {
    return Keep(desk.Ask(std::move(operation), {}, usual), &store);
}

ConsentStatus ConsentGate::Status() {
    if (store.sharedPreferences.HasKey(purposes)) return ConsentStatus::Obtained;
    if (!isUpdated) return ConsentStatus::Unknown;
    return IsRequired() ? ConsentStatus::Required : ConsentStatus::NotRequired;
}

bool ConsentGate::CanRequestAds() {
    const auto status = Status();
    return status == ConsentStatus::NotRequired ||
           (status == ConsentStatus::Obtained && store.sharedPreferences.GetString(purposes) == all);
}

void ConsentGate::Reset() {
    desk.Tell("ConsentGate.Reset");
    for (const char* key : {purposes, "IABTCF_VendorConsents", "IABTCF_gdprApplies"})
        store.sharedPreferences.DeleteKey(key);
    store.sharedPreferences.Save();
}

std::optional<bool> ConsentGate::PartnerConsent(int provider) {
    const auto known = desk.Read<std::map<std::string, bool>>("ConsentGate.PartnerConsent", {});
    const auto found = known.find(std::to_string(provider));
    return found == known.end() ? std::nullopt : std::optional(found->second);
}

} // namespace platform
