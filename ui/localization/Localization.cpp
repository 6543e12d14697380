#include "ui/localization/Localization.h"

#include "ui/localization/FlagDisplay.h"
#include "ui/localization/LanguageCommands.h"
#include "ui/localization/LocaleDialog.h"

namespace client {

void RegisterLocalization(Features& features) {
    game::AddLanguageCommands(*features.commands);
    features.Widget<FlagDisplay>();
    features.Widget<LocaleDialogCellItem>();
    features.Layout<LocaleDialog>("UI/Dialogs/LocaleDialog");
}

} // namespace client
