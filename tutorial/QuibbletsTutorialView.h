#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

/// The rules on a few pages. As help, the dialog can be closed at any time; in a lesson the player has to see all pages
/// or skip the tutorial.
class QuibbletsTutorialView : public AnswerDialog<bool> {
public:
    /// Completes when the dialog is closed.
    static platform::Task<bool> ShowTutorial(bool enableClose);
    static void Describe(platform::Description& d);
    /// Turns one page back. On the first page, closes the dialog unless it belongs to a lesson.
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
    std::vector<platform::Ref<platform::Node>> StealCopy; // text about letter stealing, which is unlocked later
};

} // namespace client
