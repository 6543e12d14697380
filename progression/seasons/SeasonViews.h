#pragma once

#include "progression/achievements/ClaimButton.h"
#include "progression/achievements/RewardTrack.h"
#include "progression/seasons/Seasons.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The season as a row in the match list and on the achievements page, with the player's progress and the remaining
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
    /// Shows the player's points in a ranking, and the place once it is known.
    void ShowStanding(const game::SeasonRun& season);
    platform::Task<void> FindPlace(EventInstance event);

    bool hasRequestedPlace = false;
    platform::Ref<StateSwitch> typeSwitch; // "achievement" or "leaderboard"
    platform::Ref<platform::Text> title, progressText, whatToCollect, milestoneText;
    platform::Ref<platform::Node> seasonIcon, playButton, lobbyBackground, achievementBackground, extraIcon, steps;
    platform::Ref<platform::Node> standing; // hidden while there is a reward to claim
    platform::Ref<platform::Image> tint;
    platform::Ref<TimeLeftLabel> timeLeft;
    platform::Ref<RewardTrack> track;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems; // rewards of the next goal, or of the first place
    platform::Ref<ClaimButton> Claim;                             // only in layouts without `track`
};

enum class SeasonDialogState { Intro, LastChance, Ended };

/// Introduces a season. At its end, offers more time for coins or shows the result.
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

    platform::Ref<StateSwitch> dialogStateSwitch; // "intro", "lastChance" or "end"
    std::vector<platform::Ref<platform::Text>> headers;
    platform::Ref<platform::Text> introTileLabel, introCollectLabel, introRewardLabel, subheader, extraTime, coinCost;
    std::vector<platform::Ref<platform::Node>> seasonIcons;
    platform::Ref<platform::Node> progressIcon, rewardIcon;
    platform::Ref<platform::Image> tint;
    std::vector<platform::Ref<RewardTrack>> tracks;
    platform::Ref<TimeLeftLabel> timeLeft;
};

/// The ranking of a season: while it is running, or at its end with the player's prize.
class SeasonalLeaderboardDialog : public AnswerDialog<bool> {
public:
    /// The player's result. The prize is granted already.
    struct Result {
        int Place = 1;
        std::vector<game::Grant> Rewards;
    };
    /// Returns whether the player wants to play now.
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

    platform::Ref<StateSwitch> dialogStateSwitch; // "active", "won" or "ended"
    platform::Ref<platform::Text> header, activeSubtitle, myPlace;
    std::vector<platform::Ref<platform::Node>> seasonIcons;
    platform::Ref<platform::Image> tint;
    platform::Ref<TimeLeftLabel> timeLeft;
    std::vector<platform::Ref<ShopBundleSingleItem>> Rewards;
    platform::Ref<EventLeaderboardWidget> ranking;
};

} // namespace client
