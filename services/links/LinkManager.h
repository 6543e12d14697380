#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Object.h"

namespace client {

/// A link that players can share. It opens a URL, or triggers an action in the game.
struct StructuredLink {
    int AppId = 0;
    std::int64_t CreatedByPlayer = 0;
    platform::Time CreatedOn, ExpiresOn;
    std::string URL, UniqueID;
    bool IsAppLink = false;

    /// Parses a link. If something is missing, logs what it is and returns none.
    static std::optional<StructuredLink> Parse(const json::object& members);
};

/// Creates links, and reports to the service when a link is opened or shared.
class LinkManager : public platform::Object {
public:
    explicit LinkManager(ServiceCaller caller) : caller(std::move(caller)) {}

    enum class LinkError { Unknown, NoAnswer };
    using Answer = std::expected<StructuredLink, LinkError>;
    platform::Task<Answer> CreateLink(std::string url, bool isAppLink);
    platform::Task<Answer> ClickLink(std::string uniqueId);
    platform::Task<bool> LogSend(std::string uniqueId, std::string source);

private:
    platform::Task<Answer> PostLinkAction(std::string linkAction, json::object members);

    ServiceCaller caller;
};

} // namespace client
