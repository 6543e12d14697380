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

/// One who runs: how far he is, and his place.
class RaceModePlayerLane : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Of the rivals, from 0; -1 for the player.
    void Setup(const game::RaceStanding& standing, int rival);
    /// On to where he is now, from where the player saw all of them last.
    void RunFrom(int score);

private:
    void StandAt(int score, int goal);

    platform::Ref<StateSwitch> playerStateSwitch;
    platform::Ref<ProgressBar> lane;
    platform::Ref<platform::Node> placeMark;
    platform::Ref<platform::Text> placeLabel;
    platform::Ref<PlayerProfilePic> playerProfile;
    std::int64_t shownId = 0;
};

/// How a race goes, and the goal of the one that runs.
class RaceModeTutorialDialog : public HowToPlayDialog {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> descLabel;
};

/// The race: all lanes, the time that is left, and what can be done now.
class RaceModeDialog : public AnswerDialog<bool> {
public:
    /// Whether he did something there. `displayOnly`: he is in a match and only looks.
    static platform::Task<bool> Display(std::string source, bool displayOnly = false);
    /// Whether it should open by itself: he has come further, or can begin, or fetch something.
    static bool IsDue();
    /// Counts how far he was when he looked last.
    static constexpr const char* SeenScore = "RaceModeDialog_SeenScore";
    static void Describe(platform::Description& d);
    /// Whoever closes it has what he has won.
    void Close() override;

private:
    struct Look {
        std::string source;
        bool displayOnly = false;
    };
    void Show() override;
    void OnFrame() override;
    void Setup();
    /// For analytics: a race that can be begun, and once how one ended.
    void Count(const game::RaceStanding& standing) const;
    void OnStartRound() { WrapErrors(StartRound()); }
    void OnClaimRewards() { WrapErrors(ClaimRewards()); }
    void OnPlay();
    void OnHelpClicked();
    platform::Task<void> StartRound();
    platform::Task<void> ClaimRewards();

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> nameText, rankLabel, scoreLabel, timerLabel, descLabel;
    std::vector<platform::Ref<RaceModePlayerLane>> playerLanes; // the last one is his
    std::vector<platform::Ref<RacePrize>> prizes;
    platform::Ref<platform::Node> buttonsContainer, continueButton, closeButton;
    platform::Time watched; // the start of the race that he has seen here
    std::optional<platform::Time> roundEndsAt;
    bool isBusy = false;
};

/// How a race is shown in one word: "start", "active", "over_firstplace"…
const char* StateOfRace(const game::RaceStanding& standing);
std::string PlaceInRace(const game::RaceStanding& standing); // "# 3"
std::string ScoreInRace(const game::RaceStanding& standing);

} // namespace client
