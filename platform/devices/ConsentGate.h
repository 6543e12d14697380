#pragma once

#include "platform/devices/DeviceStore.h"

#include <optional>

namespace platform {

enum class ConsentStatus { Unknown = 0, NotRequired = 1, Required = 2, Obtained = 3 };

/// Asks players about their privacy, where the law wants it: the script's "ConsentGate.IsRequired" says whether here.
/// What they answer stays in the device's shared preferences, under the names that all ad services read.
class ConsentGate {
public:
    ConsentGate(DeviceDesk& desk, DeviceStore& store) : desk(desk), store(store) {}

    /// To be called at every start, before anything else is asked here.
    Task<DeviceAnswer<bool>> UpdateInformation(const std::vector<std::string>& testDevices, bool pretendsEurope);
    /// End when the form is closed, or none was needed.
    Task<DeviceAnswer<bool>> ShowFormIfRequired();
    Task<DeviceAnswer<bool>> ShowOptions();
    ConsentStatus Status();
    /// Whether players must be able to change their mind.
    bool RequiresOptions() { return IsRequired(); }
    bool CanRequestAds();
    void Reset();

    /// What the player told one ad partner, if he was asked.
    std::optional<bool> PartnerConsent(int provider);
    /// Asks an ad partner to keep as little as he can.
    void LimitPartnerData() { desk.Tell("ConsentGate.LimitPartnerData"); }

    /// Whether the system lets the game follow the player into other apps; -2 where it never asks.
    int TrackingStatus() { return desk.Read("ConsentGate.TrackingStatus", -2); }
    Task<DeviceAnswer<bool>> AskForTracking() { return desk.Ask("ConsentGate.AskForTracking", {}, false); }

private:
    bool IsRequired() { return desk.Read("ConsentGate.IsRequired", false); }
    Task<DeviceAnswer<bool>> ShowForm(std::string operation, bool usual = true);

    DeviceDesk& desk;
    DeviceStore& store;
    const std::shared_ptr<bool> isUpdated = std::make_shared<bool>(false);
};

} // namespace platform
