#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

/// Explains matches for gems, on a few pages.
class HighStakesTutorialView : public AnswerDialog<bool> {
public:
    static bool HasBeenViewed();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);
    /// Goes back by one page. On the first page, closes the dialog.
    void OnEscapePressed() override;

private:
    void Show() override;

    platform::Ref<Carousel> RulesCarousel;
};

} // namespace client
