#pragma once

#include "match/lobby/DifficultyWidget.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/BaseDialog.h"

namespace client {

/// Opens after the player has followed another player's invite link. Offers a match with that player, and lets the
/// player choose the size of the board.
class InviteReceivedDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog and returns whether the player accepts the invitation. If so, a match with the inviter begins
    /// and opens.
    static platform::Task<bool> Display(PlayerProfile inviter);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked() { WrapErrors(Play()); }
    platform::Task<void> Play();

    platform::Ref<DifficultyWidget> Difficulty;
    platform::Ref<platform::Text> BodyText;
    platform::Ref<platform::Text> ScoreText;       // the inviter's rating
    platform::Ref<PlayerProfilePic> PlayerProfile; // the inviter's picture
    bool isBusy = false;
};

} // namespace client
