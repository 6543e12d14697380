#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "state/LivePlayer.h"

namespace client {

/// What a feature that is still locked will be, and when it opens.
platform::Task<void> TellOfLocked(std::string name, int featureEtid);

/// One feature that is still to come, and when.
class FeatureTeaserButton : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(const game::FeatureTeaser& teaser);
    /// The level at which it opens; 0 for one that waits for something else.
    static int GetUnlockLevel(const game::LivePlayer& player, const game::FeatureTeaser& teaser);

    platform::Ref<platform::OpacityGroup> Container;

private:
    void OnClicked() { WrapErrors(TellOfLocked(FeatureName->GetText(), featureEtid)); }

    platform::Ref<platform::Text> FeatureName, UnlocksAtLevel;
    int featureEtid = 0;
};

/// What the player may look forward to: the next of the ordinary features and the next of the great ones.
class FeatureTeaserHUD : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// The first that is still locked; null when all are open.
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
