#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"

namespace client {

/// A button that claims a reward and then shows what was granted. Only one claim runs at a time. Until it ends, taps on
/// other claim buttons do nothing.
///
///     claim->Offer([etid] { return ClaimNextTier(etid); });
class ClaimButton : public platform::Component {
public:
    using Grants = std::vector<game::Grant>;
    /// Claims the rewards and returns them. Returns an empty list if they were claimed already.
    using Claim = std::function<platform::DetachedTask<Grants>()>;
    /// Shows the granted rewards. By default a banner shows them.
    using Celebration = std::function<platform::Task<void>(Grants grants)>;

    void Offer(Claim claim, Celebration celebration = {});
    /// Withdraws the offered reward and hides the button.
    void ClearOffer();
    /// Whether a claim is running, started by any claim button.
    static bool IsBusy() { return isBusy; }
    /// Raised after each claim, whichever button started it.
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
