#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"

namespace client {

/// Offers a video before some turns, for more time and a small reward. Exists only in an experiment.
class VideoBeforeTurn : public BoardPart {
public:
    /// Sent when the player has watched the video. The turn then begins.
    platform::Signal<> watched;
    /// Ends the offer when the turn has begun, and reports to analytics whether the player watched the video.
    void EndOffer();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override { Model().changed.Add(*this, &VideoBeforeTurn::UpdateFromMatch); }
    void UpdateFromMatch();
    bool IsOffered() const;
    void ShowRvBeforeTurn();
    void OnStartTurnRvClicked() { WrapErrors(DoRvBeforeTurn()); }
    platform::DetachedTask<void> DoRvBeforeTurn();

    platform::Ref<platform::Node> StartGameRvBtn, rewardIcon;
    platform::Ref<platform::Text> timeRewardLabel, rewardLabel;
    MatchPhase phase = MatchPhase::Idle;
    game::Grant reward;
    int matchTimeOverride = 0; // time limit of the turn if the player watches the video, in seconds
    bool isShown = false, isAccepted = false, isBusy = false;
};

} // namespace client
