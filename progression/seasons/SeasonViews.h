#pragma once

#include "progression/achievements/ClaimButton.h"
#include "progression/achievements/RewardTrack.h"
#include "progression/seasons/Seasons.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// A row for the season in the match list and on the achievements page. Shows the player's progress and the remaining
/// time.
class SeasonalAchievementLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Setup();

private:
    void OnCreated() override;
    void OnEnabled() override { Setup(); }
    void OnClicked();
    void OnPlayNowClicked();
    /// Shows the player's points in the ranking. Adds the player's place when the service has sent it.
    void ShowStanding(const game::SeasonRun& season);
    platform::Task<void> RefreshPlace(EventInstance event);

    bool hasRequestedPlace = false;
    platform::Ref<StateSwitch> typeSwitch; // states: "achievement", "leaderboard"
    platform::Ref<platform::Text> title, progressText, whatToCollect, milestoneText;
    platform::Ref<platform::Node> seasonIcon, playButton, lobbyBackground, achievementBackground, extraIcon, steps;
    platform::Ref<platform::Node> standing; // points, place and time left; hidden while there is a reward to claim
    platform::Ref<platform::Image> tint;
    platform::Ref<TimeLeftLabel> timeLeft;
    platform::Ref<RewardTrack> track;
    /// Rewards for the next milestone, or for the first place in the ranking.
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    platform::Ref<ClaimButton> Claim; // shown while there is a reward to claim
};

enum class SeasonDialogState { Intro, LastChance, Ended };

/// Introduces a season when it starts. When it ends, offers extra time for coins, or shows the result.
class SeasonalAchievementDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(game::SeasonRun season, SeasonDialogState state);
    static void Describe(platform::Description& d);

private:
    struct Subject {
        game::SeasonRun Season;
        SeasonDialogState State;
    };
    void Show() override { Render(GetSubject<Subject>().State); }
    void Render(SeasonDialogState state);
    void OnPlayClicked() { CloseWith(true); }
    void OnLastChancePayClicked() { WrapErrors(BuyTime()); }
    platform::Task<void> BuyTime();
    void OnLastChanceGiveUpClicked();
    void OnEndedClicked() { Close(); }

    platform::Ref<StateSwitch> dialogStateSwitch; // states: "intro", "lastChance", "end"
    std::vector<platform::Ref<platform::Text>> headers;
    platform::Ref<platform::Text> introTileLabel, introCollectLabel, introRewardLabel, subheader, extraTime, coinCost;
    std::vector<platform::Ref<platform::Node>> seasonIcons;
    platform::Ref<platform::Node> progressIcon, rewardIcon, steps;
    platform::Ref<platform::Image> tint;
    std::vector<platform::Ref<RewardTrack>> tracks;
    platform::Ref<TimeLeftLabel> timeLeft;
};

/// Shows the ranking of a season. After the season, also shows the player's prize.
class SeasonalLeaderboardDialog : public AnswerDialog<bool> {
public:
    /// The player's place and prize. The prize was granted before the dialog opens.
    struct Result {
        int Place = 1;
        std::vector<game::Grant> Rewards;
    };
    /// Shows the dialog. Returns whether the player wants to start a match.
    static platform::Task<bool> Display(const game::EntityTemplate& season, EventInstance event,
                                        std::optional<Result> result = {});
    static void Describe(platform::Description& d);
    void Close() override;

private:
    struct Subject {
        const game::EntityTemplate* Season;
        EventInstance Event;
        std::optional<client::SeasonalLeaderboardDialog::Result> Result;
    };
    void Show() override;
    void OnLeaderboardPlayNowClicked() { CloseWith(true); }

    platform::Ref<StateSwitch> dialogStateSwitch; // states: "active", "won", "ended"
    platform::Ref<platform::Text> header, activeSubtitle, myPlace;
    std::vector<platform::Ref<platform::Node>> seasonIcons;
    platform::Ref<platform::Image> tint;
    platform::Ref<TimeLeftLabel> timeLeft;
    std::vector<platform::Ref<ShopBundleSingleItem>> Rewards;
    platform::Ref<EventLeaderboardWidget> ranking;
};

} // namespace client
