#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Ways to show somebody a result.
class ShareDialog : public AnswerDialog<bool> {
public:
    /// The text for one way. The letter of the way goes into links; only mail wants HTML.
    using TextFor = std::function<std::string(std::string_view source, bool isHtml)>;

    /// Whether the player has sent it. The title is a text of General.
    static platform::Task<bool> Display(TextFor text, std::string title = "share_title");
    static void Describe(platform::Description& d);

private:
    void Show() override;
    std::string Text(std::string_view source, bool isHtml = false);
    void OnShareOptionClicked();
    void OnSMSOptionClicked();
    void OnEmailOptionClicked();
    void OnClipboardOptionClicked();

    platform::Ref<platform::Text> TitleText;
};

} // namespace client
