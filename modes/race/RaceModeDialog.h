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

    /// `rival` is an index into the rivals, -1 for the player.
    void Setup(const game::RaceStanding& standing, int rival);
    /// Animates the runner to the current position from `score`, which the player saw last.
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

/// Explains races, with the goal of the current one.
class RaceModeTutorialDialog : public HowToPlayDialog {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> descLabel;
};

/// Shows all lanes of the race, the time left and the possible actions.
class RaceModeDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player started a race, claimed a reward or went on to play. `displayOnly` hides the play
    /// button, since the player is in a match.
    static platform::Task<bool> Display(std::string source, bool displayOnly = false);
    /// Whether the dialog should open by itself: after enough progress, for a reward and, while no race runs, every 12
    /// hours.
    static bool IsDue();
    /// A counter with the player's score when the dialog was last shown.
    static constexpr const char* SeenScore = "RaceModeDialog_SeenScore";
    static void Describe(platform::Description& d);
    /// Also claims the reward.
    void Close() override;

private:
    struct DisplayOptions {
        std::string source;
        bool displayOnly = false;
    };
    void Show() override;
    void OnFrame() override;
    void Setup();
    /// Logs the view of a race that is not running, and once the result of one that has ended.
    void Count(const game::RaceStanding& standing) const;
    void OnStartRound() { WrapErrors(StartRound()); }
    void OnClaimRewards() { WrapErrors(ClaimRewards()); }
    void OnPlay();
    void OnHelpClicked();
    platform::Task<void> StartRound();
    platform::Task<void> ClaimRewards();

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> nameText, rankLabel, scoreLabel, timerLabel, descLabel;
    std::vector<platform::Ref<RaceModePlayerLane>> playerLanes; // the last one is the player's
    std::vector<platform::Ref<RacePrize>> prizes;
    platform::Ref<platform::Node> buttonsContainer, continueButton, closeButton;
    platform::Time shownRaceStart; // start time of the race shown here
    std::optional<platform::Time> roundEndsAt;
    bool isBusy = false;
};

/// Returns the race's state for layouts: "start", "active", "over_firstplace"…
const char* RaceStateName(const game::RaceStanding& standing);
std::string RacePlaceText(const game::RaceStanding& standing); // "# 3"
std::string RaceScoreText(const game::RaceStanding& standing);

} // namespace client
