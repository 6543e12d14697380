#pragma once

#include "state/Commands.h"
#include "ui/BaseDialog.h"

namespace game {

/// Records that the player was promised coins for allowing tracking.
PlayerCommand CreateSetPendingAttRewardCommand();
/// Grants the promised coins, once per player.
PlayerCommand CreateClaimIDFARewardCommand();
PlayerCommand CreateMarkAdIdRecordedCommand();
void AddTrackingCommands(CommandTable& commands);

} // namespace game

namespace client {

struct Features;

/// Covers the game while the system asks for permission to track the player. Returns the answer.
class TrackingBackdrop : public AnswerDialog<bool> {
public:
    static constexpr const char* Layout = "UI/Dialogs/ATTBackgroundPromptDialog";
    static platform::Task<bool> Display(std::string context);
    static void Describe(platform::Description& d) { AnswerDialog::Describe(d); }

private:
    struct Params : AnswerDialogParams<bool> {
        std::string Context;
    };
    void Show() override;
};

/// Asks for permission to track the player for ads: first in the game, then by the system's prompt. Returns whether the
/// player agreed in the game.
platform::Task<bool> DoAttPrompt(std::string context);
/// Asks players who have declined tracking to allow it in the system's settings.
platform::Task<bool> DisplayAttReminder();

void RegisterTrackingPrompts(Features& features);

} // namespace client
