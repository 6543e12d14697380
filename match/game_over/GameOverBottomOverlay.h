#pragma once

#include "match/rules/Match.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"
#include "services/social/events/EventManager.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// What can be done below a finished board, over the tray: see the result again, go on with another match, or home.
/// After a match of a wacky mode it leads to the mode that runs now, and tells how the player stands in its event.
class GameOverBottomOverlay : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Render(const Match& match, bool hasNextMatch);
    /// Another match has begun to wait for him, or none does any more.
    void FollowNextMatch(bool hasNextMatch);
    /// In place of how it ended, until it is rendered again.
    void ShowNews(const std::string& news) { GameEndText->SetText(news); }
    /// How he stands while he still plays, so that an arrow can tell what the match has moved.
    void NotePlace(const Match& match);

    platform::Signal<> resultWanted;
    platform::Signal<MatchExit> chosen;

private:
    void OnFrame() override;
    /// Where no other button leads on, and always once the odd days are over.
    void ShowWayHome();
    void SetupWackyMode();
    platform::Task<void> UpdateLeaderboard(EventInstance event);
    void OnGameOverStatsButtonClicked() { resultWanted(); }
    void OnNextMatchClicked() { chosen(MatchExit::NextMatch); }
    void OnBackToLobbyClicked() { chosen(MatchExit::Lobby); }
    void OnRematchClicked() { chosen(MatchExit::Rematch); }
    void OnNewMatchClicked() { chosen(MatchExit::NewMatch); }
    void OnWackyModeLeaderboardClicked();

    platform::Ref<platform::Text> GameEndText, wackyRankLabel;
    platform::Ref<platform::Node> resultButton, NextMatchButton, wackyLeaderboardContainer, wackyRematchButton,
        wackyNewMatchButton, wackyRankUpArrow, wackyRankDownArrow;
    platform::Ref<platform::Image> wackyNewMatchIcon;
    platform::Ref<StateSwitch> LobbyButton;
    std::string matchFormat;
    std::optional<EventInstance> activeWackyModeEvent; // whose ranking is shown
    std::optional<int> placeBefore;                    // in it, before the match ended
};

} // namespace client
