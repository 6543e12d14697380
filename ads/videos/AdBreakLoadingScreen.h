#pragma once

#include "ui/loading/LoadingScreen.h"

namespace client {

/// Covers the game for a break of advertising; whoever waits through it gets two coins.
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
    bool isPaid = false; // it is hidden once, however often that is asked for
};

} // namespace client
