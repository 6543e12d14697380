#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

/// Explains teams on a few pages. The first time, the player can close it only on the last page.
class TeamsTutorialDialog : public AnswerDialog<bool> {
public:
    static bool ShouldDisplay();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    void OnEscapePressed() override { OnUnderlayClicked(); }

private:
    void Show() override;
    void OnComplete();
    void OnUnderlayClicked();

    platform::Ref<Carousel> Slides;
    platform::Ref<platform::Node> CloseButton, ContinueButton;
    bool isFirstTime = false;
};

} // namespace client
