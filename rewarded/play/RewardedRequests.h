#pragma once

#include "app/net/ServiceClient.h"

namespace client {

/// The requests to the service that pays for playing. Each answer contains the player's account, some also the offers.
struct RewardedAction {
    enum AcceptedAnswer {
        WithoutError, ///< success with the error code 0
        IfSuccessful, ///< success with any error code
        IfReadable,   ///< any valid answer, even a failure
    };
    const char* name;
    AcceptedAnswer accepted;
    bool containsOffers = false;
};
namespace RewardedActions {
inline constexpr RewardedAction Init{"Init", RewardedAction::WithoutError, true},
    Refresh{"Refresh", RewardedAction::IfSuccessful, true}, CollectOffer{"CollectOffer", RewardedAction::IfReadable},
    DirectCompleteOffer{"DirectCompleteOffer", RewardedAction::IfReadable},
    MarkOffersExtended{"MarkOffersExtended", RewardedAction::IfReadable},
    Cashout{"Cashout", RewardedAction::IfReadable}, Withdraw{"Withdraw", RewardedAction::IfSuccessful},
    DevAdmin{"DevAdmin", RewardedAction::IfSuccessful};
} // namespace RewardedActions

/// Returns the members that Init needs besides the common ones. Their order matters.
json::object InitMembers(const ServiceCaller& caller, const std::string& country);
/// Returns the members of a DirectCompleteOffer request. The protocol requires the hash, which contains no secret and
/// proves nothing.
json::object DirectCompleteMembers(std::int64_t playerId, std::int64_t offerId, std::int64_t unixTime);

/// Returns none if the request was refused or lost, or if the answer is invalid. Logs the error code, but no content.
platform::Task<std::optional<json::object>> SendRewardedRequest(RewardedAction action, ServiceCaller caller,
                                                                json::object members);

} // namespace client
