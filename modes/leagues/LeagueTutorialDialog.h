#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

/// What leagues are, on a few pages. Who sees all of them for the first time gets his first points.
class LeagueTutorialDialog : public AnswerDialog<int> {
public:
    /// Ends when his first points have flown up, if he got any.
    static platform::Errand<void> Display();
    /// Whether he has seen all of it.
    static bool HasSeen();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnAllViewed();
    void OnUnderlayClicked();
    void ShowWaysOut(bool on);

    platform::Ref<Carousel> Slides;
    platform::Ref<platform::Node> CloseButton, ContinueButton;
    bool isFirstTime = false, didAward = false;
};

} // namespace client
