#pragma once

#include "lobby/home/HomeButtonView.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// The settings: the player's profile, options for this device, and rarely used functions. The rows are HomeEntries, so
/// features can add their own.
class SettingsDialog : public AnswerDialog<bool> {
public:
    /// Opens the settings. Returns true once the dialog is closed and the changes are saved. Set `isBack` when the
    /// player returns from a dialog that a row has opened, to restore the last scroll position.
    static platform::Task<bool> Display(bool isBack = false);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    void OnRowTapped(const HomeButton& button);

    platform::Ref<platform::Node> Lines;
};

/// The player's profile at the top of the settings.
class SettingsProfile : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnProfileClicked();

    platform::Ref<TextLabel> ScreenName;
    platform::Ref<platform::Text> ScoreText, PlayerIdLabel, AppVersionLabel, ExistingAccountText;
    platform::Ref<platform::Node> PlayerProfilePic, ExistingAccountPanel;
};

void RegisterSettings(Features& features);

} // namespace client
