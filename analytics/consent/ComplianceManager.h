#pragma once

#include "analytics/Stats.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "platform/devices/DeviceDesk.h"

namespace client {

/// Asks players about their privacy where the law wants it, and answers for all who tell others something about them:
/// attribution, analytics and ads. The game's own service needs no consent.
class ComplianceManager : public platform::Object {
public:
    /// While it is unknown, nothing leaves the device; what counts may wait for the answer.
    enum class Permission { Unknown, Given, Refused };
    /// The player's latest answer, whenever it was given. It may change at any time.
    Permission MayReport() const;

    /// Ends when he has agreed, now or in the settings much later; never for those who don't.
    platform::Task<bool> UntilGiven() const { return given.Wait(); }

    /// Ends once the player has answered, however long he takes. When nobody tells whether he has to be asked, the game
    /// goes on without permission. `isUsed` is false for players of an experiment without any of this.
    platform::Task<void> Init(bool isUsed);
    /// Whether anybody is asked at all.
    bool IsExperimentEnabled() const { return isUsed; }
    /// Every frame: nobody waits for a silent service for ever.
    void Update();
    /// Waits for Init where it has to.
    platform::Task<bool> CanRequestAds();
    /// "True", "False" or "Uninitialized".
    std::string CanRequestAdsImmediateString() const;

    /// Whether players must be able to change their mind.
    bool ShouldShowPrivacySettingsButton() const;
    /// Whether ads may be requested afterwards.
    platform::Task<bool> OnPrivacySettingsClicked();

private:
    struct Outcome {
        bool canShowAds = false;
        std::string details;
    };
    platform::Task<Outcome> Ask();
    static Outcome Answered();
    static StatsProps GetStatProps(const Outcome& outcome);

    void NoteAnswer() {
        if (MayReport() == Permission::Given) given.Resolve(true);
    }

    bool isUsed = true;
    platform::Promise<bool> initialized, given;
    platform::Promise<platform::DeviceAnswer<bool>> informed; ///< whether consent is required here
    std::optional<platform::Seconds> patienceEnds;
};

} // namespace client
