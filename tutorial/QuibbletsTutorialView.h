#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

/// The rules on a few pages, over whatever is open. As help it can be closed at any time; in a lesson all pages are
/// turned first, unless the player knows the game already.
class QuibbletsTutorialView : public AnswerDialog<bool> {
public:
    /// Ends when it is gone.
    static platform::Task<bool> ShowTutorial(bool enableClose);
    static void Describe(platform::Description& d);
    /// One page back, else closed.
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
    std::vector<platform::Ref<platform::Node>> StealCopy; // about a rule that is not there from the start
};

} // namespace client
