#pragma once

#include "match/lobby/DifficultyWidget.h"
#include "match/lobby/HighStakesEventView.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

/// Lists the tables for matches for gems. Each table has a buy-in, which both players pay, and a reward for the winner.
class HighStakesView : public ScreenView {
public:
    static constexpr const char* ScreenId = "HighStakes";

    void OnShowing(bool back) override;
    void OnShown(bool back) override;

    static void Describe(platform::Description& d);

private:
    void Play(int buyIn, bool choosesOpponent);
    void OnTutorialClicked();
    void OnLeaderboardsClicked() { OpenLeaderboards(); }

    platform::Ref<ScrollingListView> Options;
    platform::Ref<DifficultyWidget> Difficulty;
    platform::Ref<ResourceWidget> Gems;
    platform::Ref<platform::Text> ExpiryReminder;
    platform::Ref<platform::Node> BoardSizeDisclaimer, leaderboardsButton;
    platform::Ref<HighStakesEventView> EventView;
    bool isInitialized = false;
};

} // namespace client
