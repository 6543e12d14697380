#pragma once

#include "lobby/home/HomeButtonView.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/widgets/TextLabel.h"

namespace client {

/// Who the player is, how the game behaves on this device, and the doors to everything that is seldom needed. Its lines
/// are HomeEntries: features add their own.
class SettingsDialog : public AnswerDialog<bool> {
public:
    /// True once it is closed; what was changed is on the disk then. `isBack`: from where one of its lines has led.
    static platform::Task<bool> Display(bool isBack = false);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    void OnLineTapped(const HomeButton& button);

    platform::Ref<platform::Node> Lines;
};

/// The player at the head of the settings.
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
