#pragma once

#include "platform/draw/Text.h"
#include "ui/ScreenView.h"

namespace client {

class ProfileEditor;

/// Whoever plays already comes here to keep what he has: with a new account, or with one that he has.
class AccountCreationFlow : public ScreenView {
public:
    static constexpr const char* ScreenId = "AccountCreationFlow";

    /// Slides in over home. For whoever has signed in already it is the form with which somebody else does.
    static platform::Task<void> ShowAccountCreationFlow(bool isInProgressAccount);
    /// Somebody else plays here from the next start on. Whoever leaves finds his last move on his other devices.
    static platform::Errand<void> BeginAsAnother();
    /// Whether he has never been through it, and there are accounts.
    static bool IsSetupDue();
    /// He has been through it, or said by himself who he is.
    static void Finalize();
    /// Whether only this device knows him.
    static bool IsGuest();
    static bool HasSignedIn();

    /// Where its other screens go on.
    platform::Errand<void> OnProfileComplete();

    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    static void Describe(platform::Description& d);

private:
    void OnShowing(bool back) override;
    void OnLoginClicked();
    void OnConnectWithEmailClicked();
    void OnConnectWithFacebookClicked() { WrapErrors(Connect(true)); }
    void OnSignInWithGoogleClicked() { WrapErrors(Connect(false)); }
    void OnLanguageClicked();
    platform::Errand<void> Connect(bool withSocialNetwork);

    platform::Ref<platform::Node> ConnectWithFacebookButton, ConnectWithGoogleButton, ConnectWithFacebookReward,
        LanguageContainer;
    platform::Ref<platform::Text> ConnectWithFacebookRewardText, LanguageText;
    bool isInProgressAccount = false;
};

/// A newcomer says by what name, and with which picture, others meet him. There is no way back.
class CreatePlayerProfileView : public ScreenView {
public:
    static constexpr const char* ScreenId = "EditProfileView";

    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    bool OnEscapePressed() override { return true; }
    static void Describe(platform::Description& d);

private:
    void OnSubmitClicked() { WrapErrors(Submit()); }
    void OnLoginClicked();
    platform::Errand<void> Submit();

    platform::Ref<ProfileEditor> Editor;
    platform::Ref<platform::Node> LoginButton;
};

} // namespace client
