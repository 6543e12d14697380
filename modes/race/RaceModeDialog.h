#pragma once

#include "modes/race/RaceModeManager.h"
#include "modes/race/RacePrize.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The lane of one runner, with progress and place.
class RaceModePlayerLane : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows a runner in this lane. `rival` is an index into the rivals; -1 stands for the player. If there is no such
    /// rival, the lane is empty before the race and hidden afterwards.
    void Setup(const game::RaceStanding& standing, int rival);
    /// Animates the progress bar from `score`, the value that the player saw last, to the current score.
    void AnimateFrom(int score);

private:
    void SetProgress(int score, int goal);

    platform::Ref<StateSwitch> playerStateSwitch;
    platform::Ref<ProgressBar> lane;
    platform::Ref<platform::Node> placeMark;
    platform::Ref<platform::Text> placeLabel;
    platform::Ref<PlayerProfilePic> playerProfile;
    std::int64_t shownId = 0;
};

/// Explains races, and names the goal of the current race. Without a race, shows when the next one starts.
class RaceModeTutorialDialog : public HowToPlayDialog {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> descLabel;
};

/// Shows the race: all lanes, the time left, and a button to start, to play or to claim the reward.
class RaceModeDialog : public AnswerDialog<bool> {
public:
    /// Returns true if the player pressed the button to start a race, to claim the reward or to play. `displayOnly`
    /// hides the button to play. Use it while the player is already in a match. Without a race, shows the rules.
    static platform::Task<bool> Display(std::string source, bool displayOnly = false);
    /// Whether the dialog should open automatically. It always opens if there is a reward to claim. During a race, it
    /// opens each time the player has gained a certain number of points. While no race is running, it opens if the
    /// player has not seen the final score of the last race, and otherwise every 12 hours.
    static bool IsDue();
    /// The name of the counter that stores the player's score when the dialog was last shown.
    static constexpr const char* SeenScoreCounter = "RaceModeDialog_SeenScore";
    static void Describe(platform::Description& d);
    /// Closes the dialog. Also claims the reward if the player has not claimed it yet.
    void Close() override;

private:
    struct DisplayOptions {
        std::string source;
        bool displayOnly = false;
    };
    void Show() override;
    void OnFrame() override;
    void Setup();
    /// Reports to analytics that the dialog shows a race that is not running. If the last race has ended and its result
    /// was not reported yet, reports the result, too.
    void ReportOpened(const game::RaceStanding& standing) const;
    void OnStartRound() { WrapErrors(StartRound()); }
    void OnClaimRewards() { WrapErrors(ClaimRewards()); }
    void OnPlay();
    void OnHelpClicked();
    platform::Task<void> StartRound();
    platform::Task<void> ClaimRewards();

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> nameText, rankLabel, scoreLabel, timerLabel, descLabel;
    std::vector<platform::Ref<RaceModePlayerLane>> playerLanes; // one per runner; the last lane is the player's
    std::vector<platform::Ref<RacePrize>> prizes;
    platform::Ref<platform::Node> buttonsContainer, continueButton, closeButton;
    platform::Time shownRaceStart; // start time of the displayed race
    std::optional<platform::Time> roundEndsAt;
    bool isBusy = false;
};

/// Returns the name of the race's state in the layouts, e.g. "start", "active" or "over_firstplace".
const char* RaceStateName(const game::RaceStanding& standing);
std::string RacePlaceText(const game::RaceStanding& standing); // returns e.g. "# 3"
std::string RaceScoreText(const game::RaceStanding& standing);

} // namespace client
