#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

struct Features;

/// Invites the player to sign up on a partner's website, and shows the reward for that.
class FreecashSignUpDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player tapped the button to sign up. `source` is for analytics.
    static platform::Task<bool> Display(std::string source);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::DetachedTask<void> SignUp();
    void OnSignUpClicked() { WrapErrors(SignUp()); }

    platform::Ref<platform::Node> rewardIcon;
    platform::Ref<platform::Text> rewardLabel;
    bool isBusy = false;
};

/// The reminder on the home screen that opens the FreecashSignUpDialog.
class FreecashLobbyPill : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnSignUpClicked();
};

void RegisterFreecash(Features& features);

} // namespace client
