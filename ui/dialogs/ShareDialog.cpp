#include "ui/dialogs/ShareDialog.h"

#include "platform/devices/Devices.h"
#include "platform/devices/SystemSheets.h"
#include "platform/net/HttpClient.h"
#include "ui/Loc.h"

namespace client {

namespace {
struct ShareDialogParameters : AnswerDialogParams<bool> {
    ShareDialog::TextFor text;
    std::string title;
};
platform::SystemSheets& Sheets() { return platform::Devices::Get().sheets; }
} // namespace

platform::Task<bool> ShareDialog::Display(TextFor text, std::string title) {
    auto parameters = std::make_shared<ShareDialogParameters>();
    parameters->AssetName = "UI/Dialogs/ShareDialog";
    parameters->text = std::move(text);
    parameters->title = std::move(title);
    return ShowForAnswer(std::move(parameters));
}

void ShareDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ShareDialog::OnShareOptionClicked, &ShareDialog::OnSMSOptionClicked, &ShareDialog::OnEmailOptionClicked,
           &ShareDialog::OnClipboardOptionClicked, &ShareDialog::TitleText>();
}

void ShareDialog::Show() { TitleText->SetText(Loc::alize(ParametersAs<ShareDialogParameters>().title)); }

std::string ShareDialog::Text(std::string_view source, bool isHtml) {
    return ParametersAs<ShareDialogParameters>().text(source, isHtml);
}

void ShareDialog::OnShareOptionClicked() {
    Sheets().Share(Loc::alize(ParametersAs<ShareDialogParameters>().title), Text("s"));
    CloseWith(true);
}
void ShareDialog::OnSMSOptionClicked() {
    Sheets().OpenUrl("sms:?body=" + platform::EscapeUrl(Text("p")));
    CloseWith(true);
}
void ShareDialog::OnEmailOptionClicked() {
    Sheets().ComposeMail({Loc::alize(ParametersAs<ShareDialogParameters>().title), Text("e", true), true},
                         Loc::alize("share_chooser"));
    CloseWith(true);
}
void ShareDialog::OnClipboardOptionClicked() {
    Sheets().CopyText(Text("c"));
    platform::WrapErrors(Sheets().Alert(Loc::alize("share_copied_title"), Loc::alize("share_copied_body"),
                                        Loc::alize(game::Embedded, "buttontext_ok")));
    CloseWith(true);
}

} // namespace client
