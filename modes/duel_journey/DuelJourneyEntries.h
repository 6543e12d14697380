#pragma once

#include "modes/duel_journey/DuelJourneyBoss.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// What the journey's card and its row have in common: the boss and how far it is to him.
class DuelJourneyEntry : public platform::Component {
protected:
    static void Describe(platform::Description& d);
    void ShowProgress();

private:
    platform::Ref<DuelJourneyBoss> boss;
    platform::Ref<platform::Text> progressAmountText;
    platform::Ref<platform::Node> progressSlider, progressSliderFull;
};

/// The journey's card on the page of events: whether it runs, what waits to be claimed, when the next one comes.
class DuelJourneyEventView : public DuelJourneyEntry {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void Setup();
    platform::Task<void> ShowNews();
    platform::Errand<void> ClaimRewards();
    void OnPlayClicked();
    void OnClaimClicked() { WrapErrors(ClaimRewards()); }
    void OnStatsButtonClicked();
    void OnHelpClicked();

    platform::Ref<StateSwitch> stateSwitch;         // "inprogress", "ended", "startingsoon", "claimable"
    platform::Ref<StateSwitch> hardModeStateSwitch; // "hardmode", "normal"
    platform::Ref<TimeLeftLabel> timeLeftHeader;
    platform::Ref<platform::Text> bodyText;
    platform::Ref<platform::Node> newIndicator;
    bool isShowingNews = false;
};

/// The journey among the matches, while there are levels to play.
class DuelJourneyLobbyItem : public DuelJourneyEntry {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnPlayClicked();

    platform::Ref<TimeLeftLabel> timerText;
    platform::Ref<platform::Text> titleText;
};

} // namespace client
