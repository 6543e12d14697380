#include "social/profile/EditPlayerProfileDialog.h"

#include "social/profile/ProfileEditor.h"

namespace client {

platform::Task<bool> EditPlayerProfileDialog::Display() { return ShowForAnswer<bool>("UI/Dialogs/EditProfileDialog"); }

void EditPlayerProfileDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&EditPlayerProfileDialog::Editor, &EditPlayerProfileDialog::OnSubmitClicked>();
}

void EditPlayerProfileDialog::Show() {
    Editor->offersUpload = true;
    Editor->LoadCurrentProfile();
}

platform::DetachedTask<void> EditPlayerProfileDialog::Submit() {
    if (co_await Editor->Submit() && node) Close();
}

} // namespace client
