#include "app/net/ServiceAccess.h"

#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceClient.h"

namespace client {

std::string SiteOfService() {
    const std::string service = ApiHost().empty() ? "" : AddressOfHost(ApiHost());
    return service.starts_with("https") ? service : "";
}

} // namespace client
