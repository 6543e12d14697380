#pragma once

#include "match/records/MatchResult.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Signal.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

struct DuelJourneyStanding;

/// Shown after a match of the duel journey: the player's progress, the lives left, and what comes next.
class GameOverDuelJourney : public platform::Component {
public:
    platform::Signal<MatchExit> exitChosen;

    void RenderDuelJourney(const MatchResult& result);
    /// Shows the buttons to claim the reward, to continue or to leave; none while league points are due. Returns
    /// whether the player may close the result.
    bool RenderDuelJourneyButtons(bool areLeaguePointsDue, bool afterLeagueReward);

    static void Describe(platform::Description& d);

private:
    bool IsJourneyOfMatch(const DuelJourneyStanding& journey) const;
    void ShowLives(const DuelJourneyStanding& journey);
    platform::Task<void> LoseHeart(platform::Ref<StateSwitch> heart);
    void RenderDuelJourneyProgressBar(const DuelJourneyStanding& journey);
    platform::DetachedTask<void> BeginDuelJourneyMatch();
    platform::DetachedTask<void> HandleClaimDuelJourneyRewards();
    void OnDuelJourneyPlayLevel() { WrapErrors(BeginDuelJourneyMatch()); }
    void OnDuelJourneyClaimReward() { WrapErrors(HandleClaimDuelJourneyRewards()); }
    void OnLobbyClicked() { exitChosen(MatchExit::Lobby); }

    platform::Ref<StateSwitch> hardModeStateSwitch;  // states: hard, normal
    platform::Ref<StateSwitch> difficultyState;      // states: boss, or the name of the bot's difficulty
    platform::Ref<StateSwitch> lifeHeartTemplate;    // states: full, empty
    platform::Ref<StateSwitch> progressItemTemplate; // states: complete, incomplete
    platform::Ref<platform::Node> livesContainer, progressBarContainer, bossIconContainer, buttonsContainer,
        tryAgainButton, nextLevelButton, lobbyButton, leaveButton;
    platform::Ref<platform::Text> progressAmountText;
    platform::Ref<platform::OpacityGroup> claimButton;
    std::vector<platform::Ref<platform::Node>> lifeHeartInstances, duelJourneyProgressItems;
    std::int64_t eventId = 0; // event id of the journey that the match belongs to
    MatchEnding matchOutcome = MatchEnding::Draw;
    bool isBusy = false;
};

} // namespace client
