#pragma once

#include "match/lobby/DifficultyWidget.h"
#include "platform/draw/Text.h"
#include "platform/widgets/Button.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// For a player who has nothing to play: a new match, not now, or never ask again.
class NewGamePromptDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(bool hasNoGames);
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnOkClicked() { CloseWith(true); }
    void OnDismissClicked();

    platform::Ref<platform::Text> BodyText;
    bool isRemembered = false;
};

/// Tells a player who has only ever played large boards of the others. Once.
class BoardSizeReminderDialog : public AnswerDialog<std::string> {
public:
    static bool ShouldDisplay();
    /// The size that he wants to play now; empty for none.
    static platform::Task<std::string> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPlayClicked() { CloseWith(selectedSize); }

    platform::Ref<DifficultyWidget> Difficulty;
    platform::Ref<platform::Button> playButton; // dead until a size is chosen
    std::string selectedSize;
};

/// What the matches have to say when the player comes home.
void RegisterMatchPrompts();

} // namespace client
