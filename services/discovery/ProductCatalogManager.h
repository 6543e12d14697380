#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"

#include <expected>

namespace client {

/// Loads the game's configuration from the service. The configuration contains a catalogue of games, including this
/// one.
class ProductCatalogManager : public platform::Object {
public:
    /// Loads the configuration from the service. While the game is offline, loads it from the device.
    platform::Task<std::expected<game::ServiceDiscoveryResponse, std::string>> Init(std::int64_t appId);

    /// Requests the configuration from the service, and stores the response for starts without a connection.
    static platform::Task<std::expected<game::ServiceDiscoveryResponse, std::string>>
    RequestDiscovery(std::string host, std::int64_t appId);

    /// Returns a product from the catalogue; null if the id is unknown. The pointer stays valid until the game
    /// restarts.
    const game::ProductDetails* GetProductById(std::int64_t id) const;
    const game::ProductDetails* CurrentProduct() const { return GetProductById(currentProductId); }

private:
    std::map<std::int64_t, game::ProductDetails> loadedCatalog;
    std::int64_t currentProductId = 0;
};

} // namespace client
