#pragma once

#include "platform/draw/Text.h"
#include "ui/ScreenView.h"

namespace client {

class ProfileEditor;

/// Lets a guest create an account or sign in to one, so that the save can also be continued on other devices.
class AccountCreationFlow : public ScreenView {
public:
    static constexpr const char* ScreenId = "AccountCreationFlow";

    /// Opens the account setup over the home screen. If `isInProgressAccount` is false, the player is new and first
    /// chooses a name and a picture.
    static platform::Task<void> ShowAccountCreationFlow(bool isInProgressAccount);
    /// Waits until the current save is uploaded, then restarts the game to switch to another account.
    static platform::DetachedTask<void> UploadSaveAndRestart();
    static bool IsSetupDue();
    static void MarkSetupComplete();
    /// Whether the player is a guest, who can sign in on this device only.
    static bool IsGuest();
    static bool HasSignedIn();

    /// Completes the account setup, and leaves its screens. Called when the player has logged in, created an account or
    /// chosen a name.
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
