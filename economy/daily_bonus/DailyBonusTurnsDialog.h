#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Shows how many turns the player has played today, how many earn the next reward, and what that reward is.
class DailyBonusTurnsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    /// Claims the reward for the day's turns if it is due, otherwise opens this dialog. Does nothing while any dialog
    /// is open.
    static platform::DetachedTask<void> CollectOrShow();

private:
    void Show() override;

    platform::Ref<TimeLeftLabel> resetsInTime;
    platform::Ref<platform::Text> descText;
    platform::Ref<ProgressBar> barFill;
    platform::Ref<StateSwitch> stateSwitch;
    std::vector<platform::Ref<ShopBundleSingleItem>> itemUIs;
};

/// Button on a home screen card that shows the turns played today. A tap claims the next reward, or opens
/// DailyBonusTurnsDialog.
class DailyTurnsButton : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Whether a tap claims a reward now.
    static bool HasPrize();

private:
    void OnFirstFrame() override { Render(); }
    void OnFrame() override;
    void Render();
    void OnCollectMatchesClicked() { WrapErrors(DailyBonusTurnsDialog::CollectOrShow()); }

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Text> progressText;
    platform::Seconds lastTick{0};
};

} // namespace client
