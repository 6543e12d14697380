#pragma once

#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "economy/store/IapManager.h"
#include "platform/devices/Devices.h"
#include "state/ET.h"
#include "state/Grants.h"
#include "state/Purchases.h"

namespace client {

/// What the store has sold to Robin, and what he was shown for his money. The store's own record says it, which no
/// killed game can change.
class Sales {
public:
    /// Each time that his device is switched on. What was not paid before it went out is not sold any more.
    void Follow() const {
        Desk().RecordTo(record / "calls.txt");
        platform::json::array left;
        for (const auto& purchase : platform::Devices::Get().products.UnfinishedPurchases())
            left.push_back(platform::json::value(purchase.productId));
        Desk().Tell("Trial.SwitchOn", {{"left", std::move(left)}});
    }
    /// He is about to pay, and sees what is in it.
    void Show(int product) const {
        int gems = 0;
        const auto& grants = game::ET::Find<game::IAPComponent>(product)->grants();
        for (const game::Grant& grant : game::GetFlattenedAndOtherGrants(
                 game::GetRequirementPassingGrants(*GameState::Player, grants, GameTime::Now())))
            if (grant.grant_subject_id() == game::KnownETs::ResourceGems) gems += grant.grant_amount();
        Desk().Tell("Trial.Show", {{"gems", gems}});
    }

    /// In the end nothing is unfinished.
    void CountAgain() {
        std::istringstream calls(ReadAllText(record / "calls.txt").value_or(""));
        std::map<std::string, std::deque<int>> paid; // by product: the gems that were shown for each
        std::string time, operation, arguments;
        for (int shown = 0; calls >> time >> operation && std::getline(calls, arguments);) {
            const auto members = platform::json::parse(arguments).as_object();
            if (operation == "Trial.Show") shown = int(members.at("gems").as_int64());
            if (operation == "Trial.SwitchOn")
                for (auto& [product, purchases] : paid)
                    purchases.resize(
                        std::size_t(std::ranges::count(members.at("left").as_array(), platform::json::value(product))));
            if (!operation.starts_with("ProductStore.") || !members.contains("product")) continue;
            const std::string product(members.at("product").as_string());
            if (operation == "ProductStore.Buy") paid[product].push_back(shown);
            if (operation != "ProductStore.Finish") continue;
            gems += paid[product].front();
            paid[product].pop_front();
            ++counts[ServiceLocator::IapManager->EtidOf(product)];
        }
    }
    int Gems() const { return gems; }
    const std::map<int, int>& Counts() const { return counts; } ///< by product

private:
    static platform::DeviceDesk& Desk() { return platform::Devices::Get().desk; }

    TempFolder record;
    std::map<int, int> counts;
    int gems = 0;
};

} // namespace client
