#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"

namespace client {

struct Features;

/// Invites the player to sign up with our partner, and says what he gets for it.
class FreecashSignUpDialog : public AnswerDialog<bool> {
public:
    /// Whether he did. The source says where he was asked, for analytics.
    static platform::Task<bool> Display(std::string source);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Errand<void> SignUp();
    void OnSignUpClicked() { WrapErrors(SignUp()); }

    platform::Ref<platform::Node> rewardIcon;
    platform::Ref<platform::Text> rewardLabel;
    bool isBusy = false;
};

/// The reminder of it at home.
class FreecashLobbyPill : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnSignUpClicked();
};

void RegisterFreecash(Features& features);

} // namespace client
