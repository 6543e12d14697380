#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

/// Explains leagues on a few pages. Viewing all of them for the first time earns the player's first points.
class LeagueTutorialDialog : public AnswerDialog<int> {
public:
    /// Waits until the dialog is closed and the first points have been animated.
    static platform::DetachedTask<void> Display();
    /// Whether the player has seen all pages.
    static bool HasSeen();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnAllViewed();
    void OnUnderlayClicked();
    void ShowCloseButtons(bool on);

    platform::Ref<Carousel> Slides;
    platform::Ref<platform::Node> CloseButton, ContinueButton;
    bool isFirstTime = false, didAward = false;
};

} // namespace client
