#pragma once

#include "match/lobby/DifficultyWidget.h"
#include "platform/draw/Text.h"
#include "platform/widgets/Button.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Offers a new match. The player can accept, decline for now, or decline for good.
class NewGamePromptDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(bool hasNoMatches);
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked() { CloseWith(true); }
    void OnDismissClicked();

    platform::Ref<platform::Text> BodyText;
    bool isAnswerSaved = false;
};

/// Tells a player who has started only matches on large boards that there are other sizes. Shown only once.
class BoardSizeReminderDialog : public AnswerDialog<std::string> {
public:
    static bool ShouldDisplay();
    /// Shows the dialog. Returns the board size that the player wants to play now; empty if the player declines.
    static platform::Task<std::string> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPlayClicked() { CloseWith(selectedSize); }

    platform::Ref<DifficultyWidget> Difficulty;
    platform::Ref<platform::Button> playButton; // disabled until a size is chosen
    std::string selectedSize;
};

/// Registers the home screen's dialogs about matches.
void RegisterMatchPrompts();

} // namespace client
