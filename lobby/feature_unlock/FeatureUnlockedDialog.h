#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Announces that a feature has opened, and leads to it when closed. A feature's record may name a layout of its own,
/// whose root is this class or a derived one.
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
    /// Whether the feature was already in the game when the player joined, and so is new only to this player.
    bool IsNewToPlayer() const;
    platform::Ref<StateSwitch> stateSwitch;
};

/// The default announcement: a picture, and a sentence with the feature's name.
class GenericFeatureUnlockedDialog : public FeatureUnlockedDialog {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Ref<platform::Text> bodyText, descriptionText;
    platform::Ref<platform::Node> featureIcon;
    platform::Ref<platform::Image> background; // in the feature's colour
};

} // namespace client
