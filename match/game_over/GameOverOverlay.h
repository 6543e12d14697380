#pragma once

#include "economy/chest_opened/ChestOpenedRewardItem.h"
#include "match/game_over/GameOverDuelJourney.h"
#include "match/game_over/GameOverLeagues.h"
#include "match/game_over/GameOverRewards.h"
#include "match/game_over/GameOverStats.h"
#include "social/friends/AddFriendWidget.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The result of a match, and what comes next. The player can close it to look at the finished board, except after a
/// match of a duel journey.
class GameOverOverlay : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Display(const MatchResult& result, bool hasNextMatch);
    /// Simplifies the result for newcomers. If `hasNextMatch` is true, a countdown starts the next match, unless the
    /// player goes home first. If it is false, the large button leads to the home screen.
    void ShowToNewcomer(bool hasNextMatch);
    /// Shows a text saying that the opponent has begun a rematch. An empty text hides it.
    void ShowRematchRequest(const std::string& text);
    /// Updates the buttons if `hasNextMatch` has changed. `hasNextMatch` tells whether the player can go on to another
    /// match, even if that match waits for the opponent.
    void UpdateNextMatch(const Match& match, bool hasNextMatch);
    void Close();
    bool IsOpen() const { return node->IsActive(); }

    // Emitted with the player's choice of what comes next. The overlay stays open until the listener hides it.
    platform::Signal<MatchExit> exitChosen;
    platform::Signal<> closed;

private:
    void OnCreated() override;
    void OnFrame() override;
    void Choose(MatchExit exit);
    void OnRematchClicked() { Choose(largeButtonExit); }
    void OnTutorialRematchClicked() { HandleTutorialMatchNext("next_match_click"); }
    void HandleTutorialMatchNext(const char* trigger);
    void OnNewMatchClicked() { Choose(MatchExit::NewMatch); }
    void OnNextMatchClicked() { Choose(MatchExit::NextMatch); }
    void OnLobbyClicked() { Choose(MatchExit::Lobby); }
    /// Chooses where the large button leads, and which of the smaller buttons are shown.
    void ShowNextButtons(const Match& match, bool hasNextMatch);
    /// Shows the name, picture and points of both players, and who has conceded.
    void ShowPlayers(const MatchResult& result);
    void PlayAppearance(const MatchResult& result);
    /// Shows the buttons that lead on from the result, such as the one for a rematch. While league points are due,
    /// shows the buttons to claim them and to go home instead.
    void RenderButtons(bool areLeaguePointsDue, bool afterLeagueReward = false);
    /// If the match belongs to a duel journey, shows the journey in place of the statistics.
    void ShowJourney(const MatchResult& result);
    void OnLeaguesClaimButtonClicked() { WrapErrors(ClaimLeaguePoints()); }
    platform::Task<void> ClaimLeaguePoints();
    void OnOpenChestClicked() { WrapErrors(OpenChest()); }
    platform::Task<void> OpenChest();
    /// Shows the rewards that the match's game mode has already granted, if there are any.
    void ShowModeRewards(const MatchResult& result);
    void ShowStreaks(const MatchResult& result);
    /// Plays a burst of light behind the trophy.
    void PlayWinnerLight();

    /// The column of one player in the result.
    struct PlayerProfileUI {
        platform::Ref<PlayerProfilePic> profilePic;
        platform::Ref<TextLabel> nameText;
        platform::Ref<platform::Text> scoreText, concededText, timeExpiredText;
        platform::Ref<platform::Node> wonState, concededState, timeExpiredState;
        static void Describe(platform::Description& d);
    };
    /// A number, with a mark if the match has increased or decreased it.
    struct OutcomeUI {
        platform::Ref<platform::Node> increaseState, decreaseState;
        platform::Ref<platform::Text> amountText;
        static void Describe(platform::Description& d);
        void Show(int change, int amount) const;
    };

    platform::Ref<platform::OpacityGroup> fade;
    platform::Ref<platform::OpacityGroup> WinnerLight;
    platform::Ref<platform::Node> panel, WinnerTrophy;
    platform::Ref<StateSwitch> outcomeStateSwitch;
    platform::Ref<platform::Text> lostHeaderText, rematchLabel, winStreakLabel, stakesAmount, tutorialRematchLabel;
    PlayerProfileUI myProfileUI, opponentProfileUI;
    platform::Ref<AddFriendWidget> friendWidget;
    platform::Ref<GameOverRewards> rewards;
    std::vector<platform::Ref<ChestOpenedRewardItem>> genericRewards;
    platform::Ref<platform::Node> genericRewardsContainer;
    platform::Ref<GameOverStats> gameStats;
    platform::Ref<GameOverDuelJourney> duelJourney;
    platform::Ref<GameOverLeagues> leagues;
    platform::Ref<platform::Node> openChest; // button that opens the chest; shown while the chest is full
    /// States: "quiet" while `openChest` is shown too, otherwise "large".
    platform::Ref<StateSwitch> leaguesClaimButton;
    platform::Ref<platform::Node> winStreakContainer, outcomeContainer;
    OutcomeUI myWinStreakUI, opponentWinStreakUI, myVsWinUI, opponentVsWinUI;
    platform::Ref<platform::Node> rematchButton, otherButtonsContainer, nextMatchButton, newMatchButton,
        tutorialRematchButton, homeButton, closeButton;
    platform::Ref<platform::Node> rematchRequest; // the opponent's request for a rematch
    platform::Ref<PlayerProfilePic> rematchRequestPicture;
    platform::Ref<platform::Text> rematchRequestText;
    platform::Ref<platform::Image> tutorialTickDownFill;
    MatchExit largeButtonExit = MatchExit::Rematch; // where the large button leads
    bool isNextOffered = false;
    float tutorialCountDownTimeRemaining = 0;
};

} // namespace client
