#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Tells the player that a feature has been unlocked. Some features have their own layout for this dialog.
class FeatureUnlockedDialog : public BaseDialog {
public:
    static void Display(int featureEtid, const game::FeatureUnlockedPrompt& prompt);
    static void Describe(platform::Description& d);
    void Close() override;
    /// Closes the dialog without opening the feature.
    void OnEscapePressed() override { BaseDialog::Close(); }

protected:
    void Show() override;
    int FeatureEtid() const;
    const game::FeatureComponent& Record() const;

private:
    /// Whether the feature was part of the game before the player joined. It is then new to this player, but not to the
    /// game.
    bool IsNewToPlayer() const;
    platform::Ref<StateSwitch> stateSwitch;
};

/// The default dialog for announcements: a picture, and a sentence with the feature's name.
class GenericFeatureUnlockedDialog : public FeatureUnlockedDialog {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Ref<platform::Text> bodyText, descriptionText;
    platform::Ref<platform::Node> featureIcon;
    platform::Ref<platform::Image> background; // has the feature's colour
};

} // namespace client
