#include "ui/dialogs/ShareDialog.h"

#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "platform/draw/Markup.h"
#include "platform/net/HttpClient.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"

#include <regex>

namespace client {

namespace {
struct ShareDialogParameters : AnswerDialogParams<bool> {
    ShareDialog::TextFor text;
    std::string title;
};
} // namespace

void ShareText(char channel, const std::string& title, const std::string& text, bool isInvitation) {
    platform::SystemServices& systemServices = platform::Devices::Get().systemServices;
    switch (channel) {
    case 'p': return systemServices.OpenUrl("sms:?body=" + platform::EscapeUrl(text));
    case 'e':
        return systemServices.ComposeMail({title, text, true},
                                          Loc::alize(isInvitation ? "invite_chooser" : "share_chooser"));
    case 'c': {
        const bool hasLink = text.contains("://");
        systemServices.CopyText(text);
        return platform::WrapErrors(
            systemServices.Alert(Loc::alize(hasLink ? "share_copied_title" : "share_copied_text_title"),
                                 Loc::alize(isInvitation ? "invite_copied_body" : "share_copied_body"),
                                 Loc::alize(game::Embedded, "buttontext_ok")));
    }
    default: return platform::WrapErrors(systemServices.Share(title, text));
    }
}

namespace {

namespace json = platform::json;

/// The parameters for a system dialog of the phone, by name.
class SystemDialogParameters {
public:
    explicit SystemDialogParameters(json::object parameters) : parameters(std::move(parameters)) {}
    std::string Parameter(const char* name) const {
        const auto* text = parameters.if_contains(name);
        return text && text->is_string() ? json::value_to<std::string>(*text) : "";
    }

private:
    json::object parameters;
};

std::string WithoutMarkup(const std::string& html) {
    static const std::regex lineBreak("<br */?>"), link("<a href=\"([^\"]*)\"[^>]*>([^<]*)</a>"), others("<[^>]*>");
    return std::regex_replace(std::regex_replace(std::regex_replace(html, lineBreak, "\n"), link, "$2: $1"), others,
                              "");
}

/// Shows a text and offers to copy it.
platform::Task<void> OfferToCopy(std::string title, std::string text) {
    if (co_await ConfirmDialog::Display(ConfirmDisposition::Positive, std::move(title), platform::Markup::Escape(text),
                                        Loc::alize("share_copy"), Loc::alize("share_close"), true))
        platform::Devices::Get().systemServices.CopyText(text);
}

platform::Task<void> ShowPage(SystemDialogParameters page) {
    constexpr std::string_view smsPrefix = "sms:?body=";
    const std::string address = page.Parameter("address");
    if (address.starts_with(smsPrefix))
        co_await OfferToCopy(Loc::alize("share_message"), platform::UnescapeUrl(address.substr(smsPrefix.size())));
    else if (address.starts_with("https://"))
        co_await OfferToCopy(Loc::alize("share_page"), address);
}

platform::Task<void> ShowMail(SystemDialogParameters mail) {
    const std::string recipient = mail.Parameter("recipient");
    co_await OfferToCopy(recipient.empty() ? Loc::alize("share_mail") : Loc::alize("share_write_to"),
                         recipient.empty() ? WithoutMarkup(mail.Parameter("body")) : recipient);
}

platform::Task<void> ShowAlert(SystemDialogParameters alert) {
    co_await AlertDialog::Display(alert.Parameter("title"), alert.Parameter("text"), {}, true);
}

platform::Task<platform::DeviceResult<json::value>> RespondWhenClosed(platform::Task<void> closed) {
    co_await closed;
    co_return json::value(true);
}

} // namespace

void SimulateShareSheets() {
    const auto serve = [](const char* operation, platform::Task<void> (*show)(SystemDialogParameters)) {
        platform::Devices::Get().bridge.Serve(operation, [show](json::object parameters) {
            return RespondWhenClosed(show(SystemDialogParameters(std::move(parameters))));
        });
    };
    serve("SystemServices.Alert", &ShowAlert);
    serve("SystemServices.Share", [](SystemDialogParameters dialog) {
        return OfferToCopy(dialog.Parameter("title"), dialog.Parameter("text"));
    });
    serve("SystemServices.ComposeMail", &ShowMail);
    serve("SystemServices.OpenUrl", &ShowPage);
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

void ShareDialog::ShareBy(char channel) {
    const auto& parameters = ParametersAs<ShareDialogParameters>();
    ShareText(channel, Loc::alize(parameters.title), parameters.text(std::string_view(&channel, 1), channel == 'e'));
    answer = true; // the player has shared; the dialog stays open for other channels
}

} // namespace client
