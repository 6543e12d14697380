#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Says that a feature has opened, and leads there when it closes. Features may have one of their own: a layout whose
/// root is this class or one derived from it, named by the feature's record.
class FeatureUnlockedDialog : public BaseDialog {
public:
    static void Display(int featureEtid, const game::FeatureUnlockedPrompt& prompt);
    static void Describe(platform::Description& d);
    void Close() override;
    /// Not now.
    void OnEscapePressed() override { BaseDialog::Close(); }

protected:
    void Show() override;
    int FeatureEtid() const;
    const game::FeatureComponent& Record() const;

private:
    /// Whether the player came after the feature, so that it is one of many things new to him.
    bool IsNewToPlayer() const;
    platform::Ref<StateSwitch> stateSwitch;
};

/// For features without one: a picture, and a sentence with the feature's name.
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
