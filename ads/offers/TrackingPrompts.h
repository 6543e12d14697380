#pragma once

#include "state/Commands.h"
#include "ui/BaseDialog.h"

namespace game {

/// Records that the game has promised coins for allowing tracking.
PlayerCommand CreateSetPendingAttRewardCommand();
/// Grants the coins for allowing tracking. Each player receives them only once.
PlayerCommand CreateClaimIDFARewardCommand();
PlayerCommand CreateMarkAdIdRecordedCommand();
void AddTrackingCommands(CommandTable& commands);

} // namespace game

namespace client {

struct Features;

/// Covers the game while the system's prompt asks for permission to track the player. The dialog's answer is whether
/// the player agreed.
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

/// Opens a dialog of the game that asks whether the player agrees to tracking. If the player agrees, also opens the
/// system's prompt. Returns the player's answer in the game's dialog. In an experiment, opens only the system's prompt
/// and returns false.
platform::Task<bool> DoAttPrompt(std::string context);
/// Reminds players who have refused tracking that they can allow it in the system's settings.
platform::Task<bool> DisplayAttReminder();

void RegisterTrackingPrompts(Features& features);

} // namespace client
