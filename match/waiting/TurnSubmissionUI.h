#pragma once

#include "match/lifecycle/MatchTurns.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Hands a turn to the service. When that fails the player may try again as often as he likes, or give up and leave.
class TurnSubmissionUI : public BoardPart {
public:
    /// Whether the turn counts; the match on the board is then the one that the service has. Goes on when the player
    /// leaves meanwhile.
    platform::Errand<bool> BeginSubmit(game::QuibbletGameState state, bool endsMatch);
    /// The last turn did not arrive, and the player has stopped trying. It stays saved as it was.
    bool WasGivenUp() const { return wasGivenUp; }
    void OnRetryClicked();
    void OnCancelClicked();

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    /// What goes along with the turn is worked out once, however often it is sent.
    struct Parcel;
    static platform::Errand<PassTurnResult> Send(std::shared_ptr<Parcel> parcel);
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
