#pragma once

#include "match/lifecycle/TurnDelivery.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Shows a turn on its way to the service. When that fails the player may try again as often as he likes, or give up
/// and leave.
class TurnSubmissionUI : public BoardPart {
public:
    /// For the turn of the match on the board.
    DeliveryView WatchTurn();
    void Hide() { SubmissionPanel->SetActive(false); }
    /// The last turn did not arrive, and the player has stopped trying. It stays saved as it was.
    bool WasGivenUp() const { return wasGivenUp; }
    void OnRetryClicked();
    void OnCancelClicked();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void ShowSending(const std::string& matchId, platform::Errand<PassTurnResult> sending);
    platform::Task<bool> AskForRetry(std::string matchId, PassTurnResult failure);
    bool Shows(const std::string& matchId) const;
    void ShowError(const PassTurnResult& result);
    void Answer(bool triesAgain);

    platform::Ref<platform::Node> SubmissionPanel, LoadingDots;
    platform::Ref<platform::OpacityGroup> ErrorSection;
    platform::Ref<platform::Text> ErrorLabelUserFacing, ErrorLabelActual;
    platform::Promise<bool> choice;
    bool wasGivenUp = false;
};

} // namespace client
