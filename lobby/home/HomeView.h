#pragma once

#include "ui/ScreenView.h"

namespace client {

class HomeStrip;
class LobbyPlayerBar;
class MatchLobbyView;

/// What the player sees at home.
class HomeView : public ScreenView {
public:
    void Init(BaseScene& scene, std::string id) override;
    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    /// There is nothing behind it.
    bool OnEscapePressed() override { return false; }

    static void Describe(platform::Description& d);

private:
    void OnNewMatchClicked();
    void OnShopClicked();

    platform::Ref<LobbyPlayerBar> PlayerBar;
    platform::Ref<HomeStrip> Shortcuts, Pill, Cards;
    platform::Ref<MatchLobbyView> LobbyView;
};

} // namespace client
