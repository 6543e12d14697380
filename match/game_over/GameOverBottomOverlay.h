#pragma once

#include "match/rules/Match.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"
#include "services/social/events/EventManager.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The buttons below a finished board: show the result again, continue with another match, or go home.
class GameOverBottomOverlay : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Render(const Match& match, bool hasNextMatch);
    /// Shows the button to the next match if there is one; otherwise hides it.
    void UpdateNextMatch(bool hasNextMatch);
    /// Shows a text about the end of the match, such as the opponent's request for a rematch. Render() replaces it with
    /// the result.
    void SetEndText(const std::string& text) { GameEndText->SetText(text); }
    /// Saves the player's rank in the event of a wacky mode. Call this before the match ends, so that an arrow can show
    /// whether the rank has changed.
    void SaveRankBeforeMatch(const Match& match);

    platform::Signal<> resultRequested;
    platform::Signal<MatchExit> exitChosen;

private:
    void OnFrame() override;
    void UpdateLobbyButton();
    void SetupWackyMode();
    platform::Task<void> UpdateLeaderboard(EventInstance event);
    void OnGameOverStatsButtonClicked() { resultRequested(); }
    void OnNextMatchClicked() { exitChosen(MatchExit::NextMatch); }
    void OnBackToLobbyClicked() { exitChosen(MatchExit::Lobby); }
    void OnRematchClicked() { exitChosen(MatchExit::Rematch); }
    void OnNewMatchClicked() { exitChosen(MatchExit::NewMatch); }
    void OnWackyModeLeaderboardClicked();

    platform::Ref<platform::Text> GameEndText, wackyRankLabel;
    platform::Ref<platform::Node> resultButton, NextMatchButton, wackyLeaderboardContainer, wackyRematchButton,
        wackyNewMatchButton, wackyRankUpArrow, wackyRankDownArrow;
    platform::Ref<platform::Image> wackyNewMatchIcon;
    platform::Ref<StateSwitch> LobbyButton;
    std::string matchFormat;
    std::optional<EventInstance> activeWackyModeEvent; // event whose leaderboard is shown
    std::optional<int> rankBefore;                     // player's rank in that event before the match ended
};

} // namespace client
