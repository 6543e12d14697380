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

/// How a match ended, and what comes next. Closed, it leaves the finished board to be looked at.
class GameOverOverlay : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Display(const MatchResult& result, bool hasNextMatch);
    /// Less, and only one way out: the next match, which begins by itself after a while, or after the last one home.
    void ShowToNewcomer(bool hasNextMatch);
    /// The opponent wants to play on and has begun already, in these words. Empty while he has not.
    void ShowWish(const std::string& text);
    /// Another match may begin to wait for him while he looks.
    void FollowNextMatch(const Match& match, bool hasNextMatch);
    void Close();
    bool IsOpen() const { return node->IsActive(); }

    // It stays until whoever hears of this hides it.
    platform::Signal<MatchExit> chosen;
    platform::Signal<> closed;

private:
    void OnCreated() override;
    void OnFrame() override;
    void Choose(MatchExit exit);
    void OnRematchClicked() { Choose(wayOn); }
    void OnTutorialRematchClicked() { HandleTutorialMatchNext("next_match_click"); }
    void HandleTutorialMatchNext(const char* trigger);
    void OnNewMatchClicked() { Choose(MatchExit::NewMatch); }
    void OnNextMatchClicked() { Choose(MatchExit::NextMatch); }
    void OnLobbyClicked() { Choose(MatchExit::Lobby); }
    /// One large button leads on, the others elsewhere.
    void ShowWaysOn(const Match& match, bool hasNextMatch);
    /// Both sides of the table: names, pictures, points, and who has given up.
    void ShowPlayers(const MatchResult& result);
    void Appear(const MatchResult& result);
    /// First the points for the league, then where to go.
    void RenderButtons(bool isLeagueDue, bool afterLeagueReward = false);
    /// Of duels, in place of statistics and streaks.
    void ShowJourney(const MatchResult& result);
    void OnLeaguesClaimButtonClicked() { WrapErrors(ClaimLeaguePoints()); }
    platform::Task<void> ClaimLeaguePoints();
    void OnOpenChestClicked() { WrapErrors(OpenChest()); }
    platform::Task<void> OpenChest();
    /// In place of all other rewards.
    void ShowModeRewards(const MatchResult& result);
    void ShowStreaks(const MatchResult& result);
    /// One burst behind the trophy.
    void ShineOnWinner();

    /// One side of the table.
    struct PlayerProfileUI {
        platform::Ref<PlayerProfilePic> profilePic;
        platform::Ref<TextLabel> nameText;
        platform::Ref<platform::Text> scoreText, concededText, timeExpiredText;
        platform::Ref<platform::Node> wonState, concededState, timeExpiredState;
        static void Describe(platform::Description& d);
    };
    /// A number that has grown, shrunk or stayed.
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
    platform::Ref<platform::Node> openChest;       // while it is full
    platform::Ref<StateSwitch> leaguesClaimButton; // large, or quiet below the chest
    platform::Ref<platform::Node> winStreakContainer, outcomeContainer;
    OutcomeUI myWinStreakUI, opponentWinStreakUI, myVsWinUI, opponentVsWinUI;
    platform::Ref<platform::Node> rematchButton, otherButtonsContainer, nextMatchButton, newMatchButton,
        tutorialRematchButton, homeButton, closeButton;
    platform::Ref<platform::Node> wish; // of the opponent, for another match
    platform::Ref<PlayerProfilePic> wishPicture;
    platform::Ref<platform::Text> wishText;
    platform::Ref<platform::Image> tutorialTickDownFill;
    MatchExit wayOn = MatchExit::Rematch; // of the large button: a mode begins its matches itself
    bool isNextOffered = false;
    float tutorialCountDownTimeRemaining = 0;
};

} // namespace client
