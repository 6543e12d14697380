#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseScene.h"

namespace client {

/// Stands where the home screen will be: says hello to the player.
class FirstScene : public BaseScene {
public:
    static constexpr const char* Name = "FirstScene";

    platform::Task<void> Setup(std::shared_ptr<BaseSceneArguments> arguments) override;
    static void Describe(platform::Description& d);

private:
    platform::Ref<platform::Text> PlayerName;
};

} // namespace client
