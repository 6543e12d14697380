#pragma once

#include "economy/daily_bonus/DailyLadder.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// One gift in the dialog: the free one, or a step of the ladder.
class DailyBonusRvLadderItem : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Show(const game::Grant& gift, int index);
    void SetState(const std::string& state) { stateSwitch->SetState(state); }

private:
    void OnClicked();

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Node> rewardIcon;
    platform::Ref<platform::Text> rewardAmountLabel;
    int RewardIndex = 0;
};

/// Offers a free gift every few hours, and a ladder of gifts that cost one video each.
class DailyBonusRvLadderDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(int etid);
    static void Describe(platform::Description& d);

    void OnItemSelected(int index) { WrapErrors(BeginClaim(index)); }

private:
    void Show() override;
    void OnFrame() override;
    void Render();
    platform::DetachedTask<void> BeginClaim(int index);

    platform::Ref<DailyBonusRvLadderItem> freeItem;
    std::vector<platform::Ref<DailyBonusRvLadderItem>> rvLadderItems;
    platform::Ref<TimeLeftLabel> freeItemTimer, rvLadderTimer;
    platform::Ref<platform::Node> rvLadderTimerContainer;
    bool isBusy = false;
};

} // namespace client
