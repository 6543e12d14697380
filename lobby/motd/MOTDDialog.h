#pragma once

#include "lobby/motd/MOTDLayoutTemplate.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

/// Shows the messages of the day, one on each page, the newest first.
class MOTDDialog : public AnswerDialog<bool> {
public:
    static constexpr size_t maxMotds = 5;

    /// Shows the dialog and waits until it is closed. The result is always false.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void AddPage(const MOTD& motd);
    void ActiveIndexChanged(int index);
    void HandleMOTDAction(const MOTD& motd);

    /// The page templates, one for each MOTDTemplateType. Each page of the dialog is a copy of the template for its
    /// message.
    std::vector<platform::Ref<MOTDLayoutTemplate>> Templates;
    platform::Ref<platform::Text> HeaderText, PostedOnText;
    platform::Ref<platform::Node> CarouselBody, DotBody, CarouselNavigation;
    platform::Ref<CarouselDot> PageDotTemplate;
    platform::Ref<Carousel> Carousel;

    std::vector<platform::Ref<MOTDLayoutTemplate>> pages;
    std::vector<platform::Ref<CarouselDot>> dots;
    /// Messages with rewards on later pages. Their rewards are granted when the dialog opens, since the player may
    /// never turn to these pages.
    std::vector<MOTD> giftsOnLaterPages;
};

} // namespace client
