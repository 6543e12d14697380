#pragma once

#include "ads/native/NativeAdView.h"
#include "economy/store/PriceLabel.h"
#include "match/turn/BoardPart.h"

namespace client {

/// An offer or an ad on the card at the start of a turn.
class TurnCardOffer : public BoardPart {
public:
    static void Describe(platform::Description& d);

    bool IsShown() const;

private:
    void OnCreated() override { Model().changed.Add(*this, &TurnCardOffer::UpdateFromMatch); }
    void UpdateFromMatch();
    bool IsAdRectangleShown() const;
    bool CanShowAdFreeBundle() const;
    void RenderAdFreeBundle();
    void OnAdFreeClicked();
    platform::DetachedTask<void> Buy();

    platform::Ref<platform::Node> AdFreeContainer, AdRectangle;
    platform::Ref<NativeAdView> AdElements;
    platform::Ref<platform::Text> DurationLabel, DurationDescriptionLabel;
    platform::Ref<PriceLabel> AdFreePrice;
    MatchPhase phase = MatchPhase::Idle;
};

} // namespace client
