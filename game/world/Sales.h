#pragma once

#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "economy/store/IapManager.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/devices/Devices.h"
#include "state/ET.h"
#include "state/Grants.h"
#include "state/Purchases.h"

namespace client {

/// Checks the purchases of the main player (Robin) in the test World.
class Sales {
public:
    /// Records the purchases on the current device. Call this each time the player switches to a device. Purchases that
    /// were started there but never paid are then forgotten.
    void BeginRecording() {
        Bridge().RecordTo(logFolder / "calls.txt");
        json::array left;
        for (const auto& purchase : platform::Devices::Get().products.UnfinishedPurchases())
            left.push_back(json::value(purchase.productId));
        Bridge().Send("Trial.SwitchOn",
                      {{"device", platform::Devices::Get().store.Folder().string()}, {"left", std::move(left)}});
    }
    /// Excludes all purchases recorded so far from the checks. Call this when another player takes over this device.
    void IgnorePastPurchases() { Bridge().Send("Trial.Forget"); }
    /// Records the contents that the game currently shows for each product. Call this before each tap, because a tap
    /// may buy a product.
    void RecordShownContents() {
        if (!IsStoreLoaded()) return;
        json::object contents;
        for (const int product : Products())
            if (const auto* known = ServiceLocator::IapManager->Find(product)) contents[known->id] = ContentOf(product);
        if (contents != shown) Bridge().Send("Trial.Show", {{"products", contents}});
        shown = std::move(contents);
    }
    static std::vector<int> Products() {
        std::vector<int> all;
        for (const auto* product : GameState::Player->Templates().GetEntityTemplatesByTag(game::IAP, false))
            all.push_back(product->entity_template_id());
        return all;
    }

    /// Returns a line for each faulty purchase, except those of `visitor`, another player who borrowed the device.
    std::vector<std::string> FindPurchaseFaults(const game::LivePlayer& player,
                                                const std::vector<game::Player>& everywhere, std::int64_t visitor) {
        std::set<std::string> visitorsGains;
        for (const game::Player& game : everywhere)
            for (const auto& gain : game.trusted_gains())
                if (game::PlayerCommand command; command.ParseFromString(gain.command()))
                    if (game.id() == visitor || game::RecipientOf(command) == visitor) visitorsGains.insert(gain.id());
        // Contents of the purchases in the player's record, by transaction id.
        std::map<std::string, json::object> deliveredContents;
        for (const auto& gain : player.record.trusted_gains())
            if (game::PlayerCommand command; command.ParseFromString(gain.command()))
                deliveredContents[gain.id()] = AmountsIn(command.apply_trusted_purchase_command().sold().grants());
        std::vector<std::string> faults;
        std::map<int, int> counts;
        int gems = 0, cents = 0;
        for (const auto& [transaction, etid, content] : ReadFinishedPurchases()) {
            const std::string name = game::ET::GetName(etid);
            const auto& product = *game::ET::Find<game::IAPComponent>(etid);
            if (!deliveredContents.contains(transaction) && visitorsGains.contains(transaction)) continue;
            if (!deliveredContents.contains(transaction))
                faults.push_back(fmt::format("{} was sold but not delivered", name));
            else if (deliveredContents[transaction] != content)
                faults.push_back(fmt::format("{} was offered with {} but delivered with {}", name,
                                             json::serialize(content),
                                             json::serialize(deliveredContents[transaction])));
            if (const auto* in = content.if_contains("e_resource_gems")) gems += int(in->as_int64());
            cents += product.msrp_pennies();
            counts[etid] += product.subscription_duration_days() == 0;
            ++sold;
        }
        for (const auto& [etid, count] : counts)
            if (const int recordedCount = game::GetIAPPackagePurchasedCount(player, etid); recordedCount != count)
                faults.push_back(fmt::format("{} was sold {} times but delivered {} times", game::ET::GetName(etid),
                                             count, recordedCount));
        if (player.record.gems_purchased() != gems)
            faults.push_back(fmt::format("{} gems were sold but {} delivered", gems, player.record.gems_purchased()));
        if (const int paid = game::GetTotalLifetimeSpendCents(player); paid != cents)
            faults.push_back(fmt::format("Robin has paid {} cents, but the save says {}", cents, paid));
        return faults;
    }
    int Count() const { return sold; }

private:
    struct Sale {
        std::string transaction;
        int product;
        json::object content;
    };

    static platform::DeviceBridge& Bridge() { return platform::Devices::Get().bridge; }
    static json::object ContentOf(int product) {
        const game::LivePlayer& player = *GameState::Player;
        const auto now = GameTime::Now();
        auto grants =
            game::GetRequirementPassingGrants(player, game::ET::Find<game::IAPComponent>(product)->grants(), now);
        if (const auto filled =
                game::FindPlayerFilledContents ? game::FindPlayerFilledContents(player, product, now) : std::nullopt)
            grants.push_back(*filled);
        return AmountsIn(grants);
    }
    static json::object AmountsIn(const auto& grants) {
        std::map<std::string, int> amounts;
        for (const game::Grant& grant : grants)
            if (grant.grant_type() == game::ResourceGrant)
                amounts[game::ET::GetName(grant.grant_subject_id())] += grant.grant_amount();
        return json::value_from(amounts).as_object();
    }

    /// Returns the purchases that the game has finished since the latest call of IgnorePastPurchases. Reads them from
    /// the log of the store.
    std::vector<Sale> ReadFinishedPurchases() const {
        std::vector<Sale> finished;
        std::istringstream calls(ReadAllText(logFolder / "calls.txt").value_or(""));
        // Contents of the purchases that are started but not finished, by device and product.
        std::map<std::string, std::map<std::string, std::deque<json::object>>> startedPurchases;
        json::object shownContents;
        std::string device, time, operation, arguments;
        while (calls >> time >> operation && std::getline(calls, arguments)) {
            const json::object members = json::parse(arguments).as_object();
            if (operation == "Trial.Forget") finished.clear();
            if (operation == "Trial.Show") shownContents = members.at("products").as_object();
            if (operation == "Trial.SwitchOn") {
                device = members.at("device").as_string();
                for (auto& [product, purchases] : startedPurchases[device])
                    purchases.resize(
                        std::size_t(std::ranges::count(members.at("left").as_array(), json::value(product))));
            }
            if (!operation.starts_with("ProductStore.") || !members.contains("product")) continue;
            const std::string product(members.at("product").as_string());
            if (operation == "ProductStore.Buy")
                startedPurchases[device][product].push_back(shownContents.at(product).as_object());
            if (operation != "ProductStore.Finish") continue;
            auto& purchases = startedPurchases[device][product];
            finished.push_back({std::string(members.at("transaction").as_string()),
                                ServiceLocator::IapManager->EtidOf(product), std::move(purchases.at(0))});
            purchases.pop_front();
        }
        return finished;
    }

    TempFolder logFolder;
    json::object shown;
    int sold = 0;
};

} // namespace client
