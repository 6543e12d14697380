#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Shows the turns played today and the next reward.
class DailyBonusTurnsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    /// Claims the next reward that was reached; the lobby shows it. Opens this dialog if there is none.
    static platform::DetachedTask<void> CollectOrShow();

private:
    void Show() override;

    platform::Ref<TimeLeftLabel> resetsInTime;
    platform::Ref<platform::Text> descText;
    platform::Ref<ProgressBar> barFill;
    platform::Ref<StateSwitch> stateSwitch;
    std::vector<platform::Ref<ShopBundleSingleItem>> itemUIs;
};

/// The turns played today, on a card of the home screen. A tap claims the next reward.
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
