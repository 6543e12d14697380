#pragma once

#include "platform/draw/Text.h"
#include "platform/widgets/Toggle.h"
#include "ui/BaseDialog.h"

namespace client {

/// Reminds the player to connect to the social network. The player can turn the reminder off.
class FacebookConnectPromptDialog : public AnswerDialog<bool> {
public:
    static constexpr const char* DisabledFlag = "facebook_connect_prompt_disabled";
    /// Shows the reminder and completes when it is closed. The result is always true.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void OnOkClicked() { WrapErrors(BeginFacebookConnect()); }
    platform::DetachedTask<void> BeginFacebookConnect();
    void Close() override;

    platform::Ref<platform::Toggle> dontShowAgainToggle;
    bool accepted = false, hasConnectFailed = false, isBusy = false;
};

/// Offers coins for connecting with the social network.
class IncentivizedFacebookConnectDialog : public AnswerDialog<bool> {
public:
    /// Opens the dialog. Returns whether the player has connected.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnConfirmClicked() { WrapErrors(BeginConnect()); }
    platform::DetachedTask<void> BeginConnect();

    platform::Ref<platform::Text> IncentiveLabelAmount;
    bool isBusy = false;
};

/// A row that offers coins for connecting to the social network. It appears in the match list, and on the screen that
/// searches for players.
class IncentivizedFacebookConnect : public platform::Component {
public:
    static bool IsAvailable();
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnClicked();

    platform::Ref<platform::Text> BodyText, RewardText;
};

} // namespace client
