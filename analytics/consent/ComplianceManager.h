#pragma once

#include "analytics/Stats.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "platform/devices/DeviceBridge.h"

namespace client {

/// Asks for the player's privacy consent where the law requires it.
class ComplianceManager : public platform::Object {
public:
    /// While the permission is Unknown, analytics events may be queued, but not sent.
    enum class Permission { Unknown, Given, Refused };
    /// Returns the player's latest answer; Unknown before the first answer; Given if no consent is required. The player
    /// can change the answer at any time.
    Permission CurrentPermission() const;

    /// Completes when the game has permission. If no consent is required, or if the player has given it before, this
    /// happens during Init(). Otherwise it happens when the player gives it, perhaps much later in the settings.
    platform::Task<bool> WaitForConsent() const { return consentGiven.Wait(); }

    /// Shows the consent form if it is required. Waits for the answer, unless the player has answered in an earlier
    /// session.
    platform::Task<void> Init(bool hasForm);
    /// Whether this player may be asked for consent. False in the experiment group without a consent form.
    bool IsExperimentEnabled() const { return hasForm; }
    /// Ends the wait for the consent service if it does not answer in time. Called in every frame.
    void Update();
    /// Returns whether the game may request ads. If the player has not answered yet, waits for Init.
    platform::Task<bool> CanRequestAds();
    /// Returns whether the game may request ads, as a text for analytics: "True" or "False". Until Init has finished,
    /// returns "Uninitialized" instead of "False".
    std::string CanRequestAdsImmediateString() const;

    /// Whether the settings need a button that opens the privacy options. The law requires this button in some
    /// countries.
    bool ShouldShowPrivacySettingsButton() const;
    /// Shows the privacy options, where the player can give or withdraw consent. Returns whether the game may request
    /// ads afterwards; false if the options cannot be shown.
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
    /// Resolves when the consent service has updated its information, or with an error if that fails or times out.
    platform::Promise<platform::DeviceResult<bool>> consentInformation;
    std::optional<platform::Seconds> timeoutAt;
};

} // namespace client
