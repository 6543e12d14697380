#pragma once

#include "lobby/motd/MOTDLayoutTemplate.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/Carousel.h"

namespace client {

/// Shows the messages, the newest first, one on each page.
class MOTDDialog : public AnswerDialog<bool> {
public:
    static constexpr size_t maxMotds = 5;

    /// Returns once the dialog is closed.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void AddPage(const MOTD& motd);
    void ActiveIndexChanged(int index);
    void HandleMOTDAction(const MOTD& motd);

    std::vector<platform::Ref<MOTDLayoutTemplate>> Templates; // copied for each page
    platform::Ref<platform::Text> HeaderText, PostedOnText;
    platform::Ref<platform::Node> CarouselBody, DotBody, CarouselNavigation;
    platform::Ref<CarouselDot> PageDotTemplate;
    platform::Ref<Carousel> Carousel;

    std::vector<platform::Ref<MOTDLayoutTemplate>> pages;
    std::vector<platform::Ref<CarouselDot>> dots;
    std::vector<MOTD> giftsOnLaterPages; // messages on later pages whose rewards are granted and announced at once
};

} // namespace client
