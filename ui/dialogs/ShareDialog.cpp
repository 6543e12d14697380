#include "ui/dialogs/ShareDialog.h"

#include "platform/devices/Devices.h"
#include "platform/devices/SystemSheets.h"
#include "platform/net/HttpClient.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"

namespace client {

namespace {
struct ShareDialogParameters : AnswerDialogParams<bool> {
    ShareDialog::TextFor text;
    std::string title;
};
} // namespace

void ShareText(char way, const std::string& title, const std::string& text) {
    platform::SystemSheets& sheets = platform::Devices::Get().sheets;
    switch (way) {
    case 'p': return sheets.OpenUrl("sms:?body=" + platform::EscapeUrl(text));
    case 'e': return sheets.ComposeMail({title, text, true}, Loc::alize("share_chooser"));
    case 'c':
        sheets.CopyText(text);
        return platform::WrapErrors(sheets.Alert(Loc::alize("share_copied_title"), Loc::alize("share_copied_body"),
                                                 Loc::alize(game::Embedded, "buttontext_ok")));
    default: return platform::WrapErrors(sheets.Share(title, text));
    }
}

void ShowShareSheets() {
    namespace json = platform::json;
    for (const char* sheet : {"SystemSheets.Alert", "SystemSheets.Share"})
        platform::Devices::Get().desk.Serve(
            sheet, [](json::object shown) -> platform::Task<platform::DeviceAnswer<json::value>> {
                const auto text = [&](const char* part) { return json::value_to<std::string>(shown.at(part)); };
                co_await AlertDialog::Display(text("title"), text("text"), {}, true);
                co_return json::value(true);
            });
}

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

void ShareDialog::ShareBy(char way) {
    const auto& parameters = ParametersAs<ShareDialogParameters>();
    ShareText(way, Loc::alize(parameters.title), parameters.text(std::string_view(&way, 1), way == 'e'));
    CloseWith(true);
}

} // namespace client
