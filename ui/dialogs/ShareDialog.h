#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

/// Passes a text to an app of the device. `channel` is 'p' for a text message, 'e' for an HTML e-mail, 's' for the
/// system's share dialog, or 'c' for the clipboard.
void ShareText(char channel, const std::string& title, const std::string& text, bool isInvitation = false);

/// Shows dialogs of the game instead of the system's alerts, share dialogs, e-mails and web pages. Used on devices that
/// have no such system dialogs.
void SimulateShareSheets();

/// Lets the player choose how to share a text, such as a result or an invitation.
class ShareDialog : public AnswerDialog<bool> {
public:
    /// Returns the text to share. `source` is the letter of the channel, as in ShareText().
    using TextFor = std::function<std::string(std::string_view source, bool isHtml)>;

    /// Opens the dialog. Returns whether the player has shared the text. `title` is the key of the dialog's title in
    /// the localization sheet "General".
    static platform::Task<bool> Display(TextFor text, std::string title = "share_title");
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void ShareBy(char channel);
    void OnShareOptionClicked() { ShareBy('s'); }
    void OnSMSOptionClicked() { ShareBy('p'); }
    void OnEmailOptionClicked() { ShareBy('e'); }
    void OnClipboardOptionClicked() { ShareBy('c'); }

    platform::Ref<platform::Text> TitleText;
};

} // namespace client
