#include "rewarded/play/RewardedRequests.h"

#include "app/GameConstants.h"
#include "app/util/HashUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"

namespace client {

namespace {
constexpr ServiceFormat serviceFormat{"/Rewarded", "", "Language", true};
} // namespace

json::object InitMembers(const ServiceCaller& caller, const std::string& country) {
    return {{"RequirementsContext", json::object{{"Platform", "Android"},
                                                 {"ApplicationVersion", caller.AppVersion},
                                                 {"Language", caller.DeviceLanguage},
                                                 {"Country", country},
                                                 {"DeviceModel", platform::Devices::Get().host.Facts().model},
                                                 {"MobileClient", !GameConstants::IsReleaseBuild}}}};
}

json::object DirectCompleteMembers(std::int64_t playerId, std::int64_t offerId, std::int64_t unixTime) {
    return {{"OfferId", offerId},
            {"CurrentTime", unixTime},
            {"Hash", SHA256(SHA256(fmt::format("{}{}{}", playerId, offerId, unixTime)))}};
}

platform::Task<std::optional<json::object>> SendRewardedRequest(RewardedAction action, ServiceCaller caller,
                                                                json::object members) {
    ServiceResponse response =
        co_await CallService(serviceFormat, std::move(caller), action.name, "", std::move(members));
    const bool isReadable = !response.Members.empty();
    const bool isAccepted =
        isReadable && SafeGetDict(response.Members, "Me") &&
        (action.accepted == RewardedAction::IfReadable ||
         (response.Successful && (action.accepted == RewardedAction::IfSuccessful || !response.ErrorCode)));
    if (isAccepted) co_return std::move(response.Members);
    logger.Error("{} was not accepted: code {}, {} members", action.name, response.ErrorCode, response.Members.size());
    co_return std::nullopt;
}

} // namespace client
