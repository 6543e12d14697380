#include "progression/achievements/ClaimButton.h"

#include "platform/core/ReentrancyGuard.h"
#include "progression/achievements/FlyUpAchievementRewards.h"

namespace client {

void ClaimButton::Describe(platform::Description& d) { d.Optional<&ClaimButton::OnClaimClicked>(); }

void ClaimButton::Offer(Claim claim, Celebration celebration) {
    claimFunction = std::move(claim);
    celebrate = std::move(celebration);
    node->SetActive(true);
}

void ClaimButton::ClearOffer() {
    claimFunction = {};
    node->SetActive(false);
}

platform::DetachedTask<void> ClaimButton::RunClaim() {
    if (!claimFunction) co_return;
    {
        const ReentrancyGuard guard(isBusy);
        if (!guard) co_return;
        // A copy, since the list may reuse this button for another row during the claim.
        const Celebration show = celebrate;
        const Grants grants = co_await claimFunction();
        if (!grants.empty() && show)
            co_await show(grants);
        else if (!grants.empty())
            co_await FlyUpAchievementRewards::Play(grants, true);
    }
    claimEnded();
}

} // namespace client
