#pragma once

#include "app/net/ServiceClient.h"

namespace client {

/// Requests to the service that pays players. Each response contains the player's account, and some responses also
/// contain the offers.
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

/// Returns the fields that an Init request needs in addition to the common ones. Their order matters. `MobileClient` is
/// true only in development builds.
json::object InitMembers(const ServiceCaller& caller, const std::string& country);
/// Returns the fields of a DirectCompleteOffer request. The protocol requires the hash. It contains no secret, so it
/// does not protect the request.
json::object DirectCompleteMembers(std::int64_t playerId, std::int64_t offerId, std::int64_t unixTime);

/// Sends a request and returns the response. Returns none if the service rejected the request, did not respond, or sent
/// an invalid response. Logs the error code, but not the contents.
platform::Task<std::optional<json::object>> SendRewardedRequest(RewardedAction action, ServiceCaller caller,
                                                                json::object members);

} // namespace client
