#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Object.h"

namespace client {

/// What a code gives, and what proves to the service that it was asked.
struct CheckPromoCommandResult {
    bool Successful = false;
    int ErrorCode = ServiceError::UnknownErrorCode;
    std::string Contents, Payload, PayloadSignature;
};

/// Codes that the makers hand out: first looked up, then, once the player has what they give, used up.
class PromoCodeManager : public platform::Object {
public:
    explicit PromoCodeManager(ServiceCaller caller) : caller(std::move(caller)) {}

    platform::Task<CheckPromoCommandResult> CheckPromotion(std::string promoCode);
    /// Sends back what the check brought, unchanged.
    platform::Task<ServiceAnswer> ClaimPromotion(std::string payload, std::string signature);

private:
    ServiceCaller caller;
};

} // namespace client
