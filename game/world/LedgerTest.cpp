#include "game/world/Ledger.h"
#include "economy/store/PurchaseCommand.h"
#include "game/GameTest.h"

namespace client {

using LedgerTest = RunningGameTest;

TEST_F(LedgerTest, DistinguishesALossFromALatePurchase) {
    game::LivePlayer& player = *GameState::Player;
    player.record.set_turns_completed(9);
    const auto earn = [&](int coins) {
        game::GrantResource(player, game::KnownETs::Coins, coins, GameTime::Now(), game::GrantContextType::Admin);
    };
    const auto receive = [&] {
        // Applies a purchase without reporting it to analytics, since another device has already reported it.
        const std::shared_ptr analytics = std::exchange(ServiceLocator::Analytics, nullptr);
        const int gems =
            player.Templates().GetEntityTemplateByNameThisIsExpensive("e_iap_gem_bundle_01")->entity_template_id();
        const auto purchase = game::CreateApplyTrustedPurchaseCommand(gems, "elsewhere");
        const auto& commands = *platform::Engine::Get().Part<Features>().commands;
        EXPECT_TRUE(game::RunCommand(commands, player, purchase).successful());
        game::RecordGain(player.record, purchase);
        ServiceLocator::Analytics = analytics;
    };
    const struct {
        const char* name;
        std::function<void()> happen;
        std::size_t faults;
    } cases[] = {
        {"coins are earned", [&] { earn(5); }, 0},
        {"coins are earned and a purchase arrives", [&] { earn(5), receive(); }, 0},
        {"earned coins are missing", [&] { earn(5), (*player.record.mutable_wallet())[game::KnownETs::Coins] -= 5; },
         1},
        {"the last turn is missing", [&] { player.record.set_turns_completed(8); }, 1},
    };
    Ledger ledger;
    ledger.Listen(*ServiceLocator::Analytics);
    ledger.FindFaults(player);
    for (const auto& c : cases) {
        c.happen();
        EXPECT_EQ(ledger.FindFaults(player).size(), c.faults) << c.name;
    }
}

} // namespace client
