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
    /// For each device that he switches on.
    void Follow() const { Desk().RecordTo(record / "calls.txt"); }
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
        std::string time, operation, arguments;
        for (int shown = 0; calls >> time >> operation && std::getline(calls, arguments);) {
            const auto members = platform::json::parse(arguments).as_object();
            if (operation == "Trial.Show") shown = int(members.at("gems").as_int64());
            if (operation != "ProductStore.Finish") continue;
            gems += shown;
            ++counts[ServiceLocator::IapManager->EtidOf(std::string(members.at("product").as_string()))];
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
