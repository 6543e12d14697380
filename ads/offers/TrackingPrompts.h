#pragma once

#include "state/Commands.h"
#include "ui/BaseDialog.h"

namespace game {

/// The player was promised coins for letting the game follow him into other apps.
PlayerCommand CreateSetPendingAttRewardCommand();
/// Pays them, once in his life.
PlayerCommand CreateClaimIDFARewardCommand();
PlayerCommand CreateMarkAdIdRecordedCommand();
void AddTrackingCommands(CommandTable& commands);

} // namespace game

namespace client {

struct Features;

/// Covers the game while the device asks whether others may follow the player. Answers what he said.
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

/// Asks whether ads may be chosen by what he does elsewhere: first the game, then the device. Only where devices ask
/// that at all.
platform::Task<bool> DoAttPrompt(std::string context);
/// Leads who has declined to the device's settings.
platform::Task<bool> DisplayAttReminder();

void RegisterTrackingPrompts(Features& features);

} // namespace client
