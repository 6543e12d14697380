#pragma once

#include "app/net/ServiceClient.h"

namespace client {

/// A request to the service that pays players for completed offers.
struct RewardedAction {
    enum AcceptedResponse {
        WithoutError, ///< accepts responses that report success with the error code 0
        IfSuccessful, ///< accepts responses that report success, with any error code
        IfReadable,   ///< accepts any valid response, even one that reports a failure
    };
    const char* name;
    AcceptedResponse accepted;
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

/// Returns the fields that an Init request needs in addition to the common ones.
json::object InitMembers(const ServiceCaller& caller, const std::string& country);
/// Returns the fields of a request that completes an offer. Their hash contains no secret, so it does not protect the
/// request.
json::object DirectCompleteMembers(std::int64_t playerId, std::int64_t offerId, std::int64_t unixTime);

/// Sends a request and returns the members of the response. Returns none if the service rejects the request or sends no
/// valid response.
platform::Task<std::optional<json::object>> SendRewardedRequest(RewardedAction action, ServiceCaller caller,
                                                                json::object members);

} // namespace client
