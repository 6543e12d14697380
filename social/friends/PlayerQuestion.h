#pragma once

#include "platform/draw/Text.h"
#include "services/social/PlayerProfile.h"
#include "ui/BaseDialog.h"

namespace client {

class PlayerProfilePic;

/// A question about a player, shown with the picture: whether to add, remove, block or play against them.
struct PlayerQuestion {
    PlayerProfile Profile;
    std::string Header, Body;
    std::string Yes; // if empty, there is only "OK"
    bool IsWarning = false;
};

class PlayerQuestionDialog : public AnswerDialog<bool> {
public:
    /// Returns the answer. Closing the dialog means no.
    static platform::Task<bool> Display(PlayerQuestion question);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnYesClicked() { CloseWith(true); }

    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::Text> HeaderText, BodyText, YesText, RedYesText;
    platform::Ref<platform::Node> GreenButton, RedButton, OKButton;
};

} // namespace client
