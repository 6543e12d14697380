#pragma once

#include "platform/devices/DeviceBridge.h"

#include <boost/describe.hpp>

namespace platform {

/// The player's identity at an external service. Which fields are set depends on the service. The default values are
/// those of the simulated services.
struct ExternalIdentity {
    std::string token = "test:robin"; ///< proves the identity to our services
    std::string serverCode = "test:robin";
    std::string userId = "1001";
    std::string name = "Robin Field", firstName = "Robin", lastName = "Field";
    std::string email = "robin@players.example";
    std::string pictureUrl;
};
BOOST_DESCRIBE_STRUCT(ExternalIdentity, (), (token, serverCode, userId, name, firstName, lastName, email, pictureUrl))

/// Signs the player in with accounts of other providers. If the player cancels, the result is an error with the code
/// `cancelled`.
class SignInProviders {
public:
    static constexpr int cancelled = 1001;
    using Identity = Task<DeviceResult<ExternalIdentity>>;

    explicit SignInProviders(DeviceBridge& bridge) : bridge(bridge) {}

    // --- The social network. A limited log-in identifies the player, but gives no access to other data.
    Task<DeviceResult<bool>> StartSocialNetwork(std::string_view appId, std::string_view clientToken);
    void ReportActivation() { bridge.Send("SignInProviders.ReportActivation"); }
    Identity LogInToSocialNetwork(const std::vector<std::string>& permissions) {
        return bridge.Ask<ExternalIdentity>("SignInProviders.SocialNetwork",
                                            {{"permissions", json::value_from(permissions)}}, {});
    }
    Identity LogInToSocialNetworkLimited(const std::vector<std::string>& permissions, std::string_view nonce);
    Task<DeviceResult<bool>> InviteFriends(std::string_view text) {
        return bridge.Ask("SignInProviders.InviteFriends", {{"text", text}}, true);
    }

    // --- Sign-in with the account of the phone's operating system. There are two kinds of such accounts; a device may
    // not support the first.
    bool SupportsFirstKind() { return bridge.Read("SignInProviders.SupportsFirstKind", false); }
    Identity LogInFirstKind() { return bridge.Ask<ExternalIdentity>("SignInProviders.FirstKind", {}, {}); }
    void ConfigureSecondKind(std::string_view clientId);
    Identity LogInSecondKind() { return bridge.Ask<ExternalIdentity>("SignInProviders.SecondKind", {}, {}); }

private:
    DeviceBridge& bridge;
};

} // namespace platform
