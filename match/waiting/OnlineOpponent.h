#pragma once

#include "match/waiting/Opponent.h"
#include "platform/draw/Text.h"

namespace client {

class PlayerProfilePic;

/// Somebody who plays elsewhere, or one of the service's computers. His turn is there as soon as the service tells of
/// it; where it cannot, we ask now and then.
class OnlineOpponent : public Opponent {
public:
    bool PlaysIn(const Match& match) const override;
    platform::Task<void> TakeTurn() override;

    /// He has begun to play, or has gone again.
    void ShowLiveDisplay(bool isLive);

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void Follow();
    void PopulateWaitingOverlay();
    /// The player's own puzzle, while the other one takes his time.
    void OnNextMatchSoloClicked();
    /// Whether the match has gone on since it was shown.
    bool HasNews() const;

    platform::Ref<platform::Node> NotYourTurnOverlay, SoloButton;
    platform::Ref<PlayerProfilePic> WaitingForPlayerProfile;
    platform::Ref<platform::Text> AwaitingPlayerTextLabel;
    platform::Promise<void> news;
    platform::Seconds lastWaitingMatchPollTime{0};
    bool isLiveOverlayVisible = false;
};

} // namespace client
