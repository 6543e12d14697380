#pragma once

#include "platform/core/Object.h"
#include "platform/core/Task.h"

#include <expected>

namespace client {

/// Asks the makers how the game is set, and keeps what they tell about their other games.
class ProductCatalogManager : public platform::Object {
public:
    /// Without a service the answer is the one that came with the game; a file "discovery.json" in the game's own
    /// folder stands in for that. The error says why there is none.
    platform::Task<std::expected<game::ServiceDiscoveryResponse, std::string>> Init(std::int64_t appId);

    /// Only asks; what the service answers is kept for a start that does not reach it.
    static platform::Task<std::expected<game::ServiceDiscoveryResponse, std::string>> Ask(std::string host,
                                                                                          std::int64_t appId);

    /// None for an unknown one. Stays until the game restarts.
    const game::ProductDetails* GetProductById(std::int64_t id) const;
    const game::ProductDetails* CurrentProduct() const { return GetProductById(currentProductId); }

private:
    std::map<std::int64_t, game::ProductDetails> loadedCatalog;
    std::int64_t currentProductId = 0;
};

} // namespace client
