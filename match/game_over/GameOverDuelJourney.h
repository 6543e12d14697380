#pragma once

#include "match/records/MatchResult.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "platform/scene/Signal.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

struct DuelJourneyStanding;

/// After a match of the journey of duels: how far the player has come, the lives that he has left, and what comes next.
class GameOverDuelJourney : public platform::Component {
public:
    platform::Signal<MatchExit> chosen;

    void RenderDuelJourney(const MatchResult& result);
    /// First comes what his league brings. Whether the result may be closed then: a finished journey is claimed first.
    bool RenderDuelJourneyButtons(bool isLeagueDue, bool afterLeagueReward);

    static void Describe(platform::Description& d);

private:
    bool IsOfThisJourney(const DuelJourneyStanding& journey) const;
    void ShowLives(const DuelJourneyStanding& journey);
    platform::Task<void> LoseHeart(platform::Ref<StateSwitch> heart);
    void RenderDuelJourneyProgressBar(const DuelJourneyStanding& journey);
    platform::Errand<void> BeginDuelJourneyMatch();
    platform::Errand<void> HandleClaimDuelJourneyRewards();
    void OnDuelJourneyPlayLevel() { WrapErrors(BeginDuelJourneyMatch()); }
    void OnDuelJourneyClaimReward() { WrapErrors(HandleClaimDuelJourneyRewards()); }
    void OnLobbyClicked() { chosen(MatchExit::Lobby); }

    platform::Ref<StateSwitch> hardModeStateSwitch;  // hard, normal
    platform::Ref<StateSwitch> difficultyState;      // boss, or the record that the computer played by
    platform::Ref<StateSwitch> lifeHeartTemplate;    // full, empty
    platform::Ref<StateSwitch> progressItemTemplate; // complete, incomplete
    platform::Ref<platform::Node> livesContainer, progressBarContainer, bossIconContainer, buttonsContainer,
        tryAgainButton, nextLevelButton, lobbyButton, leaveButton;
    platform::Ref<platform::Text> progressAmountText;
    platform::Ref<platform::OpacityGroup> claimButton;
    std::vector<platform::Ref<platform::Node>> lifeHeartInstances, duelJourneyProgressItems;
    std::int64_t eventId = 0; // that the match was played for
    MatchEnding matchOutcome = MatchEnding::Draw;
    bool isBusy = false;
};

} // namespace client
