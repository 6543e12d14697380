#pragma once

#include "platform/devices/DeviceDesk.h"

#include <boost/describe.hpp>

namespace platform {

/// Somebody whom another maker's service knows. Which of these it tells depends on the service.
struct OutsideIdentity {
    std::string token = "test:robin"; ///< proves it to our services
    std::string serverCode = "test:robin";
    std::string userId = "1001";
    std::string name = "Robin Field", firstName = "Robin", lastName = "Field";
    std::string email = "robin@players.example";
    std::string pictureUrl;
};
BOOST_DESCRIBE_STRUCT(OutsideIdentity, (), (token, serverCode, userId, name, firstName, lastName, email, pictureUrl))

/// Log-ins with accounts that the player has elsewhere. Who cancels is an error as well.
class SignInProviders {
public:
    static constexpr int cancelled = 1001;
    using Identity = Task<DeviceAnswer<OutsideIdentity>>;

    explicit SignInProviders(DeviceDesk& desk) : desk(desk) {}

    // --- The social network. A limited log-in tells who somebody is, but allows no other questions.
    Task<DeviceAnswer<bool>> StartSocialNetwork(std::string_view appId, std::string_view clientToken);
    void ReportActivation() { desk.Tell("SignInProviders.ReportActivation"); }
    Identity LogInToSocialNetwork(const std::vector<std::string>& permissions) {
        return desk.Ask<OutsideIdentity>("SignInProviders.SocialNetwork",
                                         {{"permissions", json::value_from(permissions)}}, {});
    }
    Identity LogInToSocialNetworkLimited(const std::vector<std::string>& permissions, std::string_view nonce);
    Task<DeviceAnswer<bool>> InviteFriends(std::string_view text) {
        return desk.Ask("SignInProviders.InviteFriends", {{"text", text}}, true);
    }

    // --- The account of the device's system, which comes in two kinds.
    bool SupportsFirstKind() { return desk.Read("SignInProviders.SupportsFirstKind", false); }
    Identity LogInFirstKind() { return desk.Ask<OutsideIdentity>("SignInProviders.FirstKind", {}, {}); }
    void ConfigureSecondKind(std::string_view clientId);
    Identity LogInSecondKind() { return desk.Ask<OutsideIdentity>("SignInProviders.SecondKind", {}, {}); }

private:
    DeviceDesk& desk;
};

} // namespace platform
