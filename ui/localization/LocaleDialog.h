#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/Button.h"
#include "ui/BaseDialog.h"
#include "ui/lists/ScrollingGridView.h"

namespace client {

class LocaleDialog;

struct LocaleDialogCellData : GridCellData {
    std::string LocaleCode, LocaleDisplayString;
    platform::Ref<client::LocaleDialog> LocaleDialog;
    platform::Sprite countryIcon;
    bool Selected = false;
};

/// A language in the list: its name in that language, and a flag if there is one.
class LocaleDialogCellItem : public GridCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnButtonPressed();

    platform::Ref<platform::Text> TextLabel;
    platform::Ref<platform::Image> FlagImage;
    platform::Ref<platform::Node> Selected;
};

/// Lets the player choose the language of the game. The game then restarts.
class LocaleDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog and returns true when it is closed. With `needsConfirmation`, the player has to confirm the
    /// selected language.
    static platform::Task<bool> Display(bool needsConfirmation = false);
    static void Describe(platform::Description& d);

    void OnLocaleClicked(const LocaleDialogCellData& cell);

private:
    void Show() override;
    void Setup();
    void UpdateSaveButton();
    void OnSaveClicked();
    platform::Task<bool> Confirm();
    /// Changes the game to the selected language and restarts it. Asks for confirmation first if Display was called
    /// with `needsConfirmation`. The task continues even if the dialog is destroyed, so that the loading screen is
    /// always removed.
    platform::DetachedTask<void> BeginSave();

    platform::Ref<ScrollingGridView> View;
    platform::Ref<platform::OpacityGroup> SaveButton;
    platform::Ref<platform::Text> boardsNote;
    std::string selectedLocale;
    std::map<std::string, std::string> boardsNotes; // texts of `boardsNote`; key: language
};

/// Changes the game's language and saves the choice. The caller has to restart the game afterwards.
platform::Task<void> ChangeLanguage(std::string locale);

} // namespace client
