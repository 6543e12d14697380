#pragma once

#include "analytics/Stats.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "platform/devices/DeviceBridge.h"

namespace client {

/// Asks for the player's privacy consent where the law requires it. Attribution, analytics and ads depend on the
/// answer; the game's own service needs no consent.
class ComplianceManager : public platform::Object {
public:
    /// While it is Unknown, nothing may be sent, but events may be queued.
    enum class Permission { Unknown, Given, Refused };
    /// Returns the player's latest answer. It may change at any time.
    Permission CurrentPermission() const;

    /// Completes once the player has consented, possibly much later in the settings; never without consent.
    platform::Task<bool> WaitForConsent() const { return consentGiven.Wait(); }

    /// Completes once the player has answered the consent form, if one is required. If the consent service times out,
    /// the game continues without permission. `hasForm` is false for the experiment group without a consent form.
    platform::Task<void> Init(bool hasForm);
    /// Whether players are asked for consent at all.
    bool IsExperimentEnabled() const { return hasForm; }
    /// Called every frame. Applies the timeout for the consent service.
    void Update();
    /// Returns whether ads may be requested. Waits for Init if the player has not answered yet.
    platform::Task<bool> CanRequestAds();
    /// Returns "True", "False" or "Uninitialized".
    std::string CanRequestAdsImmediateString() const;

    /// Whether the law requires that players can change their answer.
    bool ShouldShowPrivacySettingsButton() const;
    /// Shows the privacy options. Returns whether ads may be requested afterwards.
    platform::Task<bool> OnPrivacySettingsClicked();

private:
    struct Outcome {
        bool canShowAds = false;
        std::string details;
    };
    platform::Task<Outcome> RequestConsent();
    static Outcome CurrentOutcome();
    static StatsProps GetStatProps(const Outcome& outcome);

    void ResolveIfGiven() {
        if (CurrentPermission() == Permission::Given) consentGiven.Resolve(true);
    }

    bool hasForm = true;
    platform::Promise<bool> initialized, consentGiven;
    platform::Promise<platform::DeviceAnswer<bool>> consentInformation; ///< whether the country requires consent
    std::optional<platform::Seconds> timeoutAt;
};

} // namespace client
