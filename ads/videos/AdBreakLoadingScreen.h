#pragma once

#include "ui/loading/LoadingScreen.h"

namespace client {

/// Covers the game during an ad break. Grants two coins when the break ends.
class AdBreakLoadingScreen : public LoadingScreen {
public:
    static constexpr const char* Asset = "SceneElements/AdBreakLoadingScreen";
    static platform::Task<void> Display();
    static void Describe(platform::Description& d);

protected:
    platform::Task<void> DisplayInstance(std::string title, std::string body) override;
    platform::Task<void> HideInstance() override;

private:
    float showSeconds = 3;
    bool areCoinsGranted = false; // prevents a second grant, since the screen may be hidden several times
};

} // namespace client
