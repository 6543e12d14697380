#include "state/TrustedGains.h"

#include "content/TestTemplates.h"

#include <gmock/gmock.h>

namespace game {

namespace {

using client::TestTemplates;
using testing::ElementsAre, testing::IsEmpty;

constexpr int bundle = 701, pack = 702;

PlayerCommand MakePurchaseCommand(int product, std::string transaction, int day) {
    ApplyTrustedPurchaseCommand purchase;
    purchase.set_entity_template_id(product);
    purchase.set_transaction_id(std::move(transaction));
    PlayerCommand command = Command(std::move(purchase));
    *command.mutable_header()->mutable_created_on() = ToTimestamp(platform::UnixEpoch + std::chrono::days(day));
    command.mutable_header()->set_command_id("a number of its own");
    return command;
}

class TrustedGainsTest : public testing::Test {
protected:
    TrustedGainsTest() {
        templates->Add(bundle, "e_bundle");
        templates->Add(pack, "e_pack");
        RegisterGainName<ApplyTrustedPurchaseCommand>([](const auto& bought) { return bought.transaction_id(); });
    }
    static void Buy(Player& player, int product, const std::string& transaction, int day) {
        RecordGain(player, MakePurchaseCommand(product, transaction, day));
        ++(*player.mutable_counters())[product == bundle ? "purchased_e_bundle" : "purchased_e_pack"];
    }
    /// Returns the gains of `abandonedSave` that `continuedSave` lacks. Each is named by its transaction id or, if it
    /// has none, by its product.
    std::vector<std::string> FindMissing(const Player& continuedSave, const Player& abandonedSave) const {
        Player pending;
        AddPendingGains(pending, abandonedSave);
        std::vector<std::string> missing;
        for (const PlayerCommand& command : FindMissingGains(LivePlayer(templates, continuedSave), pending)) {
            const auto& purchase = command.apply_trusted_purchase_command();
            missing.push_back(purchase.transaction_id().empty() ? std::to_string(purchase.entity_template_id())
                                                                : purchase.transaction_id());
        }
        return missing;
    }

    const std::shared_ptr<TestTemplates> templates = std::make_shared<TestTemplates>();
};

} // namespace

TEST_F(TrustedGainsTest, ContinuedSaveReceivesMissingGainsOnce) {
    Player tablet;
    Buy(tablet, bundle, "shared", 1);
    Player phone = tablet;
    Buy(tablet, bundle, "late", 5);
    Buy(tablet, pack, "early", 3);
    Buy(phone, pack, "own", 4);
    EXPECT_THAT(FindMissing(phone, tablet), ElementsAre("early", "late"));
    EXPECT_THAT(FindMissing(tablet, phone), ElementsAre("own"));
    Buy(phone, pack, "early", 3);
    Buy(phone, bundle, "late", 5);
    EXPECT_THAT(FindMissing(phone, tablet), IsEmpty());
}

TEST_F(TrustedGainsTest, GainsDroppedAtTheLimitAreNotGivenAgain) {
    Player tablet;
    for (int day = 1; day <= 30; ++day) Buy(tablet, pack, fmt::format("old {}", day), day);
    Player phone = tablet;
    for (int day = 40; day < 600; ++day) Buy(phone, pack, fmt::format("new {}", day), day);
    EXPECT_LE(phone.trusted_gains_size(), 500);
    EXPECT_THAT(FindMissing(phone, tablet), IsEmpty());
    Buy(tablet, bundle, "last", 700);
    EXPECT_THAT(FindMissing(phone, tablet), ElementsAre("last"));
    EXPECT_EQ(FindMissing(tablet, phone).size(), 500u) << "only the latest gains are kept";
}

TEST_F(TrustedGainsTest, PurchasesCountedByOlderVersionsAreAlsoTransferred) {
    Player tablet, phone;
    (*tablet.mutable_counters())["purchased_e_bundle"] = 3;
    (*tablet.mutable_counters())["played"] = 9;
    (*phone.mutable_counters())["purchased_e_bundle"] = 1;
    Buy(phone, bundle, "own", 4);
    Buy(tablet, pack, "late", 5);
    EXPECT_THAT(FindMissing(phone, tablet), ElementsAre("late", "701", "701"));
    EXPECT_THAT(FindMissing(tablet, phone), ElementsAre("own"));

    Player pending;
    for (const Player& abandonedSave : {tablet, phone}) AddPendingGains(pending, abandonedSave);
    EXPECT_EQ(pending.counters().at("purchased_e_bundle"), 3)
        << "the order in which the player leaves the devices does not matter";
}

} // namespace game
