#include "rewarded/play/RewardedRequests.h"

#include "app/GameConstants.h"
#include "app/util/HashUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"

namespace client {

namespace {
constexpr ServiceFormat form{"/Rewarded", "", "Language", true};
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
    ServiceResponse answer = co_await CallService(form, std::move(caller), action.name, "", std::move(members));
    const bool isRead = !answer.Members.empty();
    const bool isAccepted =
        isRead && SafeGetDict(answer.Members, "Me") &&
        (action.accepted == RewardedAction::IfReadable ||
         (answer.Successful && (action.accepted == RewardedAction::IfSuccessful || !answer.ErrorCode)));
    if (isAccepted) co_return std::move(answer.Members);
    logger.Error("{} was not accepted: code {}, {} members", action.name, answer.ErrorCode, answer.Members.size());
    co_return std::nullopt;
}

} // namespace client
