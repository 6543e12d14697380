#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "state/LivePlayer.h"

namespace client {

/// Tells the player what a locked feature is and when it opens.
platform::Task<void> ShowLockedFeatureInfo(std::string name, int featureEtid);

/// A locked feature, with its name and when it opens.
class FeatureTeaserButton : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(const game::FeatureTeaser& teaser);
    /// Returns the level at which the feature opens; 0 if it does not depend on levels.
    static int GetUnlockLevel(const game::LivePlayer& player, const game::FeatureTeaser& teaser);

    platform::Ref<platform::OpacityGroup> Container;

private:
    void OnClicked() { WrapErrors(ShowLockedFeatureInfo(FeatureName->GetText(), featureEtid)); }

    platform::Ref<platform::Text> FeatureName, UnlocksAtLevel;
    int featureEtid = 0;
};

/// Shows the next locked feature of each kind: basic and aspirational.
class FeatureTeaserHUD : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Returns the first locked feature; null if all are open.
    static const game::FeatureTeaser* FindNext(const game::LivePlayer& player,
                                               const google::protobuf::RepeatedPtrField<game::FeatureTeaser>& teasers);
    static bool HasAny();

private:
    void OnFirstFrame() override;
    void OnEnabled() override { FadeIn(platform::Seconds(0)); }
    void UpdateButtons();
    void FadeIn(platform::Seconds baseDelay);

    platform::Ref<FeatureTeaserButton> PrimaryButton, AspirationButton;
};

} // namespace client
