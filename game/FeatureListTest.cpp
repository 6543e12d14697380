#include "game/FeatureList.h"

#include "platform/scene/Engine.h"

#include <gtest/gtest.h>

namespace client {

TEST(GameLayoutsTest, AreAllSound) {
    platform::Engine engine;
    RegisterFeatures();
    for (const auto& problem : platform::Assets::Get().CheckAll()) ADD_FAILURE() << problem.ToString();
}

} // namespace client
