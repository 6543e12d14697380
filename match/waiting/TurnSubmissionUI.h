#pragma once

#include "match/lifecycle/TurnDelivery.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

class TurnSubmissionUI : public BoardPart {
public:
    SubmissionCallbacks MakeSubmissionCallbacks();
    void Hide() { SubmissionPanel->SetActive(false); }
    /// Whether the player gave up sending the last turn. The turn stays saved on the device.
    bool WasGivenUp() const { return wasGivenUp; }
    void OnRetryClicked();
    void OnCancelClicked();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void ShowSending(const std::string& matchId, platform::DetachedTask<PassTurnResult> sending);
    platform::Task<bool> AskForRetry(std::string matchId, PassTurnResult failure);
    bool IsShowing(const std::string& matchId) const;
    void ShowError(const PassTurnResult& result);
    void ResolveChoice(bool triesAgain);

    platform::Ref<platform::Node> SubmissionPanel, LoadingDots;
    platform::Ref<platform::OpacityGroup> ErrorSection;
    platform::Ref<platform::Text> ErrorLabelUserFacing, ErrorLabelActual;
    platform::Promise<bool> choice;
    bool wasGivenUp = false;
};

} // namespace client
