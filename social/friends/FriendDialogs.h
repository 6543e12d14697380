#pragma once

#include "platform/draw/Text.h"
#include "services/social/PlayerProfile.h"
#include "ui/BaseDialog.h"

namespace client {

class PlayerProfilePic;

/// A question about one player, with his picture. The answer comes once what he agreed to is done.
class AboutPlayerDialog : public AnswerDialog<bool> {
public:
    struct Question {
        std::string TitleKey, BodyKey, YesKey; ///< of General; they may name him as {name}
        /// What he agrees to. Whether it went well.
        std::function<platform::Task<bool>(client::PlayerProfile)> Yes;
        bool OffersYes = true; ///< else it only tells
    };
    static platform::Task<bool> Display(Question question, client::PlayerProfile profile);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnYesClicked() { WrapErrors(Agree()); }
    platform::Errand<void> Agree();

    platform::Ref<PlayerProfilePic> PlayerProfile;
    platform::Ref<platform::Text> TitleText, BodyText, YesText;
    platform::Ref<platform::Node> YesButton;
    bool isBusy = false;
};

/// Whether he wants that player, who has shown interest, as a friend.
platform::Task<bool> SuggestFriend(PlayerProfile profile);
/// Whether he began a match with him at once.
platform::Task<bool> GreetNewFriend(PlayerProfile profile, bool canPlayNow);
/// Whether he is on the list no more.
platform::Task<bool> AskToRemoveFriend(PlayerProfile profile);
/// Whether the service keeps that player away from now on.
platform::Task<bool> AskToBlock(PlayerProfile profile);
platform::Task<bool> AskToUnblock(PlayerProfile profile);
void TellThatTheListIsFull();

} // namespace client
