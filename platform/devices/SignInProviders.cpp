#include "platform/devices/SignInProviders.h"

namespace platform {

Task<DeviceResult<bool>> SignInProviders::StartSocialNetwork(std::string_view appId, std::string_view clientToken) {
    return bridge.Ask("SignInProviders.StartSocialNetwork",
                      {{"appId", RedactSecret(appId)}, {"clientToken", RedactSecret(clientToken)}}, true);
}

SignInProviders::Identity SignInProviders::LogInToSocialNetworkLimited(const std::vector<std::string>& permissions,
                                                                       std::string_view nonce) {
    return bridge.Ask<ExternalIdentity>(
        "SignInProviders.SocialNetworkLimited",
        {{"permissions", json::value_from(permissions)}, {"nonce", RedactSecret(nonce)}}, {});
}

void SignInProviders::ConfigureSecondKind(std::string_view clientId) {
    bridge.Send("SignInProviders.ConfigureSecondKind", {{"clientId", RedactSecret(clientId)}});
}

} // namespace platform
