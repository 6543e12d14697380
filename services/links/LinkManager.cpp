#include "services/links/LinkManager.h"

#include "platform/core/Log.h"

namespace client {

using platform::Task;

std::optional<StructuredLink> StructuredLink::Parse(const json::object& members) {
    StructuredLink link{.AppId = SafeGetInt(members, "AppId"),
                        .CreatedByPlayer = SafeGetLong(members, "CreatedByPlayer"),
                        .CreatedOn = SafeGetDateTime(members, "CreatedOn"),
                        .ExpiresOn = SafeGetDateTime(members, "ExpiresOn"),
                        .URL = SafeGetString(members, "URL"),
                        .UniqueID = SafeGetString(members, "UniqueID"),
                        .IsAppLink = SafeGetBool(members, "IsAppLink")};
    const char* fault = link.AppId < 1             ? "Failed to parse structured link, was missing app id"
                        : link.CreatedByPlayer < 1 ? "Failed to parse structured link, was missing created by player"
                        : SafeGetLong(members, "CreatedOn", -1) < 0 ? "No create time for structured link"
                        : SafeGetLong(members, "ExpiresOn", -1) < 0 ? "No expires time for structured link"
                        : link.URL.empty()                          ? "Failed to parse structured link, url was empty"
                        : link.UniqueID.empty()                     ? "Failed to parse structured link, unique id"
                                                                    : nullptr;
    if (!fault) return link;
    logger.Error("{}", fault);
    return {};
}

Task<LinkManager::Answer> LinkManager::PostLinkAction(std::string linkAction, json::object members) {
    const ServiceResponse response =
        co_await CallService(Services::Links, caller, "Link", linkAction, std::move(members));
    if (!response.Successful)
        co_return std::unexpected(response.Members.empty() ? LinkError::NoAnswer : LinkError::Unknown);
    const json::object* linkMembers = SafeGetDict(response.Members, "StructuredLink");
    if (!linkMembers) logger.Error("{}: structured link missing from response", linkAction);
    auto link = linkMembers ? StructuredLink::Parse(*linkMembers) : std::nullopt;
    if (!link) co_return std::unexpected(LinkError::Unknown);
    co_return std::move(*link);
}

Task<LinkManager::Answer> LinkManager::CreateLink(std::string url, bool isAppLink) {
    return PostLinkAction("Create", {{"URL", url}, {"IsAppLink", isAppLink}});
}

Task<LinkManager::Answer> LinkManager::ClickLink(std::string uniqueId) {
    return PostLinkAction("Click", {{"UniqueId", uniqueId}});
}

Task<bool> LinkManager::LogSend(std::string uniqueId, std::string source) {
    const ServiceResponse response =
        co_await CallService(Services::Links, caller, "Link", "LogSend", {{"UniqueId", uniqueId}, {"Source", source}});
    co_return response.Successful;
}

} // namespace client
