#pragma once

#include "platform/core/Task.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"

namespace client {

/// Fetches a reward, and shows what was really given. Whoever taps the next one meanwhile gets that one, too.
///
///     claim->Offer([etid] { return ClaimReached({etid}); });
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
    static bool IsFetching() { return isFetching; }
    /// Something is fetched or shown: most lists keep their order meanwhile.
    static bool IsBusy() { return isFetching || shows > 0; }
    /// A reward was fetched on whichever button, and is shown from now on.
    static inline platform::Signal<> fetched;
    /// It was shown as well.
    static inline platform::Signal<> ended;

    static void Describe(platform::Description& d);

private:
    void OnClaimClicked() { WrapErrors(Fetch()); }
    platform::Errand<void> Fetch();

    Claim fetch;
    Celebration celebrate;
    static inline bool isFetching = false;
    static inline int shows = 0;
};

} // namespace client
