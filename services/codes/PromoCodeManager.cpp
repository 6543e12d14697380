#include "services/codes/PromoCodeManager.h"

#include "app/util/StringUtils.h"
#include "platform/core/Log.h"

#include <unicode/locid.h>
#include <unicode/unistr.h>

namespace client {

using platform::Task;

namespace {

/// Removes spaces around the code and converts it to upper case. The service stores codes in this form.
std::string Normalise(const std::string& code) {
    std::string upper;
    icu::UnicodeString::fromUTF8(code).toUpper(icu::Locale::getRoot()).toUTF8String(upper);
    return std::string(Trim(upper));
}

} // namespace

Task<CheckPromoCommandResult> PromoCodeManager::CheckPromotion(std::string promoCode) {
    const ServiceResponse response =
        co_await CallService(Services::PromoCodes, caller, "PromoCode", "", {{"PromoCode", Normalise(promoCode)}});
    if (!response.Successful) co_return CheckPromoCommandResult{.ErrorCode = response.ErrorCode};
    CheckPromoCommandResult result{true, response.ErrorCode, SafeGetString(response.Members, "Contents"),
                                   SafeGetString(response.Members, "Payload"),
                                   SafeGetString(response.Members, "PayloadSignature")};
    const std::pair<const std::string&, const char*> requiredMembers[] = {
        {result.Contents, "Response had no promo contents"},
        {result.Payload, "Response had no payload"},
        {result.PayloadSignature, "Response had no payload signature"}};
    for (const auto& [text, missing] : requiredMembers)
        if (text.empty()) {
            logger.Error("{}", missing);
            result.Successful = false;
            result.ErrorCode = ServiceError::ResponseParseError;
        }
    co_return result;
}

Task<ServiceResponse> PromoCodeManager::ClaimPromotion(std::string payload, std::string signature) {
    return CallService(Services::PromoCodes, caller, "PromoCode", "",
                       {{"PromoCodePayload", payload}, {"PromoCodeSignature", signature}, {"Claim", true}});
}

} // namespace client
