#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"

namespace client {

/// An experiment: now and then a turn can be begun with a video, which brings more time and a small reward.
class VideoBeforeTurn : public BoardPart {
public:
    /// It was watched, and the turn begins.
    platform::Signal<> watched;
    /// The player has begun his turn, however.
    void EndOffer();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override { Played().changed.Add(*this, &VideoBeforeTurn::Follow); }
    void Follow();
    bool IsOffered() const;
    void ShowRvBeforeTurn();
    void OnStartTurnRvClicked() { WrapErrors(DoRvBeforeTurn()); }
    platform::Errand<void> DoRvBeforeTurn();

    platform::Ref<platform::Node> StartGameRvBtn, rewardIcon;
    platform::Ref<platform::Text> timeRewardLabel, rewardLabel;
    MatchPhase phase = MatchPhase::Opened;
    game::Grant reward;
    int matchTimeOverride = 0; // seconds
    bool isShown = false, isAccepted = false, isBusy = false;
};

} // namespace client
