#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

class QuibbletsTutorialView : public AnswerDialog<bool> {
public:
    /// Shows the rules and completes when the dialog is closed. The result is always true. `enableClose` sets whether
    /// the dialog has a close button.
    static platform::Task<bool> ShowTutorial(bool enableClose);
    static void Describe(platform::Description& d);
    /// Goes back by one page. On the first page, closes the dialog if it has a close button.
    void OnEscapePressed() override;
    void Close() override;

private:
    void Show() override;
    bool CanShowSkipTutorial() const;
    void OnAllContentViewed();
    void OnUnderlayClicked();
    void OnSkipTutorialClicked() { WrapErrors(BeginSkipTutorial()); }
    platform::Task<void> BeginSkipTutorial();

    bool enableClose = false;
    platform::Ref<Carousel> RulesCarousel;
    platform::Ref<platform::Node> ContinueButton, SkipButton, CloseButton;
    /// Texts about letter stealing, hidden until that feature is unlocked.
    std::vector<platform::Ref<platform::Node>> StealCopy;
};

} // namespace client
