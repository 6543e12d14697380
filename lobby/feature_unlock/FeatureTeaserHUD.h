#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "state/LivePlayer.h"

namespace client {

/// Shows a dialog that explains a locked feature and says when it unlocks.
platform::Task<void> ShowLockedFeatureInfo(std::string name, int featureEtid);

/// A button with the name of a locked feature and when it unlocks.
class FeatureTeaserButton : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(const game::FeatureTeaser& teaser);
    /// Returns the level at which the feature unlocks, as shown on the button; 0 if the feature does not depend on a
    /// level.
    static int GetUnlockLevel(const game::LivePlayer& player, const game::FeatureTeaser& teaser);

    platform::Ref<platform::OpacityGroup> Container;

private:
    void OnClicked() { WrapErrors(ShowLockedFeatureInfo(FeatureName->GetText(), featureEtid)); }

    platform::Ref<platform::Text> FeatureName, UnlocksAtLevel;
    int featureEtid = 0;
};

/// Shows features that are still locked: the next one from each of the two lists in the content.
class FeatureTeaserHUD : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Returns the first feature in the list that is still locked; null if all are unlocked.
    static const game::FeatureTeaser* FindNext(const game::LivePlayer& player,
                                               const google::protobuf::RepeatedPtrField<game::FeatureTeaser>& teasers);
    static bool HasLockedFeatures();

private:
    void OnFirstFrame() override;
    void OnEnabled() override { FadeIn(platform::Seconds(0)); }
    void UpdateButtons();
    void FadeIn(platform::Seconds baseDelay);

    /// Each button shows the next locked feature of one list in the content: `basic_features` or
    /// `aspirational_features`.
    platform::Ref<FeatureTeaserButton> PrimaryButton, AspirationButton;
};

} // namespace client
