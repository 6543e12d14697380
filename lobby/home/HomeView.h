#pragma once

#include "lobby/home/LobbyFeatureBar.h"
#include "ui/ScreenView.h"

namespace client {

class HomeEntryList;
class Jiggler;
class LobbyCarouselView;
class LobbyPlayerBar;
class MatchLobbyView;

/// The home screen: the bar with the player's resources, the selected page, and the tab bar.
class HomeView : public ScreenView {
public:
    void Init(BaseScene& scene, std::string id) override;
    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    /// Selects the home tab. Returns false if it is already selected.
    bool OnEscapePressed() override { return FeatureBar->HandleEscape(); }

    bool IsHomeTabActive() const { return FeatureBar->IsHome(); }
    void SelectTab(const std::string& tabName, const std::string& source) { FeatureBar->SetActiveTab(tabName, source); }

    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void OnNewMatchClicked();

    platform::Ref<LobbyPlayerBar> PlayerBar;
    platform::Ref<LobbyFeatureBar> FeatureBar;
    platform::Ref<HomeEntryList> Shortcuts;
    platform::Ref<LobbyCarouselView> Cards;
    platform::Ref<MatchLobbyView> LobbyView;
    /// Animates the button for a new match while the player has no active match.
    platform::Ref<Jiggler> StartButtonJiggler;
    platform::Ref<platform::Text> NewMatchText;
    platform::Seconds lastTick{0};
};

} // namespace client
