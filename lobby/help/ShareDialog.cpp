#include "lobby/help/ShareDialog.h"

#include "analytics/Stats.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemSheets.h"
#include "platform/net/HttpClient.h"
#include "services/links/PersonalInviteLinkManager.h"
#include "ui/Loc.h"

namespace client {

using platform::Devices;
using Links = PersonalInviteLinkManager;

namespace {
struct ShareDialogParams : AnswerDialogParams<bool> {
    std::string Source;
};
} // namespace

void ShareDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&ShareDialog::OnTextOptionClicked, &ShareDialog::OnEmailOptionClicked, &ShareDialog::OnMoreOptionClicked>();
}

platform::Task<bool> ShareDialog::Display(std::string source) {
    auto parameters = std::make_shared<ShareDialogParams>();
    parameters->AssetName = "UI/Dialogs/ShareDialog";
    parameters->Source = std::move(source);
    return ShowForAnswer(std::move(parameters));
}

void ShareDialog::OnTextOptionClicked() {
    clickedOn = "text";
    Devices::Get().sheets.OpenUrl("sms:?body=" + platform::EscapeUrl(Links::GetShareBody(Links::SourceSMS)));
}

void ShareDialog::OnEmailOptionClicked() {
    clickedOn = "email";
    Devices::Get().sheets.ComposeMail({Loc::alize("invite_title"), Links::GetShareBody(Links::SourceEmail, true), true},
                                      "Choose an app to send an invite email");
}

void ShareDialog::OnMoreOptionClicked() {
    clickedOn = "more";
    Devices::Get().sheets.Share(Loc::alize("invite_title"), Links::GetShareBody(Links::SourceShare));
}

void ShareDialog::Close() {
    if (!clickedOn.empty())
        Stats::Count(StatsAction::view_share, {{StatsProp::source, ParametersAs<ShareDialogParams>().Source},
                                               {StatsProp::accepted, true},
                                               {StatsProp::type, clickedOn}});
    answer = true;
    AnswerDialog::Close();
}

} // namespace client
