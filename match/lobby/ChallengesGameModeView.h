#pragma once

#include "match/lobby/HighStakesEventView.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

/// Lets the player choose the stake of a new match for gems. Replaces HighStakesView for players in the experiment
/// UiNewGame.
class ChallengesGameModeView : public ScreenView {
public:
    static constexpr const char* ScreenId = "CreateChallengeMatch";

    void OnShowing(bool back) override;

    static void Describe(platform::Description& d);

private:
    void OnLeaderboardButtonClicked() { OpenLeaderboards(); }

    platform::Ref<platform::Text> headerText, turnTimeLimitText;
    platform::Ref<platform::Image> headerIcon;
    platform::Ref<ResourceWidget> Gems;
    platform::Ref<ScrollingListView> Options;
    platform::Ref<platform::Node> leaderboardsButton;
    platform::Ref<HighStakesEventView> EventView;
    bool isInitialized = false;
};

} // namespace client
