#pragma once

#include "ui/BaseScene.h"

namespace client {

class HomeView;

/// The main scene. HomeView is its first screen; matches and the pages of features slide in over it and lead back to
/// it.
class LobbyScene : public BaseScene {
public:
    static constexpr const char* HomeViewId = "Home";
    static constexpr const char* MatchViewId = "Match";

    platform::Task<void> Setup(std::shared_ptr<BaseSceneArguments> arguments) override;
    platform::Task<void> OnDisplayed() override;
    platform::Task<void> CleanUp() override;
    platform::Task<void> HandleBackToNullScene() override;
    /// Goes one step back; at home it asks before the game ends.
    void OnEscapePressed() override;

    /// Whether home is in front and no screen is sliding.
    bool IsAtHome() const;
    bool IsMatchViewActive() const;
    /// Selects a page of the tab bar at home.
    void SelectTab(const std::string& tabName, const std::string& source);
    /// Called when the player returns to home from a match or another screen.
    void OnBackAtHome();

    /// Opens a match of the player's list, whether it is running or over.
    platform::Task<void> OpenMatch(std::string matchId, bool showChat = false);
    /// Opens a match against the computer: one that is unplayed, or else a new one. The source says for analytics what
    /// led to it.
    platform::Task<void> PlayNewMatch(std::string source);
    /// Opens the choice of matches. Beginners and offline players get a board at once.
    void AskForNewMatch(std::string source);
    static bool HasChoiceOfMatches();

private:
    HomeView& Home();
    bool wasInMatch = false;
};

} // namespace client
