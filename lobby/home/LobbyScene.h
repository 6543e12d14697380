#pragma once

#include "ui/BaseScene.h"

namespace client {

class HomeView;

/// Where the player is when he is nowhere else. What he sees there is HomeView; matches and the pages of features are
/// further screens that slide in over it, and all of them lead back to it.
class LobbyScene : public BaseScene {
public:
    static constexpr const char* HomeViewId = "Home";
    static constexpr const char* MatchViewId = "Match";

    platform::Task<void> Setup(std::shared_ptr<BaseSceneArguments> arguments) override;
    platform::Task<void> OnDisplayed() override;
    platform::Task<void> CleanUp() override;
    platform::Task<void> HandleBackToNullScene() override;
    /// One step back; at home it asks before the game ends.
    void OnEscapePressed() override;

    /// Whether the player sees his home, and nothing slides.
    bool IsAtHome() const;
    bool IsMatchViewActive() const;
    /// Turns to a page of the bar, once home is in front.
    void SelectTab(const std::string& tabName, const std::string& source);
    /// He has come back to it, from a match or another screen.
    void OnBackAtHome();

    /// Goes on with a match of the player's list, or looks at how it ended.
    platform::Task<void> OpenMatch(std::string matchId, bool showChat = false);
    /// A match against the computer, on a new board unless he has one that he has not played yet. The source says what
    /// led to it, for analytics.
    platform::Task<void> PlayNewMatch(std::string source);
    /// What the button for a new match does: the choice of matches, or a board at once for beginners and offline.
    void AskForNewMatch(std::string source);
    static bool HasChoiceOfMatches();

private:
    HomeView& Home();
    bool wasInMatch = false;
};

} // namespace client
