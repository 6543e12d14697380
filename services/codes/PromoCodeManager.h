#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Object.h"

namespace client {

/// The contents of a code, with a signed payload for claiming it.
struct CheckPromoCommandResult {
    bool Successful = false;
    int ErrorCode = ServiceError::UnknownErrorCode;
    std::string Contents, Payload, PayloadSignature;
};

/// Promotion codes. They are looked up first, and claimed once the player has the reward.
class PromoCodeManager : public platform::Object {
public:
    explicit PromoCodeManager(ServiceCaller caller) : caller(std::move(caller)) {}

    platform::Task<CheckPromoCommandResult> CheckPromotion(std::string promoCode);
    /// Takes the payload and signature from CheckPromotion, unchanged.
    platform::Task<ServiceResponse> ClaimPromotion(std::string payload, std::string signature);

private:
    ServiceCaller caller;
};

} // namespace client
