#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"

namespace client {

/// Fetches a reward, and shows what was really given. One at a time in the whole game: a tap meanwhile does nothing.
///
///     claim->Offer([etid] { return ClaimNext(etid); });
class ClaimButton : public platform::Component {
public:
    using Grants = std::vector<game::Grant>;
    /// What was given; nothing where somebody else was faster.
    using Claim = std::function<platform::Errand<Grants>()>;
    /// How it is shown: flying up, unless another way is named.
    using Celebration = std::function<platform::Task<void>(Grants given)>;

    void Offer(Claim claim, Celebration celebration = {});
    /// Nothing waits any more.
    void Withdraw();
    /// Something is fetched or shown.
    static bool IsBusy() { return isBusy; }
    /// A claim has ended, on whichever button.
    static inline platform::Signal<> ended;

    static void Describe(platform::Description& d);

private:
    void OnClaimClicked() { WrapErrors(Fetch()); }
    platform::Errand<void> Fetch();

    Claim fetch;
    Celebration celebrate;
    static inline bool isBusy = false;
};

} // namespace client
