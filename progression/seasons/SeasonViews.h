#pragma once

#include "progression/achievements/ClaimButton.h"
#include "progression/achievements/RewardTrack.h"
#include "progression/seasons/Seasons.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The season in a row, among the matches and on the page of achievements: how far the player is, how long it runs.
class SeasonalAchievementLobbyItem : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Setup();

private:
    void OnCreated() override;
    void OnEnabled() override { Setup(); }
    void OnClicked();
    void OnPlayNowClicked();
    /// In a ranking: his place, once it is known, and his points.
    void ShowStanding(const game::SeasonRun& season);
    platform::Task<void> FindPlace(EventInstance event);

    bool hasAskedForPlace = false;
    platform::Ref<StateSwitch> typeSwitch; // achievement, leaderboard
    platform::Ref<platform::Text> title, progressText, whatToCollect, milestoneText;
    platform::Ref<platform::Node> seasonIcon, playButton, lobbyBackground, achievementBackground, extraIcon, steps;
    platform::Ref<platform::Node> standing; // gives its room to the button that pays
    platform::Ref<platform::Image> tint;
    platform::Ref<TimeLeftLabel> timeLeft;
    platform::Ref<RewardTrack> track;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems; // of the next goal, or of the first place
    platform::Ref<ClaimButton> Claim;                             // where there is no track
};

enum class SeasonDialogState { Intro, LastChance, Ended };

/// What the season is about; at its end more time for coins; or how far he has come.
class SeasonalAchievementDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(game::SeasonRun season, SeasonDialogState state);
    static void Describe(platform::Description& d);

private:
    struct Subject {
        game::SeasonRun Season;
        SeasonDialogState State;
    };
    void Show() override { Render(About<Subject>().State); }
    void Render(SeasonDialogState state);
    void OnPlayClicked() { CloseWith(true); }
    void OnLastChancePayClicked() { WrapErrors(BuyTime()); }
    platform::Task<void> BuyTime();
    void OnLastChanceGiveUpClicked();
    void OnEndedClicked() { Close(); }

    platform::Ref<StateSwitch> dialogStateSwitch; // intro, lastChance, end
    std::vector<platform::Ref<platform::Text>> headers;
    platform::Ref<platform::Text> introTileLabel, introCollectLabel, introRewardLabel, subheader, extraTime, coinCost;
    std::vector<platform::Ref<platform::Node>> seasonIcons;
    platform::Ref<platform::Node> progressIcon, rewardIcon;
    platform::Ref<platform::Image> tint;
    std::vector<platform::Ref<RewardTrack>> tracks;
    platform::Ref<TimeLeftLabel> timeLeft;
};

/// The ranking of a season that has one: while it runs, and with the player's prize at its end.
class SeasonalLeaderboardDialog : public AnswerDialog<bool> {
public:
    /// How it ended for him. The prize is his already.
    struct Result {
        int Place = 1;
        std::vector<game::Grant> Rewards;
    };
    /// Whether he wants to play now.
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

    platform::Ref<StateSwitch> dialogStateSwitch; // active, won, ended
    platform::Ref<platform::Text> header, activeSubtitle, myPlace;
    std::vector<platform::Ref<platform::Node>> seasonIcons;
    platform::Ref<platform::Image> tint;
    platform::Ref<TimeLeftLabel> timeLeft;
    std::vector<platform::Ref<ShopBundleSingleItem>> Rewards;
    platform::Ref<EventLeaderboardWidget> ranking;
};

} // namespace client
