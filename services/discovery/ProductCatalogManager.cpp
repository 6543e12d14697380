#include "services/discovery/ProductCatalogManager.h"

#include "app/net/HttpRequestManager.h"
#include "app/net/ServiceClient.h"
#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "platform/core/Files.h"
#include "platform/devices/Devices.h"

namespace client {

using platform::Task;
using DiscoveryResult = std::expected<game::ServiceDiscoveryResponse, std::string>;

namespace {

DiscoveryResult Parse(const std::string& text, bool ignoresUnknownFields) {
    game::ServiceDiscoveryResponse discovery;
    google::protobuf::util::JsonParseOptions options;
    options.ignore_unknown_fields = ignoresUnknownFields;
    const auto status = google::protobuf::util::JsonStringToMessage(text, &discovery, options);
    if (!status.ok()) return std::unexpected(status.ToString());
    return discovery;
}

DiscoveryResult ReadPackedConfiguration() {
    constexpr const char* name = "discovery.json";
    const auto& store = platform::Devices::Get().store;
    auto text = platform::ReadFile(store.Folder() / name);
    if (!text)
        if (const auto packed = store.ReadInstalledFile(fmt::format("Environment/{}", name))) text = *packed;
    return text ? Parse(*text, true) : std::unexpected(text.error());
}

/// The file with the service's last response. It is used when the game starts without a connection.
std::filesystem::path StoredResponsePath() { return platform::Devices::Get().store.Folder() / "last_discovery.json"; }

DiscoveryResult ReadStoredResponse() {
    const auto text = platform::ReadFile(StoredResponsePath());
    DiscoveryResult discovery = text ? Parse(*text, false) : std::unexpected(text.error());
    // If the stored response is missing or damaged, the packed one is used, so that the game can start.
    if (!discovery) discovery = ReadPackedConfiguration();
    if (!discovery) return discovery;
    // These values were valid only when the service sent them, so they are removed.
    discovery->clear_current_time_nano();
    discovery->clear_is_geo_restricted();
    auto& details = *discovery->mutable_app_details();
    if (details.has_app_configuration()) details.mutable_app_configuration()->clear_app_down();
    return discovery;
}

} // namespace

Task<DiscoveryResult> ProductCatalogManager::RequestDiscovery(std::string host, std::int64_t appId) {
    platform::NameValuePairs query{{"Action", "Discover"}, {"AppId", std::to_string(appId)}};
    for (const char* part : {"IncludeCatalog", "IncludeInstruments", "IncludeAds", "IncludeAdsPlatform", "IncludeMOTDs",
                             "IncludeXPromos", "IncludeRC", "IncludeUGC"})
        query.emplace_back(part, "true");
    const HttpResponse response = co_await ServiceLocator::Requests->Get(
        AddressOfHost(host) + "/Discover", {.queryParams = std::move(query), .cacheBust = true, .retry = true});
    if (!response.Success) co_return std::unexpected(fmt::format("no answer, status {}", response.StatusCode));
    DiscoveryResult discovery = Parse(response.Bytes, false);
    if (discovery && discovery->app_details().has_app_configuration())
        (void)WriteAllText(StoredResponsePath(), response.Bytes);
    co_return discovery;
}

Task<DiscoveryResult> ProductCatalogManager::Init(std::int64_t appId) {
    DiscoveryResult discovery = !UnreachableHost().empty() ? ReadStoredResponse()
                                : ApiHost().empty()        ? ReadPackedConfiguration()
                                                           : co_await RequestDiscovery(ApiHost(), appId);
    if (!discovery) co_return discovery;
    currentProductId = discovery->app_details().product_id();
    for (const auto& [id, product] : discovery->full_catalog().products())
        loadedCatalog[product.product_id()] = product;
    co_return discovery;
}

const game::ProductDetails* ProductCatalogManager::GetProductById(std::int64_t id) const {
    const auto found = loadedCatalog.find(id);
    return found == loadedCatalog.end() ? nullptr : &found->second;
}

} // namespace client
