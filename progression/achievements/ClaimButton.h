#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"

namespace client {

/// Claims a reward, and shows what was granted. Only one claim runs at a time; other claim buttons do nothing
/// meanwhile.
///
///     claim->Offer([etid] { return ClaimNextTier(etid); });
class ClaimButton : public platform::Component {
public:
    using Grants = std::vector<game::Grant>;
    /// Returns the granted rewards; nothing if they were claimed already.
    using Claim = std::function<platform::DetachedTask<Grants>()>;
    /// Shows the rewards. By default they fly up.
    using Celebration = std::function<platform::Task<void>(Grants given)>;

    void Offer(Claim claim, Celebration celebration = {});
    /// Hides the button.
    void Withdraw();
    /// Whether a claim is running, on any button.
    static bool IsBusy() { return isBusy; }
    /// Raised after each claim, on any button.
    static inline platform::Signal<> claimEnded;

    static void Describe(platform::Description& d);

private:
    void OnClaimClicked() { WrapErrors(RunClaim()); }
    platform::DetachedTask<void> RunClaim();

    Claim claimFunction;
    Celebration celebrate;
    static inline bool isBusy = false;
};

} // namespace client
