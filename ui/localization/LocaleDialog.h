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

/// A language in its own words, with the flag of a country where there is one.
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

/// Lets the player choose the language of the game, which then starts anew.
class LocaleDialog : public AnswerDialog<bool> {
public:
    /// True once it has closed. Where it asks first, he confirms what he has chosen.
    static platform::Task<bool> Display(bool asksFirst = false);
    static void Describe(platform::Description& d);

    void OnLocaleClicked(const LocaleDialogCellData& cell);

private:
    void Show() override;
    void Setup();
    void UpdateSaveButton();
    void OnSaveClicked();
    platform::Task<bool> Confirm();
    /// It takes the loading screen away again, so it finishes.
    platform::Errand<void> BeginSave();

    platform::Ref<ScrollingGridView> View;
    platform::Ref<platform::OpacityGroup> SaveButton;
    platform::Ref<platform::Text> boardsNote;
    std::string selectedLocale;
    std::map<std::string, std::string> boardsNotes; // by language
};

/// Stores the language and fetches its texts; the game must restart then. Fails without having changed anything.
platform::Task<void> ChangeLanguage(std::string locale);

} // namespace client
