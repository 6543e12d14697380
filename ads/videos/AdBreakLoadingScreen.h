#pragma once

#include "ui/loading/LoadingScreen.h"

namespace client {

/// Covers the game during an ad break, and grants two coins at its end.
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
    bool isPaid = false; // the coins are granted once, however often it is hidden
};

} // namespace client
