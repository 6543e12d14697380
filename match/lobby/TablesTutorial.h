#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

/// How matches for gems go, on a few pages.
class HighStakesTutorialView : public AnswerDialog<bool> {
public:
    static bool HasBeenViewed();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);
    /// One page back, else closed.
    void OnEscapePressed() override;

private:
    void Show() override;

    platform::Ref<Carousel> RulesCarousel;
};

} // namespace client
