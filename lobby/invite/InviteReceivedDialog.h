#pragma once

#include "match/lobby/DifficultyWidget.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"

namespace client {

/// Somebody's link has brought the player here: a match with him, on a board of the player's choice.
class InviteReceivedDialog : public AnswerDialog<bool> {
public:
    /// Whether he wants to play; the match opens by itself.
    static platform::Task<bool> Display(PlayerProfile inviter);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked();

    platform::Ref<DifficultyWidget> Difficulty;
    platform::Ref<platform::Text> BodyText, ScoreText;
    platform::Ref<PlayerProfilePic> PlayerProfile;
};

} // namespace client
