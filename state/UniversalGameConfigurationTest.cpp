#include "state/UniversalGameConfiguration.h"

#include "app/ServiceLocator.h"
#include "state/RemoteConfigurationManager.h"

#include <gtest/gtest.h>

namespace client {

class UniversalGameConfigurationTest : public testing::Test {
protected:
    ~UniversalGameConfigurationTest() override { ServiceLocator::RemoteConfiguration.reset(); }
    UniversalGameConfigurationManager manager;
};

TEST_F(UniversalGameConfigurationTest, ARemoteValueReplacesANumber) {
    manager.Init(R"({"UGC_IttUnlockSeconds": 600, "UGC_Powerup1Cost": "7"})");
    EXPECT_EQ(manager.ITTUnlockSeconds(), 600);
    EXPECT_EQ(manager.PowerupCost1(), 0);
    ServiceLocator::RemoteConfiguration = std::make_shared<RemoteConfigurationManager>();
    for (const auto& [remote, expected] : {std::pair("900", 900), {"0", 600}, {"-1", 600}, {"much", 600}}) {
        ServiceLocator::RemoteConfiguration->OverrideValue("UGC_IttUnlockSeconds", remote);
        EXPECT_EQ(manager.ITTUnlockSeconds(), expected) << remote;
    }
}

TEST_F(UniversalGameConfigurationTest, AppliesOnlyToPlayersInTheExperiment) {
    manager.Init("{}");
    EXPECT_TRUE(manager.IsEnabledForVariant(2));
    EXPECT_FALSE(manager.IsEnabledForVariant(0));
    for (const char* invalidConfig : {"", "[]", "{"}) {
        manager.Init(invalidConfig);
        EXPECT_FALSE(manager.IsEnabledForVariant(2));
    }
}

} // namespace client
