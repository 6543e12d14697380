#pragma once

#include "modes/duel_journey/DuelJourneyBoss.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The common part of the journey's card and row: the boss and the progress towards it.
class DuelJourneyEntry : public platform::Component {
protected:
    static void Describe(platform::Description& d);
    void ShowProgress();

private:
    platform::Ref<DuelJourneyBoss> boss;
    platform::Ref<platform::Text> progressAmountText;
    platform::Ref<platform::Node> progressSlider, progressSliderFull;
};

/// The journey's card on the events page: its progress, an unclaimed reward, or the start of the next journey.
class DuelJourneyEventView : public DuelJourneyEntry {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void Setup();
    platform::Task<void> ShowNews();
    platform::DetachedTask<void> ClaimRewards();
    void OnPlayClicked();
    void OnClaimClicked() { WrapErrors(ClaimRewards()); }
    void OnStatsButtonClicked();
    void OnHelpClicked();

    platform::Ref<StateSwitch> stateSwitch;         // states: "inprogress", "ended", "startingsoon", "claimable"
    platform::Ref<StateSwitch> hardModeStateSwitch; // states: "hardmode", "normal"
    platform::Ref<TimeLeftLabel> timeLeftHeader;
    platform::Ref<platform::Text> bodyText;
    platform::Ref<platform::Node> newIndicator;
    bool isShowingNews = false;
};

/// The journey's row in the match list, shown while levels are left to play.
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
