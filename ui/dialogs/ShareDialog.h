#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Hands a text over to the device: 'p' as a message, 'e' as a mail in HTML, 's' to the sheet of all its apps, 'c' to
/// the clipboard.
void ShareText(char way, const std::string& title, const std::string& text, bool isInvitation = false);

/// In place of a phone's: what is shared stands in a message, and so does what the device itself has to say.
void ShowShareSheets();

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
    void ShareBy(char way);
    void OnShareOptionClicked() { ShareBy('s'); }
    void OnSMSOptionClicked() { ShareBy('p'); }
    void OnEmailOptionClicked() { ShareBy('e'); }
    void OnClipboardOptionClicked() { ShareBy('c'); }

    platform::Ref<platform::Text> TitleText;
};

} // namespace client
