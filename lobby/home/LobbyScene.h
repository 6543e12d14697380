#pragma once

#include "ui/BaseScene.h"

namespace client {

class HomeView;

/// The main scene of the game, in which HomeView is the first screen.
class LobbyScene : public BaseScene {
public:
    static constexpr const char* HomeViewId = "Home";
    static constexpr const char* MatchViewId = "Match";

    platform::Task<void> Setup(std::shared_ptr<BaseSceneArguments> arguments) override;
    platform::Task<void> OnDisplayed() override;
    platform::Task<void> CleanUp() override;
    platform::Task<void> HandleBackToNullScene() override;
    void OnEscapePressed() override;

    /// Whether the home tab is shown and accepts input.
    bool IsAtHome() const;
    bool IsMatchViewActive() const;
    /// Selects a tab on the home screen. `source` names the caller for analytics.
    void SelectTab(const std::string& tabName, const std::string& source);
    /// Called when the player has returned to the home screen from a match or another screen.
    void OnBackAtHome();

    /// Opens a match from the player's list, running or finished.
    platform::Task<void> OpenMatch(std::string matchId, bool showChat = false);
    /// Opens a match against the computer. Uses an existing match without turns, or else starts a new one. `source`
    /// names the caller for analytics.
    platform::Task<void> PlayNewMatch(std::string source);
    /// Lets the player choose the type of the next match, or opens a match at once if there is no choice.
    void AskForNewMatch(std::string source);
    static bool HasChoiceOfMatches();

private:
    HomeView& Home();
    bool wasInMatch = false;
};

} // namespace client
