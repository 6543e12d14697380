#pragma once

#include "platform/devices/DeviceStore.h"

#include <optional>

namespace platform {

enum class ConsentStatus { Unknown = 0, NotRequired = 1, Required = 2, Obtained = 3 };

/// Asks for the player's privacy consent in countries where the law requires it.
class ConsentGate {
public:
    ConsentGate(DeviceBridge& bridge, DeviceStore& store) : bridge(bridge), store(store) {}

    /// Updates the information whether the player's consent is required. Call this at every start, before the other
    /// functions.
    Task<DeviceResult<bool>> UpdateInformation(const std::vector<std::string>& testDevices, bool pretendsEurope);
    /// Shows the consent form if consent is required and the player has not answered yet.
    Task<DeviceResult<bool>> ShowFormIfRequired();
    Task<DeviceResult<bool>> ShowOptions();
    ConsentStatus Status();
    /// Whether the game must offer a way to change the consent later, such as a button in the settings.
    bool RequiresOptions() { return IsRequired(); }
    bool CanRequestAds();
    void Reset();

    /// Returns whether the player has consented to one ad partner; none if the player was not asked.
    std::optional<bool> PartnerConsent(int partnerId);
    /// Asks an ad partner to store as little data as possible.
    void LimitPartnerData() { bridge.Send("ConsentGate.LimitPartnerData"); }

    /// Returns the system's permission to track the player across apps: -2 if the system never asks, -1 unavailable, 0
    /// not yet asked, 1 restricted, 2 denied, 3 granted.
    int TrackingStatus() { return bridge.Read("ConsentGate.TrackingStatus", -2); }
    Task<DeviceResult<bool>> AskForTracking() { return bridge.Ask("ConsentGate.AskForTracking", {}, false); }

private:
    bool IsRequired() { return bridge.Read("ConsentGate.IsRequired", false); }
    Task<DeviceResult<bool>> ShowForm(std::string operation, bool defaultAnswer = true);

    DeviceBridge& bridge;
    DeviceStore& store;
    const std::shared_ptr<bool> isUpdated = std::make_shared<bool>(false);
};

} // namespace platform
