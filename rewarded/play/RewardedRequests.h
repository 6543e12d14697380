#pragma once

#include "app/net/ServiceClient.h"

namespace client {

/// What the service that pays for playing can be asked. All answers tell the player's account; some tell what is on
/// offer as well.
struct RewardedAction {
    enum Accepted {
        WithoutError, ///< only a success with the code 0
        AsTold,       ///< as the answer says
        IfReadable,   ///< whatever it says of its success
    };
    const char* name;
    Accepted accepted;
    bool tellsOffers = false;
};
namespace RewardedActions {
inline constexpr RewardedAction Init{"Init", RewardedAction::WithoutError, true},
    Refresh{"Refresh", RewardedAction::AsTold, true}, CollectOffer{"CollectOffer", RewardedAction::IfReadable},
    DirectCompleteOffer{"DirectCompleteOffer", RewardedAction::IfReadable},
    MarkOffersExtended{"MarkOffersExtended", RewardedAction::IfReadable},
    Cashout{"Cashout", RewardedAction::IfReadable}, Withdraw{"Withdraw", RewardedAction::AsTold},
    DevAdmin{"DevAdmin", RewardedAction::AsTold};
} // namespace RewardedActions

/// What the requests need beside those members that all of them have, in this order.
json::object InitMembers(const ServiceCaller& caller, const std::string& country);
/// The hash is a part of the form: it holds nothing secret, and proves nothing.
json::object DirectCompleteMembers(std::int64_t playerId, std::int64_t offerId, std::int64_t unixTime);

/// None when it was refused, lost or cannot be read; the log then says which, and nothing of what it held.
platform::Task<std::optional<json::object>> AskRewarded(RewardedAction action, ServiceCaller caller,
                                                        json::object members);

} // namespace client
