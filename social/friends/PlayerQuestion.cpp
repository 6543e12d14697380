#include "social/friends/PlayerQuestion.h"

#include "social/profile/PlayerProfilePic.h"

namespace client {

void PlayerQuestionDialog::Describe(platform::Description& d) {
    using Dialog = PlayerQuestionDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::playerProfile, &Dialog::HeaderText, &Dialog::BodyText, &Dialog::YesText, &Dialog::RedYesText,
           &Dialog::GreenButton, &Dialog::RedButton, &Dialog::OKButton, &Dialog::OnYesClicked>();
}

platform::Task<bool> PlayerQuestionDialog::Display(PlayerQuestion question) {
    return ShowForAnswer<bool>("UI/Dialogs/Friends/PlayerQuestionDialog", std::move(question));
}

void PlayerQuestionDialog::Show() {
    const PlayerQuestion& question = GetSubject<PlayerQuestion>();
    AnswerDialog::Show();
    WrapErrors(playerProfile->InitAsOther(question.Profile));
    HeaderText->SetText(question.Header);
    BodyText->SetText(question.Body);
    YesText->SetText(question.Yes);
    RedYesText->SetText(question.Yes);
    GreenButton->SetActive(!question.Yes.empty() && !question.IsWarning);
    RedButton->SetActive(!question.Yes.empty() && question.IsWarning);
    OKButton->SetActive(question.Yes.empty());
}

} // namespace client
