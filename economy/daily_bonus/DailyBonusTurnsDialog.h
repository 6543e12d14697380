#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// How many turns were played today, and what the next ones bring.
class DailyBonusTurnsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    /// Takes the next step that was reached; the lobby shows what was in it. Without one it opens this dialog.
    static platform::Errand<void> CollectOrShow();

private:
    void Show() override;

    platform::Ref<TimeLeftLabel> resetsInTime;
    platform::Ref<platform::Text> descText;
    platform::Ref<ProgressBar> barFill;
    platform::Ref<StateSwitch> stateSwitch;
    std::vector<platform::Ref<ShopBundleSingleItem>> itemUIs;
};

/// The day's turns on a card at home, with a tap on which the player takes what he has reached.
class DailyTurnsButton : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Whether a tap brings one now.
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
