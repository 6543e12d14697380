#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Object.h"

namespace client {

/// The rewards of a promotion code, and a signed payload that is needed to claim it.
struct CheckPromoCommandResult {
    bool Successful = false;
    int ErrorCode = ServiceError::UnknownErrorCode;
    std::string Contents, Payload, PayloadSignature;
};

/// Promotion codes. A code is first looked up. It is claimed at the service after the player has received the reward.
class PromoCodeManager : public platform::Object {
public:
    explicit PromoCodeManager(ServiceCaller caller) : caller(std::move(caller)) {}

    platform::Task<CheckPromoCommandResult> CheckPromotion(std::string promoCode);
    /// Claims a code. Pass the payload and the signature from CheckPromotion unchanged.
    platform::Task<ServiceResponse> ClaimPromotion(std::string payload, std::string signature);

private:
    ServiceCaller caller;
};

} // namespace client
