#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

/// Explains leagues on a few pages. The player earns the first league points by viewing all pages for the first time.
class LeagueTutorialDialog : public AnswerDialog<int> {
public:
    /// Shows the dialog and waits until it is closed. If it awarded points, also waits for their animation.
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
