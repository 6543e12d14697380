#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Shows on the home screen how full the piggy bank is. A tap opens its dialog.
class PiggyBankWidget : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();
    void OnClicked();

    platform::Ref<ProgressBar> progressBar;
    platform::Ref<platform::Text> coinAmountText;
    platform::Ref<StateSwitch> stateSwitch;
    std::string source; // where this widget is shown, for analytics
};

} // namespace client
