#include "platform/devices/SignInProviders.h"

namespace platform {

Task<DeviceAnswer<bool>> SignInProviders::StartSocialNetwork(std::string_view appId, std::string_view clientToken) {
    return bridge.Ask("SignInProviders.StartSocialNetwork",
                      {{"appId", SetOrEmpty(appId)}, {"clientToken", SetOrEmpty(clientToken)}}, true);
}

SignInProviders::Identity SignInProviders::LogInToSocialNetworkLimited(const std::vector<std::string>& permissions,
                                                                       std::string_view nonce) {
    return bridge.Ask<OutsideIdentity>("SignInProviders.SocialNetworkLimited",
                                       {{"permissions", json::value_from(permissions)}, {"nonce", SetOrEmpty(nonce)}},
                                       {});
}

void SignInProviders::ConfigureSecondKind(std::string_view clientId) {
    bridge.Send("SignInProviders.ConfigureSecondKind", {{"clientId", SetOrEmpty(clientId)}});
}

} // namespace platform
