#include "app/net/ServiceAccess.h"

#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceClient.h"

namespace client {

static int lastStatus = 0;

void RecordServiceStatus(int status) { lastStatus = status; }
bool IsCopyOutdated() { return lastStatus == 403; }

std::string SiteOfService() {
    const std::string service = ApiHost().empty() ? "" : AddressOfHost(ApiHost());
    return service.starts_with("https") ? service : "";
}

} // namespace client
