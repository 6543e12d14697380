#pragma once

#include "platform/draw/Text.h"
#include "ui/ScreenView.h"

namespace client {

class ProfileEditor;

/// Lets a guest keep the save, by creating an account or signing in to one.
class AccountCreationFlow : public ScreenView {
public:
    static constexpr const char* ScreenId = "AccountCreationFlow";

    /// Opens over the home screen: the profile for a new player, the login form for one with an e-mail account, else
    /// this screen.
    static platform::Task<void> ShowAccountCreationFlow(bool isInProgressAccount);
    /// Restarts the game for another account, after the current save was uploaded.
    static platform::DetachedTask<void> RestartForAccount();
    /// Whether accounts are available, and the player has not set one up or declined to.
    static bool IsSetupDue();
    /// Records that the account setup is complete.
    static void Finalize();
    /// Whether the player has no credentials but this device.
    static bool IsGuest();
    static bool HasSignedIn();

    /// Called by the other screens of the flow when they are complete.
    platform::DetachedTask<void> OnProfileComplete();

    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    static void Describe(platform::Description& d);

private:
    void OnShowing(bool back) override;
    void OnLoginClicked();
    void OnConnectWithEmailClicked();
    void OnConnectWithFacebookClicked() { WrapErrors(Connect(true)); }
    void OnSignInWithGoogleClicked() { WrapErrors(Connect(false)); }
    void OnLanguageClicked();
    platform::DetachedTask<void> Connect(bool withFacebook);

    platform::Ref<platform::Node> ConnectWithFacebookButton, ConnectWithGoogleButton, ConnectWithFacebookReward,
        LanguageContainer;
    platform::Ref<platform::Text> ConnectWithFacebookRewardText, LanguageText;
    bool isInProgressAccount = false;
};

/// Lets a new player choose a name and a picture. Ignores the back button.
class CreatePlayerProfileView : public ScreenView {
public:
    static constexpr const char* ScreenId = "EditProfileView";

    platform::Task<void> OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) override;
    bool OnEscapePressed() override { return true; }
    static void Describe(platform::Description& d);

private:
    void OnSubmitClicked() { WrapErrors(Submit()); }
    void OnLoginClicked();
    platform::DetachedTask<void> Submit();

    platform::Ref<ProfileEditor> Editor;
    platform::Ref<platform::Node> LoginButton;
};

} // namespace client
